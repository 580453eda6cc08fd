import dayjs from 'dayjs'
import { momentFormat } from '../../../contract/days.ts'
import { once } from '../rights/access.ts'

function clockIn(timeZone: string | undefined): Intl.DateTimeFormat {
  try {
    // Swedes write a moment the way that `dayjs` reads it.
    return new Intl.DateTimeFormat('sv-SE', { timeZone, dateStyle: 'short', timeStyle: 'short' })
  } catch {
    return clockIn(undefined)
  }
}

/**
 * Writes moments for an answer by the clock of whoever asks, as the screens around it do; by the school's for a client that
 * names no known time zone.
 */
export const askersClock = once(({ connection }) => {
  const clock = clockIn(connection.zone)
  return (moment: Date, format = momentFormat) => dayjs(clock.format(moment)).format(format)
})
