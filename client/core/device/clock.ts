import { signal, useSignal } from '@preact/signals'
import { clock, dayAt, today } from '../../../contract/clock.ts'
import type { Day } from '../../../contract/days.ts'

/** What the service has told of the school's clock, and when: until then the school's day is the device's. */
const school = signal<{ now: Date; zone: string; at: number; days: Intl.DateTimeFormat } | undefined>(undefined)

/** A device may be a day ahead, and whoever holds it on another continent. */
export function followSchool(now: Date, zone: string) {
  // Swedes write a day as records do. It is asked every second, and takes long to make.
  school.value = { now, zone, at: performance.now(), days: new Intl.DateTimeFormat('sv-SE', { timeZone: zone }) }
}

function schoolDayAt(moment?: Date): Day {
  if (!school.value) return dayAt(moment ?? new Date())
  const { now, at, days } = school.value
  return days.format(moment ?? new Date(now.getTime() + performance.now() - at))
}

/**
 * One day for all of the client. What has asked for `today()` while it was drawn is drawn anew when the day turns: at
 * midnight, and when a device wakes that has slept through it.
 */
export function startClock() {
  const here = signal(dayAt(new Date()))
  const there = signal(schoolDayAt())
  const look = () => {
    here.value = dayAt(new Date())
    there.value = schoolDayAt()
  }
  clock.today = () => here.value
  clock.schoolDay = moment => (moment ? schoolDayAt(moment) : there.value)
  clock.schoolZone = () => school.value?.zone
  school.subscribe(look)
  setInterval(look, 1000)
  for (const waking of ['pageshow', 'focus']) addEventListener(waking, look)
  document.addEventListener('visibilitychange', look)
}

/** A day that somebody chooses. It is the usual one until then, and again once that is chosen: a usual day turns. */
export const choosing = (chosen: { value: Day | undefined }, usual = today) => ({
  get value(): Day {
    return chosen.value ?? usual()
  },
  set value(day) {
    chosen.value = day === usual() ? undefined : day
  },
})
export type ChosenDay = ReturnType<typeof choosing>

/** It goes with its screen. Where something is entered for the day, `dayPerVisit` keeps it. */
export const useDay = (usual = today): ChosenDay => choosing(useSignal<Day>(), usual)
