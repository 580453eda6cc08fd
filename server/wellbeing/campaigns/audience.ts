import type { UsrRole } from '../../../contract/accounts/user.ts'
import { type Classyear, className, hasLeft, isAwaited } from '../../../contract/classes/classyear.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import { withYear } from '../../../contract/classes/years.ts'
import { today } from '../../../contract/days.ts'
import { Employees, Students } from '../../../contract/people/kinds.ts'
import { mainAmong } from '../../../contract/people/mainClass.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { compare } from '../../../contract/query.ts'
import { groupBy } from '../../../contract/sums.ts'
import {
  type CampaignForm,
  type CampaignMain,
  type CampaignTarget,
  hasEnded,
  runsOn,
  targetTypes,
  whyShut,
} from '../../../contract/wellbeing/campaign.ts'
import { Campaigns } from '../../../contract/wellbeing/kinds.ts'
import { askedAs, ownTargets } from '../../../contract/wellbeing/targets.ts'
import { isHere } from '../../classes/members/stays.ts'
import { familyOf, usersOfEmployee } from '../../core/outgoing/notify.ts'
import type { Records } from '../../core/records/records.ts'
import { allResponses, ownResponses } from './responses.ts'

/** Whom a campaign asks, and how they come to know of it. */

type Aimed = Pick<CampaignForm, 'schoolId' | 'msgClass' | 'target'> &
  Pick<CampaignMain, '_id' | 'status' | 'targetList'>

/** Everybody who is in its classes now, once. Whoever has responded stays, even after leaving them. */
export function targetsOf(store: Records, campaign: Aimed): CampaignTarget[] {
  const type = targetTypes[campaign.target]
  const done = new Map(
    allResponses(store, campaign)
      .filter(each => each.done)
      .map(each => [each._id, each]),
  )
  const present = groupBy(membersOf(store, campaign), member => member._id)
  const asked = [...present].map(([_id, memberships]) => ({
    ...done.get(_id),
    _id,
    type,
    name: memberships[0]!.name,
    classDescription: memberships.map(each => each.description).join(', '),
    classes: memberships.map(each => each.group),
  }))
  return [...asked, ...[...done.values()].filter(each => !present.has(each._id))]
}

function everybody(store: Records, { schoolId: schoolID, target }: Aimed) {
  return target === 'staff'
    ? store
        .find(Employees, { schoolID }, { sort: { teacherName: 1 } })
        .filter(isHere)
        .map(({ _id, teacherName, deptDesc = 'Staff' }) => ({ _id, name: teacherName, group: deptDesc }))
    : store
        .find(Students, { schoolID }, { sort: { studentName: 1 } })
        .filter(isHere)
        .map(student => ({
          _id: student._id,
          name: studentCalled(student),
          group: className({ class1: '', ...mainAmong(student.currClasses) }) || 'No class',
        }))
}

function membersOf(store: Records, campaign: Aimed) {
  const { msgClass = [], target } = campaign
  if (!msgClass.length) return everybody(store, campaign).map(each => ({ ...each, description: each.group }))
  const classes = msgClass.flatMap(id => store.get(Classes, id) ?? [])
  return classes
    .sort((a, b) => compare(className(a), className(b)))
    .flatMap(of => {
      const names = { group: withYear(className(of), of, classes), description: of.classDescription ?? className(of) }
      return peopleIn(of, target).flatMap(({ _id, name = '' }) => (_id ? { _id, name, ...names } : []))
    })
}

const peopleIn = (aClass: Classyear, target: Aimed['target']) =>
  (target === 'staff'
    ? (aClass.classTeacher ?? []).map(each => ({ ...each, name: each.teacherName }))
    : (aClass.studentList ?? []).map(each => ({ ...each, name: each.studentName }))
  ).filter(each => !hasLeft(each) && !isAwaited(aClass, each))

const isIn = (store: Records, { msgClass = [], target }: Aimed, id: string) =>
  msgClass.length
    ? msgClass.some(of =>
        peopleIn(store.get(Classes, of) ?? { class1: '', _id: of }, target).some(each => each._id === id),
      )
    : isHere(store.get(target === 'staff' ? Employees : Students, id) ?? {})

/** Whether this person, or a child, has come to its classes or left them since its list of targets was made. */
function isOutdatedFor(store: Records, campaign: CampaignMain, { alist }: UsrRole) {
  const targets = ownTargets(campaign, alist?.addInfo)
  return askedAs(alist?.addInfo)[targetTypes[campaign.target]].some(id => {
    const listed = targets.find(each => each._id === id)
    return !listed?.done && !!listed !== isIn(store, campaign, id)
  })
}

export const isClosed = ({ status }: CampaignMain) => status === 'complete' || status === 'abandon'

/** Who joins a class afterwards has not failed to respond. A memo can be acknowledged on any day. */
export const asksNoMore = (campaign: CampaignMain) =>
  isClosed(campaign) || (campaign.status === 'progress' && campaign.campaignType !== 'memo' && hasEnded(campaign))

/** For somebody who comes home: brings up to date the campaigns that don't know yet where this person or a child is now. */
export function followClasses(store: Records, role: UsrRole) {
  for (const campaign of store.find(Campaigns, { schoolId: role.schoolId, status: 'progress' }))
    if (isOutdatedFor(store, campaign, role)) withTargets(store, campaign)
}

/** Brings the list of targets up to the classes as they are now. */
export const withTargets = (store: Records, campaign: CampaignMain) =>
  asksNoMore(campaign)
    ? campaign
    : store.update(Campaigns, campaign._id, { set: { targetList: targetsOf(store, campaign) } })

/** The accounts that can answer as a target. */
export const accountsOf = (store: Records, { _id, type }: CampaignTarget) =>
  type === 'Staff' ? usersOfEmployee(store, _id) : familyOf(store, _id, type === 'Student' ? 'student' : 'parent')

/** The campaigns that ask the holder of this role, or a child of his, or have asked them. */
export function campaignsFor(store: Records, role: UsrRole) {
  const asking = { schoolId: role.schoolId, status: { $in: ['progress', 'complete'] as const } }
  const clist = store
    .find(Campaigns, asking, { sort: { status: -1, stDate: -1 } })
    .flatMap(campaign => (runsOn({ stDate: campaign.stDate }, today()) && entryFor(store, campaign, role)) || [])
  return { show: clist.length > 0, clist }
}

function entryFor(store: Records, campaign: CampaignMain, { alist }: UsrRole) {
  const mine = ownResponses(store, campaign, alist?.addInfo)
  if (!mine.length) return undefined
  const { _id: id, campaignDesc, campaignType, stDate, enDate } = campaign
  const status = mine.every(target => target.done) ? 'Completed' : whyShut(campaign) ? 'Closed' : 'In Progress'
  return { id, campaignDesc, campaignType, status, ...(stDate && { stDate }), ...(enDate && { enDate }) }
}
