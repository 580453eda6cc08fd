/*
 * Keeps the register of people who come through the gate. A new entry is completed by arrived with
 * its time and the names, while a later update may touch laterFields alone and has its leaving
 * time checked against the stored arrival. Gatekeepers follow the entries live; administrators
 * fetch a period in one call, split by kind of person.
 */
import { lackingOf } from '../../contract/check.ts'
import { addDays, isDay, isWithin, todayAnywhere } from '../../contract/days.ts'
import { type GateEntry, GateSchema, laterFields, type PersonKind } from '../../contract/library/gate.ts'
import { GateEntries } from '../../contract/library/kinds.ts'
import { gatekeepers } from '../../contract/library/roles.ts'
import { type Context, type Handlers, only, refuseFor, wrong } from '../core/rights/access.ts'
import { rule } from '../core/rights/rules.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { employeeNumbered, studentNumbered } from '../sheets/sheets.ts'

function arrived(context: Context, entry: GateEntry): Partial<GateEntry> {
  const { regDate, studentID, staffID } = entry
  refuseFor(lackingOf(GateSchema, entry))
  const { earliest, latest } = todayAnywhere()
  // The day comes from the device, which may be in another time zone, so a range of days passes as
  // today.
  if (!isDay(regDate) || !isWithin(regDate, earliest, latest)) throw wrong('The date of this device is not today’s.')
  return {
    type: 'gate',
    creationDate: new Date(),
    ...(studentID && { studentName: studentNumbered(context, studentID).studentName }),
    ...(staffID && { teacherName: employeeNumbered(context, staffID).teacherName }),
  }
}

/** The form knows no seconds. */
const minuteOf = (moment: Date) => Math.floor(moment.getTime() / 60_000)

function checkLeaving(_: Context, { leftAt }: GateEntry, before: GateEntry | undefined) {
  // Arrival at 9:15:40 and leaving at 9:15:00 are both minute 9:15, so this passes; comparing
  // milliseconds would refuse it.
  if (leftAt && before?.creationDate && minuteOf(leftAt) < minuteOf(before.creationDate))
    throw wrong('"Left At" is before the arrival.')
}

export const rules = [
  rule(GateEntries, {
    read: gatekeepers,
    insert: gatekeepers,
    update: [{ who: gatekeepers, fields: laterFields }],
    check: checkLeaving,
    // An update gets no stamp, which keeps the first creationDate and names.
    stamp: (context, entry, before) => (before ? {} : arrived(context, entry)),
  }),
]

export const publications: Publishers = {
  gateRegisterSub: only(gatekeepers)(({ store }, schoolID, regDate) => {
    // Who isn't signed out on a Friday, or before the holidays, still is on the next day of school.
    const earlier = store.first(GateEntries, { regDate: { $lt: regDate } }, { sort: { regDate: -1 } })
    // If the last earlier entry is of Friday the 17th, the list begins on Saturday the 11th; with
    // no earlier entry it begins six days before regDate.
    const since = addDays(earlier?.regDate ?? regDate, -6)
    return [records(GateEntries, { schoolID, regDate: { $gte: since, $lte: regDate } })]
  }),
}

export const methods: Handlers = {
  getRegisterData: only(['admin'])(({ store }, { schoolId, startDate, endDate }) => {
    if (endDate < startDate) throw wrong('The period ends before it begins.')
    const of = (person: PersonKind) =>
      store.find(
        GateEntries,
        { schoolID: schoolId, person, regDate: { $gte: startDate, $lte: endDate } },
        { sort: { creationDate: -1 } },
      )
    return { student: of('Student'), staff: of('Staff'), parent: of('Parent'), other: of('Others') }
  }),
}
