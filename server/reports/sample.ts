import { Students } from '../../contract/people/kinds.ts'
import { SmsUses } from '../../contract/setup/kinds.ts'
import type { Sample } from '../sample/sample.ts'

/** What the school has sent to phones in the last months, and a few gaps in its records for the audit to find. */
export default function reports({ add, all, store, at, chance, some }: Sample) {
  const students = all(Students).filter(each => each.schoolID === 'GRN' && each.status)
  for (let week = 1; week <= 16; week++)
    add(SmsUses, {
      _id: `GRN-smsUse-${week}`,
      schoolId: 'GRN',
      by: week % 5 ? 'SMS' : 'VoiceSMS',
      count: Math.ceil(students.length * (week % 3 ? chance() / 10 : 1)),
      at: at(-7 * week - 3, '10:00'),
    })
  for (const { _id } of some(students.slice(20), students.length / 60)) store.update(Students, _id, { unset: ['bg'] })
}
