import { Accounts } from '../../../contract/accounts/kinds.ts'
import type { RoleList } from '../../../contract/accounts/user.ts'
import type { RollLine } from '../../../contract/classes/classyear.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import { className } from '../../../contract/classes/names.ts'
import { hasLeft, isAwaited, wasThereOn } from '../../../contract/classes/stays.ts'
import { withYear } from '../../../contract/classes/years.ts'
import { belongsOn, type Day, schoolDay } from '../../../contract/days.ts'
import type { Teacher } from '../../../contract/people/employee.ts'
import { Employees, Students } from '../../../contract/people/kinds.ts'
import { mainAmong } from '../../../contract/people/mainClass.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import type { Student } from '../../../contract/people/student.ts'
import { compare } from '../../../contract/query.ts'
import { groupBy } from '../../../contract/sums.ts'
import { type CampaignMain, type CampaignTarget, hasEnded, targetTypes } from '../../../contract/wellbeing/campaign.ts'
import { CampaignAnswers } from '../../../contract/wellbeing/kinds.ts'
import { askedAs, ownTargets } from '../../../contract/wellbeing/targets.ts'
import { confirmedIn } from '../../accounts/credentials.ts'
import { isHere } from '../../classes/members/stays.ts'
import { paragraph } from '../../core/outgoing/markup.ts'
import { familyOf, usersOfEmployee } from '../../core/outgoing/notify.ts'
import { send } from '../../core/outgoing/outbox.ts'
import { tellTakenBack } from '../../core/outgoing/told.ts'
import type { Records } from '../../core/records/records.ts'

/** Whom a campaign asks, who of them has responded, and how they come to know of it. */

export const isClosed = ({ status }: Pick<CampaignMain, 'status'>) => status === 'complete' || status === 'abandon'

/** Whoever was told of a campaign hears by the same ways that it is given up. */
export function tellThatItIsGivenUp(store: Records, { _id, schoolId, campaignDesc }: CampaignMain) {
  const told = tellTakenBack(store, _id, { schoolId, text: campaignDesc })
  const to = told.flatMap(userId => confirmedIn(store.get(Accounts, userId)?.emails))
  send(store, {
    by: 'mail',
    to,
    subject: `Taken back: ${campaignDesc}`,
    body: paragraph('Please don’t go by it any more.'),
  })
}

/** Who joins a class afterwards has not failed to respond. A memo can be acknowledged on any day. */
export const asksNoMore = (campaign: CampaignMain) =>
  isClosed(campaign) || (campaign.status === 'progress' && campaign.campaignType !== 'memo' && hasEnded(campaign))

/**
 * Everybody whom a campaign asks, or those of `only` these people: who is in its classes, once, and who has responded. One that is
 * over asks those of its last day, and its closing writes them down.
 */
export function targetsOf(store: Records, campaign: CampaignMain, only?: readonly string[]): CampaignTarget[] {
  if (isClosed(campaign)) return campaign.targetList ?? []
  const { _id: parentId, msgClass, target } = campaign
  const whose = only && { id: { $in: [...only] } }
  const given = store.find(CampaignAnswers, { parentId, doneDt: { $exists: true }, ...whose })
  const done = new Map(given.map(({ id, doneDt }) => [id, { done: true, doneDt }]))
  const day = asksNoMore(campaign) ? schoolDay(campaign.enDate) : undefined
  const members = (msgClass?.length ? inClasses : atSchool)(store, campaign, { only, day, done })
  return [...groupBy(members, member => member._id)].map(([_id, memberships]) => ({
    _id,
    type: targetTypes[target],
    name: memberships[0]!.name,
    classDescription: memberships.map(each => each.description).join(', '),
    classes: memberships.map(each => each.group),
    ...done.get(_id),
  }))
}

interface Wanted {
  only: readonly string[] | undefined
  /** Who was there then; without a day, who is there now. */
  day: Day | undefined
  /** Whoever has responded stays, even after leaving. */
  done: ReadonlyMap<string, Pick<CampaignTarget, 'doneDt'>>
}

function atSchool(store: Records, { schoolId: schoolID, target }: CampaignMain, { only, day, done }: Wanted) {
  const conditions = { schoolID, ...(only && { _id: { $in: [...only] } }) }
  const isAsked = (person: Student | Teacher) =>
    done.has(person._id) || (day ? !!(person.status || person.dol) && belongsOn(day, person) : isHere(person))
  const named = (_id: string, name: string, group: string) => ({ _id, name, group, description: group })
  const members =
    target === 'staff'
      ? store
          .find(Employees, conditions, { sort: { teacherName: 1 } })
          .filter(isAsked)
          .map(({ _id, teacherName, deptDesc = 'Staff' }) => named(_id, teacherName, deptDesc))
      : store
          .find(Students, conditions, { sort: { studentName: 1 } })
          .filter(isAsked)
          .map(student => {
            const group = className({ class1: '', ...mainAmong(student.currClasses) }) || 'No class'
            return named(student._id, studentCalled(student), group)
          })
  return members.sort((a, b) => compare(a.group, b.group))
}

function inClasses(store: Records, { msgClass, target }: CampaignMain, { only, day, done }: Wanted) {
  const list = target === 'staff' ? 'classTeacher' : 'studentList'
  const classes = store.find(Classes, { _id: { $in: msgClass }, ...(only && { [`${list}._id`]: { $in: [...only] } }) })
  const lines = classes
    .sort((a, b) => compare(className(a), className(b)))
    .flatMap(of => {
      const names = { group: withYear(className(of), of, classes), description: of.classDescription ?? className(of) }
      const isThere = (line: RollLine) => (day ? wasThereOn(day, line) : !hasLeft(line) && !isAwaited(of, line))
      return (of[list] ?? []).flatMap(line => {
        const { _id = '' } = line
        const name = ('teacherName' in line ? line.teacherName : line.studentName) ?? ''
        const { doneDt } = done.get(_id) ?? {}
        const counts = isThere(line) || (!!doneDt && wasThereOn(schoolDay(doneDt), line))
        return (!only || only.includes(_id)) && (counts || doneDt) ? { _id, name, ...names, counts } : []
      })
    })
  // Who responds on the day of leaving is in no class by then.
  const placed = new Set(lines.flatMap(({ _id, counts }) => (counts ? _id : [])))
  return lines.filter(({ _id, counts }) => counts || !placed.has(_id))
}

/** Those of them that stand for one person. */
export const ownTargetsOf = (store: Records, campaign: CampaignMain, lists: RoleList | undefined) =>
  isClosed(campaign)
    ? ownTargets(campaign, lists)
    : targetsOf(store, campaign, askedAs(lists)[targetTypes[campaign.target]])

/** The accounts that can answer as a target. */
export const accountsOf = (store: Records, { _id, type }: CampaignTarget) =>
  type === 'Staff' ? usersOfEmployee(store, _id) : familyOf(store, _id, type === 'Student' ? 'student' : 'parent')
