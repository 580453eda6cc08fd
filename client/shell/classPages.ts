/*
 * Lists the pages for work on one class in three groups and hands out those whose condition holds,
 * as pairs of text and address. The conditions are asked anew at each call, which is why the list
 * is a function: a constant would keep the answers from the moment of loading.
 */
import { teaching } from '../../contract/access.ts'
import { allowed } from '../core/person/session.ts'
import { shows } from '../core/school/features.ts'

/**
 * A page without the third element is there for everybody, because the filter takes a missing
 * condition as true. The condition is dropped from the pairs that go out.
 */
type ClassPage = [text: string, href: string, when?: boolean]

const pages = (): ClassPage[][] => [
  [
    ['Class Home', '/clsHome'],
    ['Group Details', '/classBasic', allowed(teaching)],
    ['Group Options', '/classOptions', allowed(teaching)],
    ['Resources', '/resupd5cls'],
    ['Titbits/News', '/class4', allowed(teaching)],
    ['Timetable', '/class3', allowed(teaching)],
    ['Timetable - other', '/timetablemgmt'],
    ['Class Students', '/class1main'],
    ['Staff in Class', '/class2'],
    ['Subjects in Class', '/class6'],
    ['Terms for Class', '/class7'],
    ['Class Planner Current', '/classPlanner'],
    ['Class Planner Report', '/classPlannerReport'],
    ['Diary Reports', '/class9', shows('diaryMenu')],
  ],
  [
    ['Results Entry', '/inputResults'],
    ['Class Marks Analytics', '/classanalyticssingle', shows('marksAnalytics')],
  ],
  [
    ['Vazidudez Classwork', '/clsWorklistL', shows('classwork')],
    ['Medical Results', '/medicaldetail'],
    ['Load Medical Results', '/smedicalload'],
    ['Request Approval', '/clsapproval'],
    ['PTM & Feedback', '/clsptm'],
    ['Doc Resources', '/schlresSearch'],
    ['Quiz Resources', '/schlQuizSearch'],
    ['Reports', '/clsReports'],
    ['Events/Reminders', '/eventmgmtcls'],
  ],
]

/** The administration of one class in groups, as far as the school and the person at this device have it. */
export const classPages = () =>
  pages().map(group => group.filter(([, , when = true]) => when).map(([text, href]) => [text, href] as const))
