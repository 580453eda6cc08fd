import { management, staff, teaching } from '../../contract/access.ts'
import {
  type Classyear,
  describedFields,
  isRoute,
  leadFields,
  type RollLine,
} from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { className } from '../../contract/classes/names.ts'
import { servingIn } from '../../contract/classes/stays.ts'
import { isSameId } from '../../contract/ids.ts'
import type { FeatureName } from '../../contract/setup/features.ts'
import { keeping } from '../core/records/fieldLists.ts'
import { type Context, wrong } from '../core/rights/access.ts'
import { finds } from '../core/rights/features.ts'
import { rule } from '../core/rights/rules.ts'
import { leads } from './classes.ts'
import { isOffered, offer } from './enrolment.ts'
import { listsOf } from './lists.ts'

/** What the class has, and its families see of it. */
const switches = Object.keys(Classes.schema!.entries).filter(name => name.startsWith('opt')) as (keyof Classyear)[]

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
  'optClsDiary',
  ...switches,
] as const

/** Families see who else is in a class, but not where the others live or get on the bus. */
const nameOnly = keeping(['_id', 'studentID', 'studentName', 'rollNo', 'doj', 'dol'])

const unsigned = <T extends RollLine>({ enteredOn, givenFrom, enteredBy, movedTo, cameUntil, ...stay }: T) => stay

/** When a child was put on the roll, by whom, and what comes next, is the school's business. */
const ownLine = (line: RollLine): RollLine => ({
  ...unsigned(line),
  ...(line.earlier && { earlier: line.earlier.map(unsigned) }),
})

/** What its teachers keep of a class. Its name, year, kind and bus are the administrators'. */
const taught = [...describedFields, 'studentList', 'subList', 'termList', 'Timetable', 'page', 'reslist'] as const

/** The class teacher opens more than the rest of a class's staff. */
function assertNotRaised({ is, isEmployee }: Context, aClass: Classyear, before: Classyear | undefined) {
  const roleIn = (one?: Classyear) =>
    servingIn(one).find(each => isEmployee(`${aClass.schoolID}-${each.teacherID}`))?.headTeacher
  if (!is(management) && roleIn(aClass) === 'Class-Teacher' && roleIn(before) !== 'Class-Teacher')
    throw wrong('Nobody raises their own role in a class. Please ask the office.')
}

const opens = ({ opensClass }: Context, { _id }: Classyear) => opensClass(_id)
const whereShown = (feature: FeatureName) => (context: Context, aClass: Classyear) =>
  opens(context, aClass) && finds(context, feature, aClass._id)
const opensAtWork = ({ opensClass }: Context, { _id }: Classyear) => opensClass(_id, 'staff')

export const rules = [
  rule(Classes, {
    read: [
      { who: staff, if: opensAtWork },
      { who: ['gpsadmin'], if: (_, aClass) => isRoute(aClass) },
      {
        who: 'signedIn',
        if: opens,
        fields: classLife,
        partly: ({ isOwnStudent, school }, { studentList }) => ({
          studentList: studentList?.flatMap(each =>
            isOwnStudent(each._id) ? ownLine(each) : school().optSklPhotoHide ? [] : nameOnly(each),
          ),
        }),
      },
      { who: 'signedIn', if: whereShown('classNews'), fields: ['page'] },
      { who: 'signedIn', if: whereShown('timetable'), fields: ['Timetable'] },
      { who: 'signedIn', if: (_, aClass) => isOffered(aClass), fields: offer },
    ],
    update: [
      { who: ['admin'] },
      { who: teaching, if: opensAtWork, fields: taught },
      { who: teaching, if: leads, fields: ['classTeacher', ...leadFields, ...switches] },
    ],
    remove: ['admin'],
    fixed: ['class1', 'section'],
    check(context, aClass, before) {
      const { _id, schoolID, year, class1 } = aClass
      const others = () =>
        context.everything.find(Classes, { schoolID, year, class1: { $alike: class1 }, _id: { $ne: _id } })
      if (before && year !== before.year && others().some(other => isSameId(className(other), className(aClass))))
        throw wrong(`${year} has a class or group ${className(before)} already.`)
      assertNotRaised(context, aClass, before)
    },
    stamp: listsOf,
  }),
]
