import { isOwnStudent, management, staff, superAdmin } from '../../contract/access.ts'
import type { StObj } from '../../contract/setup/classyear.ts'
import { Classes, Figures, SchoolOptions, Schools } from '../../contract/setup/kinds.ts'
import { SchemasschoolForm, type School } from '../../contract/setup/school.ts'
import { allSwitches } from '../../contract/setup/switches.ts'
import { finds } from '../core/rights/features.ts'
import { rule } from '../core/rights/rules.ts'

/** What a school's public pages and its sign-in are made of. */
const face = [
  'schoolName',
  'address',
  'contact',
  'location',
  'status',
  'blocked',
  'currYear',
  'ownUrl',
  'ownUrlLink',
  'optSklMini',
  'seotitle',
  'seodesc',
  'seourl',
  'seometa',
  'pcloudlogo',
  'pcloudlogofav',
  'facebook',
  'youtube',
  'twitter',
  'whatsapp',
  'insta',
] as const

/** What its people go by. Gateways, providers and limits are the management's. */
const houseRules = [
  ...(Object.keys(SchemasschoolForm.entries).filter(name => name.startsWith('optSkl')) as (keyof School)[]),
  'schooltime',
  'schooldress',
  'msgApprove',
  'reportlogo',
  'certlogo',
  'ptmlink',
  'orderOpenDt',
  'orderCloseDt',
] as const

/** What the families of a class know of it. */
const classLife = [
  'class1',
  'section',
  'year',
  'status',
  'typeOfClass',
  'typeOfClassO',
  'classDescription',
  'hideClass',
  'classDescriptionLong',
  'content',
  'whoShouldAttend',
  'pgmDir',
  'validStDt',
  'validEnDt',
  'closedOn',
  'feeTemplate',
  'maxSeats',
  'currFilledSeat',
  'classTeacher',
  'clsTeacherinfo',
  'subList',
  'termList',
  'badgeList',
  'classbadgeId',
  'reslist',
  'busStop',
  'busNo',
  'busNoReg',
  'busGpsDevice',
  'busDriver',
  'optClsTimetable',
  'optClsGallery',
  'optClsClasswork',
  'optClsResources',
  'optClsTitbits',
  'optClsDiary',
  'optClsDemography',
  'optClsHomework',
  'optClsTodayinclass',
  'optStdReviews',
  'optStdAcheivements',
  'optStdResults',
  'optStdAttendence',
  'optStdGallery',
] as const

/** Families see who else is in a class, but not where the others live or get on the bus. */
const nameOnly = ({ _id, studentID, studentName, rollNo, doj, dol }: StObj): StObj => ({
  _id,
  studentID,
  studentName,
  rollNo,
  doj,
  dol,
})

const unsigned = <T extends StObj>({ enteredOn, enteredBy, movedTo, ...stay }: T) => stay

/** When a child was put on the roll, by whom, and what comes next, is the school's business. */
const ownLine = (line: StObj): StObj => ({
  ...unsigned(line),
  ...(line.earlier && { earlier: line.earlier.map(unsigned) }),
})

export const rules = [
  rule(Schools, {
    read: [
      { who: 'anyone', fields: face },
      { who: 'signedIn', fields: houseRules },
      { who: 'signedIn', if: context => finds(context, 'newsletter'), fields: ['announce'] },
      { who: management },
    ],
    update: [{ who: ['admin'] }, { who: ['tailor'], fields: ['schooldress'] }],
  }),

  rule(SchoolOptions, {
    read: [{ who: 'anyone', fields: allSwitches }],
    insert: superAdmin,
    update: superAdmin,
    unique: 'schoolId',
  }),

  rule(Classes, {
    read: [
      { who: staff, if: ({ opensClass }, { _id }) => opensClass(_id, 'staff') },
      {
        who: 'signedIn',
        if: ({ opensClass }, { _id }) => opensClass(_id),
        fields: classLife,
        partly: ({ asker, school }, { studentList }) => ({
          studentList: studentList?.flatMap(each =>
            isOwnStudent(asker.role, each._id) ? ownLine(each) : school().optSklPhotoHide ? [] : nameOnly(each),
          ),
        }),
      },
    ],
  }),

  rule(Classes, {
    read: [
      {
        who: 'signedIn',
        if: (context, { _id }) => context.opensClass(_id) && finds(context, 'classNews', _id),
        fields: ['page'],
      },
      {
        who: 'signedIn',
        if: (context, { _id }) => context.opensClass(_id) && finds(context, 'timetable', _id),
        fields: ['Timetable'],
      },
    ],
  }),

  rule(Figures, { read: management }),
]
