import { Accounts } from '../../contract/accounts/kinds.ts'
import type { UsrRole } from '../../contract/accounts/user.ts'
import { checkRecord } from '../../contract/check.ts'
import { isWithin, todayAnywhere } from '../../contract/days.ts'
import type { MethodArguments } from '../../contract/index.ts'
import { answerNames, everybody, personAt, type Whom } from '../../contract/wellbeing/checkIn.ts'
import { CheckIns, HelpRequests } from '../../contract/wellbeing/kinds.ts'
import { type CheckInRecord, type Feeling, StaffFeeling, StudentFeeling } from '../../contract/wellbeing/records.ts'
import { notify } from '../core/outgoing/notify.ts'
import { takeBackNews } from '../core/outgoing/told.ts'
import type { Records } from '../core/records/records.ts'
import { type Handlers, Refused, signedIn, wrong } from '../core/rights/access.ts'
import { tellOfWish } from './help.ts'

export const methods: Handlers = {
  gdfUpdate: signedIn(({ store, asker: { role, userId } }, answers) => {
    const { gdfDt: regDate, gdfFlgType: half } = answers.sparm
    if (!role) throw new Refused()
    if (!isTodaySomewhere(regDate)) throw wrong('This check-in is not of today. Open it anew.')
    const asked = everybody.filter(whom => personAt(whom, answers.sparm).isAsked)
    if (!asked.length) throw wrong('There is nobody to check in for.')
    const { schoolId } = role
    for (const whom of asked) {
      const given = { schoolId, userId: userId!, regDate, half, creationDate: new Date() }
      const person = personOf(role, whom, personAt(whom, answers.sparm).id)
      if (!keepCheckIn(store, given, person, feelingAt(whom, answers))) continue
      const request = store.first(HelpRequests, { recId: person.recId, recType: person.recType })!
      takeBackNews(store, request._id)
      if (!tellOfWish(store, request, ['counsellor']))
        notify(store, [userId], {
          schoolId,
          text: 'At your school only you or your family could read that you wish for help. Please speak to somebody whom you trust.',
        })
    }
    store.update(Accounts, userId!, { set: { [`profile.gdfdt${half.toLowerCase()}`]: regDate + half } })
  }),
}

type Given = Pick<CheckInRecord, 'schoolId' | 'userId' | 'regDate' | 'half' | 'creationDate'>

const wishOf = ({ help }: { help?: string } = {}) => (help === 'No' ? undefined : help)

/**
 * Answers whether it has a wish for help that wasn't known yet. Whoever checks in twice says anew what the second time speaks
 * of, and of whom. But what came with a wish for help stays beside it: the next to hold the phone may be whom it is about.
 */
export function keepCheckIn(store: Records, given: Given, person: Person, feeling: Feeling) {
  const { regDate, half, userId } = given
  const { recType, recId } = person
  const earlier = store.find(CheckIns, { feedbackForId: recId, recType, regDate, half, userId })
  const said = answersIn(feeling)
  if (earlier.length && !said.length) return false
  const before = earlier.find(each => !wishOf(each))
  const _id = before?._id ?? [recId, recType, regDate, half, userId, earlier.length].join('-')
  store.put(CheckIns, Object.assign({ ...before, _id, ...given, ...registered(person) }, ...said))
  const wish = wishOf(feeling)
  if (!wish) return false
  const request = store.first(HelpRequests, { recId, recType, status: { $ne: 'Closed' } })
  askForHelp(store, given, person, wish)
  return !request || earlier.every(each => wishOf(each) !== wish)
}

/** Whether it is that day now anywhere on earth: a check-in is dated where the person is. */
function isTodaySomewhere(day: string) {
  const { earliest, latest } = todayAnywhere()
  return isWithin(day, earliest, latest)
}

export type Person = ReturnType<typeof personOf>

/** A person for whom the holder of this role may answer: as an employee, a student or a parent. */
function personOf({ alist }: UsrRole, whom: Whom, recId: string | undefined) {
  const { empIdf, empName = '', stdlist, classlist = [] } = alist?.addInfo ?? {}
  const student = whom === 'S' ? undefined : stdlist?.find(each => each.id === recId)
  if (!recId || !(student || (whom === 'S' && recId === empIdf))) throw new Refused()
  // Next year's class stands behind the one in which the student is today.
  const main = classlist.filter(each => each.studentId === student?.id && each.type === 'Main').slice(0, 1)
  return {
    recId,
    recType: student ? ('Student' as const) : ('Staff' as const),
    name: student?.studentName ?? empName,
    classes: main.map(each => each.id),
    classDetail: main.map(each => each.classNo),
  }
}

/** What was said about one person, as far as it can be read. */
function feelingAt(whom: Whom, answers: MethodArguments<'gdfUpdate'>[0]): Feeling {
  const given = Object.entries(answerNames(whom)).map(([question, name]) => [question, answers[name]])
  const { value, problems } = checkRecord(whom === 'S' ? StaffFeeling : StudentFeeling, Object.fromEntries(given))
  if (problems) throw wrong(problems[0]!.text)
  return value
}

/** By the names that the reports know. */
const registered = ({ recType, recId, name, classes, classDetail }: Person) => ({
  recType,
  feedbackForId: recId,
  feedbackForName: name,
  classes,
  classDetail,
})

/** What is said of the mood, and of the health. */
const answersIn = ({ mood, reason, story, help, unwell, temperature, symptoms }: Feeling) =>
  [
    { happyState: mood, happyDueTo: reason, happyReason: story, help },
    { symptom: unwell, temperature, symptomInfo: symptoms },
  ].filter(answers => Object.values(answers).some(answer => answer !== undefined))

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
    closedDt: before?.closedDt,
  })
}
