/*
 * Takes in the daily check-ins and keeps each person's list of open campaigns up to date. A
 * check-in passes from the day check through personOf, which settles for whom the asker may
 * answer, and feelingAt, which checks the answers, into the register. A wish for help also goes
 * into that person's one help request. The campaigns follow a separate path: they are worked out
 * from the role and stored on the user's profile.
 */
import { isDeepStrictEqual } from 'node:util'
import type { OpenCampaigns, UsrRole } from '../../contract/accounts/user.ts'
import { checkRecord } from '../../contract/check.ts'
import { isWithin, today, todayAnywhere } from '../../contract/days.ts'
import type { MethodArguments } from '../../contract/index.ts'
import { answerNames, type Place, personAt, places } from '../../contract/wellbeing/checkIn.ts'
import { type Feeling, StaffFeeling, StudentFeeling } from '../../contract/wellbeing/records.ts'
import { ownTargets, toRespond } from '../../contract/wellbeing/targets.ts'
import { type Handlers, Refused, signedIn, wrong } from '../core/access.ts'
import { type Publishers, records } from '../core/live.ts'
import type { Records } from '../core/store.ts'

export const methods: Handlers = {
  chkcampPresent: signedIn(({ everything, asker }) => {
    if (asker.role) refreshCampaigns(everything, asker.role)
  }),

  gdfUpdate: signedIn(({ store, asker: { role, userId } }, answers) => {
    const { gdfDt: regDate, gdfFlgType: half } = answers.sparm
    if (!role) throw new Refused()
    if (!isTodaySomewhere(regDate)) throw wrong('This check-in is not of today. Open it anew.')
    // One form can answer for several people, such as two children of one parent, and each place
    // that is filled in becomes a check-in of its own.
    const asked = places.filter(place => personAt(place, answers.sparm).isAsked)
    if (!asked.length) throw wrong('There is nobody to check in for.')
    for (const place of asked) {
      const person = personOf(role, personAt(place, answers.sparm).id)
      const feeling = feelingAt(place, answers)
      // Whoever checks in twice, on two devices, has said it anew.
      const _id = [person.recId, regDate, half, userId].join('-')
      const given = { _id, schoolId: role.schoolId, userId: userId!, regDate, half, creationDate: new Date() }
      store.put('HappyRegister', { ...given, ...registered(person, feeling) })
      // Answering 'No', or nothing, leaves an earlier request as it stands; it does not withdraw
      // it.
      if (feeling.help && feeling.help !== 'No') askForHelp(store, role.schoolId, person, feeling.help, regDate)
    }
    // Notes on the profile which half of which day was last answered: for 'Pre' on 2024-05-03 the
    // field gdfdtpre becomes '2024-05-03Pre'.
    store.update('Users', userId!, { set: { [`profile.gdfdt${half.toLowerCase()}`]: regDate + half } })
  }),
}

/** Whether it is that day now anywhere on earth: a check-in is dated where the person is. */
function isTodaySomewhere(day: string) {
  const { earliest, latest } = todayAnywhere()
  return isWithin(day, earliest, latest)
}

type Person = ReturnType<typeof personOf>

/** A person for whom the holder of this role may answer: as an employee, a student or a parent. */
function personOf({ alist }: UsrRole, recId: string | undefined) {
  const { empIdf, empName = '', stdlist, classlist = [] } = alist?.addInfo ?? {}
  const student = stdlist?.find(each => each.id === recId)
  // The id comes from the request, so it has to be found in the role itself: among its students,
  // or as its own employee id. An id found among the students counts as a student, even if it
  // equals the employee id.
  if (!recId || (!student && recId !== empIdf)) throw new Refused()
  // For an employee student?.id is undefined, so the main classes whose entries carry no studentId
  // are taken.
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
  // Turns the names in the request, which differ from place to place, into the names of the
  // questions, so that one check fits all places of a kind.
  const given = Object.entries(answerNames(place)).map(([question, name]) => [question, answers[name]])
  const { value, problems } = checkRecord(place === 'S' ? StaffFeeling : StudentFeeling, Object.fromEntries(given))
  // Only the first problem is told, and nothing is stored for this person.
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
function askForHelp(store: Records, schoolId: string, { classes: _, ...person }: Person, help: string, day: string) {
  const _id = `${person.recId}-help`
  const before = store.get('HappyHelp', _id)
  // A closed request counts as none where the kinds of help and the status are concerned, while
  // its days are still taken from before. If external help was asked for and closed, a new 'Yes1'
  // gives internal help only, with the old days kept.
  const open = before?.status === 'Closed' ? undefined : before
  // Replaces the whole record, so whatever should survive has to be carried over here. A day
  // already in the list is not added twice.
  store.put('HappyHelp', {
    ...person,
    _id,
    type: 'Main',
    schoolId,
    internalHelp: help === 'Yes1' || !!open?.internalHelp,
    externalHelp: help === 'Yes2' || !!open?.externalHelp,
    latestReqDt: day,
    reqDts: [...new Set([...(before?.reqDts ?? []), day])],
    lastUpdDt: new Date(),
    status: open?.status,
  })
}

/**
 * Chosen by the same toRespond that the read rule for campaigns uses, so the two agree on which
 * campaigns a person gets.
 */
export const publications: Publishers = {
  camplistopen: signedIn(({ asker }) => [records('Campaign', toRespond(asker.role?.alist?.addInfo))]),
}

/** Lists on a person's profile the campaigns that ask this person now. */
export function refreshCampaigns(store: Records, role: UsrRole) {
  const user = store.get('Users', role.userId)
  const camp = openCampaigns(store, role)
  // Compared by content, because the list is built anew each time and would never be the same
  // object. Without a change nothing is written.
  if (user && !isDeepStrictEqual(user.profile?.camp, camp))
    store.update('Users', user._id, { set: { 'profile.camp': camp } })
}

function openCampaigns(store: Records, { schoolId, alist }: UsrRole): OpenCampaigns {
  // Being in progress is not enough: today must also lie between the start and the end. The latest
  // start comes first.
  const clist = store
    .find('Campaign', { doctype: 'Main', schoolId, status: 'progress' }, { sort: { stDate: -1 } })
    .filter(({ stDate, enDate }) => isWithin(today(), stDate, enDate))
    .flatMap(campaign => {
      const { _id: id, campaignDesc, campaignType, stDate, enDate } = campaign
      const mine = ownTargets(campaign, alist?.addInfo)
      // every is also true for an empty list, so a campaign without targets for this person would
      // count as completed. The next line leaves such campaigns out.
      const status = mine.every(target => target.done) ? 'Completed' : 'In Progress'
      return mine.length ? [{ id, campaignDesc, campaignType, stDate, enDate, status }] : []
    })
  return { show: clist.length > 0, clist }
}
