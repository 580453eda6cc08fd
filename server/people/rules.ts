import { isOwnStudent, management, servesClass, staff, teaching } from '../../contract/access.ts'
import { EmployeeAwards } from '../../contract/diary/kinds.ts'
import { selfEdited } from '../../contract/people/employee.ts'
import { Employees, Galleries, RepositoryFiles, RepositoryPictures, Students } from '../../contract/people/kinds.ts'
import type { Student } from '../../contract/people/student.ts'
import { type Context, Refused } from '../core/access.ts'
import { rule } from '../core/rules.ts'
import { writerOf } from '../core/writer.ts'

// Of a student, from what the whole staff may find to what stays with those who look after the child

const card = ['studentID', 'studentName', 'status', 'picture', 'gender', 'points', 'house', 'currBadges'] as const
const interests = [
  ...([
    'aboutYou',
    'yourInterests',
    'otherAchievements',
    'sportsActParticipate',
    'sportsTrain',
    'sportsPartof',
  ] as const),
  ...(['extraActParticipate', 'extraTrain', 'extraPartof', 'bodyAssociation'] as const),
]
const health = ['splAbled', 'allergies'] as const
const numbers = ['studentMobileNo', 'mailID', 'contact.mobileNo', 'contact.phoneNo'] as const
const personal = [
  ...([
    'aadharID',
    'emisNo',
    'casteCertificateNo',
    'otherID',
    'dob',
    'doj',
    'dol',
    'tc',
    'bg',
    'com',
    'caste',
  ] as const),
  ...([
    'rel',
    'nat',
    'mt',
    'sType',
    'modeTransport',
    'transportContact',
    'address',
    'loc',
    'familypicture_url',
  ] as const),
  ...(['siblingSchool', 'siblingDetails', 'siblingIds', 'parentIsEmployee', 'parentIsEmployeeDetails'] as const),
  ...(['oldClasses', 'classID', 'pclassID', 'electives', 'tagId', 'contact.mailID', 'contact.offAddress'] as const),
  ...(['contact.occu', 'contact.qual', 'contact.aboutParent', 'contact.picture_url'] as const),
]

/** For the lists of a class. */
export const basic = ['schoolID', ...card, 'currClasses', 'aboutYou', 'yourInterests', ...health] as const

const isFamily = ({ asker }: Context, student: Student) => isOwnStudent(asker.role, student._id)
const worksWith = ({ asker }: Context, student: Student) =>
  student.currClasses?.some(each => servesClass(asker.role, each.classId))
const looksAfter = ({ opensStudent }: Context, student: Student) => opensStudent(student._id, 'staff')

/** What colleagues know of each other. */
const atWork = [
  ...(['teacherID', 'empID', 'status', 'teacherName', 'gender', 'designation', 'otherRole', 'doj', 'dol'] as const),
  ...(['mobileNo', 'phoneNo', 'mailID', 'grad', 'hgrad', 'clsList', 'aboutYou', 'yourInterests', 'yourClass'] as const),
  ...([
    'tsportsActParticipate',
    'tsportsTrain',
    'tsportsPartof',
    'totherAchievements',
    'textraActParticipate',
  ] as const),
  ...([
    'textraTrain',
    'textraPartof',
    'tbodyAssociation',
    'tbadge',
    'points',
    'picture_url',
    'locDesc',
    'deptDesc',
  ] as const),
]

/** Who loaded an entry of a repository, and when. */
export function loader(context: Context) {
  const { user, name } = writerOf(context)
  return { loadedBy: name, loadedUserId: user._id, loadedUserName: user.username ?? user._id, creationDate: new Date() }
}

export const rules = [
  rule(Students, {
    read: [
      { who: management },
      { who: staff, fields: [...card, ...interests, 'admissionNo', 'currClasses', 'contact.name', 'contact.relation'] },
      { who: staff, if: worksWith, fields: health },
      { who: teaching, if: looksAfter, fields: [...health, ...personal] },
      // Despite its name, the switch lets teachers see when it is on.
      { who: teaching, if: ({ school }) => school().optSklTeachNoInfo, fields: numbers },
      {
        who: 'signedIn',
        if: isFamily,
        fields: [...card, ...interests, ...health, ...personal, ...numbers, 'admissionNo', 'contact'],
        partly: (_, { currClasses }) => ({ currClasses: currClasses?.filter(each => !each.showHide) }),
      },
    ],
    update: [
      { who: management, fields: ['picture'] },
      {
        who: teaching,
        if: (context, student) => worksWith(context, student) || looksAfter(context, student),
        fields: ['picture'],
      },
      {
        who: 'signedIn',
        if: (context, student) => isFamily(context, student) && context.school().optSklPhotoUpd,
        fields: ['picture'],
      },
    ],
  }),

  rule(Employees, {
    read: [
      { who: management },
      { who: staff, if: ({ isEmployee }, { _id }) => isEmployee(_id) },
      { who: staff, fields: atWork },
    ],
    update: [
      {
        who: staff,
        if: ({ is, isEmployee }, { _id }) => is(management) || isEmployee(_id),
        fields: [...selfEdited, 'picture_url'],
      },
    ],
    check({ is, school }, { phoneNo }, before) {
      if (phoneNo && phoneNo !== before?.phoneNo && !is(['admin']) && school().optSklTeacherShrNo) throw new Refused()
    },
  }),

  rule(EmployeeAwards, {
    read: [{ who: management }, { who: staff, if: ({ isEmployee }, award) => isEmployee(award.teacherId) }],
  }),

  rule(Galleries, {
    read: [
      {
        who: 'signedIn',
        if: ({ opensClass, opensStudent }, { show, imgid }) =>
          show && imgid.some(id => opensClass(id) || opensStudent(id)),
      },
    ],
  }),

  rule(RepositoryPictures, { read: staff, insert: staff, stamp: loader }),
  rule(RepositoryFiles, { read: staff, insert: staff, stamp: loader }),
]
