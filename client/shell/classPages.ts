import type { SwitchName } from '../core/helpers.ts'

type ClassPage = [text: string, href: string, shownBy?: SwitchName]

/** The administration of one class, in groups. */
export const classPages: ClassPage[][] = [
  [
    ['Class Home', '/clsHome'],
    ['Group Details', '/classBasic'],
    ['Group Options', '/classOptions'],
    ['Resources', '/resupd5cls'],
    ['Titbits/News', '/class4'],
    ['Timetable', '/class3'],
    ['Timetable - other', '/timetablemgmt'],
    ['Class Students', '/class1main'],
    ['Staff in Class', '/class2'],
    ['Subjects in Class', '/class6'],
    ['Terms for Class', '/class7'],
    ['Class Planner Current', '/classPlanner'],
    ['Class Planner Report', '/classPlannerReport'],
    ['Diary Reports', '/class9', 'optDiaryReports'],
  ],
  [
    ['Results Entry', '/inputResults'],
    ['Class Marks Analytics', '/classanalyticssingle', 'optClassMarksAnalytics'],
  ],
  [
    ['Vazidudez Classwork', '/clsWorklistL'],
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
