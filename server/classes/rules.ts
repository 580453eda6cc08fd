import { isOwnStudent, staff } from '../../contract/access.ts'
import type { RollLine } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { finds } from '../core/rights/features.ts'
import { rule } from '../core/rights/rules.ts'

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
const nameOnly = ({ _id, studentID, studentName, rollNo, doj, dol }: RollLine): RollLine => ({
  _id,
  studentID,
  studentName,
  rollNo,
  doj,
  dol,
})

const unsigned = <T extends RollLine>({ enteredOn, givenFrom, enteredBy, movedTo, ...stay }: T) => stay

/** When a child was put on the roll, by whom, and what comes next, is the school's business. */
const ownLine = (line: RollLine): RollLine => ({
  ...unsigned(line),
  ...(line.earlier && { earlier: line.earlier.map(unsigned) }),
})

export const rules = [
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
]
