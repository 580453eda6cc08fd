import type { Day } from './days.ts'

// What `days.ts` offers of this has a file of its own: the client's first script starts a clock, and wants no more than that.

const two = (number: number) => String(number).padStart(2, '0')

/** The day on which a moment falls here. */
export const dayAt = (moment: Date): Day =>
  `${moment.getFullYear()}-${two(moment.getMonth() + 1)}-${two(moment.getDate())}`

/** The client puts clocks of its own in place: pages stay open past midnight, and not every family is where the school is. */
export const clock = {
  today: () => dayAt(new Date()),
  schoolDay: (moment?: Date) => dayAt(moment ?? new Date()),
  schoolZone: (): string | undefined => undefined,
}

export const today = () => clock.today()

/** The day that it is at the school, or was there at a moment: by this, whatever has a first and a last day opens and closes. */
export const schoolDay = (moment?: Date) => clock.schoolDay(moment)
