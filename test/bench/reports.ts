import { AbsenceNotes, AttendanceDays } from '../../contract/attendance/kinds.ts'
import { addDays, dateOf, dayOf, today } from '../../contract/days.ts'
import { absenceNote } from '../../server/attendance/students/taking.ts'
import { Store } from '../../server/core/records/store.ts'
import { connectTo } from '../client.ts'
import type { School } from '../server.ts'
import { done, median, timed } from './measure.ts'

/** The sample has six weeks of attendance. This repeats them backwards for a year, in the data of a server at rest. */
async function attendAllYear(data: string) {
  const store = new Store(data)
  const sheets = store.find(AttendanceDays).filter(sheet => dayOf(sheet.createdDt) < today())
  await store.change(() => {
    for (let weeks = 6; weeks < 52; weeks += 6)
      for (const sheet of sheets) {
        const createdDt = dateOf(addDays(sheet.createdDt, -7 * weeks))
        const copy = store.put(AttendanceDays, { ...sheet, _id: `${sheet._id}-${weeks}`, createdDt })
        for (const { _id, checked } of copy.marks) if (!checked) store.put(AbsenceNotes, absenceNote(copy, _id))
      }
  })
  await store.close()
}

/** From the principal's question until the answer is here. */
export async function report(school: School, method: string, ...args: unknown[]) {
  const principal = await connectTo(school, 'principal')
  const time = await median(5, () => timed(() => done(principal.call(method, ...args))))
  principal.close()
  return time
}

/** The largest report of all: every student on every day. */
export async function yearReport(school: School) {
  await school.kill()
  await attendAllYear(school.data)
  await school.start()
  return report(school, 'schlAbs6', 'GRN', addDays(today(), -365), today())
}
