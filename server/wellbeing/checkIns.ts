import { Accounts } from '../../contract/accounts/kinds.ts'
import type { UsrRole } from '../../contract/accounts/user.ts'
import { checkRecord } from '../../contract/check.ts'
import { isWithin, todayAnywhere } from '../../contract/days.ts'
import type { MethodArguments } from '../../contract/index.ts'
import { answerNames, type Place, personAt, places } from '../../contract/wellbeing/checkIn.ts'
import { CheckIns, HelpRequests } from '../../contract/wellbeing/kinds.ts'
import { type CheckInRecord, type Feeling, StaffFeeling, StudentFeeling } from '../../contract/wellbeing/records.ts'
import type { Records } from '../core/records/records.ts'
import { type Handlers, Refused, signedIn, wrong } from '../core/rights/access.ts'

export const methods: Handlers = {
  gdfUpdate: signedIn(({ store, asker: { role, userId } }, answers) => {
    const { gdfDt: regDate, gdfFlgType: half } = answers.sparm
    if (!role) throw new Refused()
    if (!isTodaySomewhere(regDate)) throw wrong('This check-in is not of today. Open it anew.')
    const asked = places.filter(place => personAt(place, answers.sparm).isAsked)
    if (!asked.length) throw wrong('There is nobody to check in for.')
    for (const place of asked) {
      const given = { schoolId: role.schoolId, userId: userId!, regDate, half, creationDate: new Date() }
      keepCheckIn(store, given, personOf(role, place, personAt(place, answers.sparm).id), feelingAt(place, answers))
    }
    store.update(Accounts, userId!, { set: { [`profile.gdfdt${half.toLowerCase()}`]: regDate + half } })
  }),
}

type Given = Pick<CheckInRecord, 'schoolId' | 'userId' | 'regDate' | 'half' | 'creationDate'>

export function keepCheckIn(store: Records, given: Given, person: Person, feeling: Feeling) {
  const { regDate, half, userId } = given
  const { recType, recId } = person
  // Whoever checks in twice, on two devices, has said it anew.
  const before = store.first(CheckIns, { feedbackForId: recId, recType, regDate, half, userId })
  const _id = before?._id ?? [recId, recType, regDate, half, userId].join('-')
  store.put(CheckIns, { _id, ...given, ...registered(person, feeling) })
  if (feeling.help && feeling.help !== 'No') askForHelp(store, given, person, feeling.help)
}

/** Whether it is that day now anywhere on earth: a check-in is dated where the person is. */
function isTodaySomewhere(day: string) {
  const { earliest, latest } = todayAnywhere()
  return isWithin(day, earliest, latest)
}

export type Person = ReturnType<typeof personOf>

/** A person for whom the holder of this role may answer: as an employee, a student or a parent. */
function personOf({ alist }: UsrRole, place: Place, recId: string | undefined) {
  const { empIdf, empName = '', stdlist, classlist = [] } = alist?.addInfo ?? {}
  const student = place === 'S' ? undefined : stdlist?.find(each => each.id === recId)
  if (!recId || !(student || (place === 'S' && recId === empIdf))) throw new Refused()
  const main = classlist.filter(each => each.studentId === student?.id && each.type === 'Main')
  return {
    recId,
    recType: student ? ('Student' as const) : ('Staff' as const),
    name: student?.studentName ?? empName,
    classes: main.map(each => each.id),
    classDetail: main.map(each => each.classNo),
  }
}

/** What was said about one person, as far as it can be read. */
function feelingAt(place: Place, answers: MethodArguments<'gdfUpdate'>[0]): Feeling {
  const given = Object.entries(answerNames(place)).map(([question, name]) => [question, answers[name]])
  const { value, problems } = checkRecord(place === 'S' ? StaffFeeling : StudentFeeling, Object.fromEntries(given))
  if (problems) throw wrong(problems[0]!.text)
  return value
}

/** By the names that the reports know. */
const registered = ({ recType, recId, name, classes, classDetail }: Person, feeling: Feeling) => ({
  recType,
  feedbackForId: recId,
  feedbackForName: name,
  classes,
  classDetail,
  happyState: feeling.mood,
  happyDueTo: feeling.reason,
  happyReason: feeling.story,
  help: feeling.help,
  symptom: feeling.unwell,
  temperature: feeling.temperature,
  symptomInfo: feeling.symptoms,
})

/** Keeps one request for each person. Whoever asks again after it was closed is on the list again. */
function askForHelp(store: Records, given: Given, { classes: _, ...person }: Person, help: string) {
  const { schoolId, regDate: day, creationDate } = given
  const { recId, recType } = person
  const before = store.first(HelpRequests, { recId, recType })
  const open = before?.status === 'Closed' ? undefined : before
  store.put(HelpRequests, {
    ...person,
    _id: before?._id ?? `${recId}-${recType}-help`,
    schoolId,
    internalHelp: help === 'Yes1' || !!open?.internalHelp,
    externalHelp: help === 'Yes2' || !!open?.externalHelp,
    latestReqDt: day,
    reqDts: [...new Set([...(before?.reqDts ?? []), day])],
    lastUpdDt: creationDate,
    status: open?.status,
    takenUpDt: open?.takenUpDt,
  })
}
