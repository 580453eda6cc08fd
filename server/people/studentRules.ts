import { answeringForChildren, management, membershipsWith, schoolside, staff } from '../../contract/access.ts'
import { Badges } from '../../contract/diary/kinds.ts'
import { infirmary } from '../../contract/health/roles.ts'
import { Students } from '../../contract/people/kinds.ts'
import type { Student } from '../../contract/people/student.ts'
import { idsOn, shutOut } from '../accounts/userIds.ts'
import { type Context, once, wrong } from '../core/rights/access.ts'
import { familyFinds, finds } from '../core/rights/features.ts'
import { rule } from '../core/rights/rules.ts'
import { assertStored } from '../core/wire/files.ts'
import { needsFor } from '../health/needs.ts'
import { contactsAfter } from './contacts.ts'

/** A student's record, from what classmates know to what stays with those who look after the child. */

const card = [
  'studentID',
  'studentName',
  'status',
  'gender',
  'points',
  'house',
  'currBadges',
  'aboutYou',
  'yourInterests',
] as const
const pursuits = [
  'otherAchievements',
  'sportsActParticipate',
  'sportsTrain',
  'sportsPartof',
  'extraActParticipate',
  'extraTrain',
  'extraPartof',
  'bodyAssociation',
] as const
/** What the family has told the school. */
const health = ['splAbled', 'allergies'] as const
/** What the family has told, and what the school has found out. */
const healthKnown = [...health, 'needs'] as const
const numbers = ['studentMobileNo', 'mailID', 'contact.mobileNo', 'contact.phoneNo', 'contact.mailID'] as const
/** For those who call a parent or hand the child over. */
const forCalling = [...numbers, 'contact._id', 'accessEnded'] as const
const household = [
  'address',
  'otherID',
  'aadharID',
  'emisNo',
  'modeTransport',
  'transportContact',
  'familypicture_url',
  'siblingSchool',
  'siblingDetails',
  'parentIsEmployee',
  'parentIsEmployeeDetails',
] as const
const background = ['dob', 'doj', 'bg', 'com', 'caste', 'casteCertificateNo', 'rel', 'nat', 'mt', 'sType'] as const

/** The student's page: all but the numbers and the classes, which not everybody who opens it gets whole. */
const page = [
  ...card,
  ...pursuits,
  ...healthKnown,
  ...household,
  ...background,
  'picture',
  'admissionNo',
  'loc',
  'dol',
  'tc',
  'siblingIds',
  'tagId',
  'oldClasses',
  'classID',
  'pclassID',
  'electives',
  'contact._id',
  'contact.name',
  'contact.relation',
  'contact.mailID',
  'contact.offAddress',
  'contact.picture_url',
  'contact.occu',
  'contact.qual',
  'contact.aboutParent',
] as const

/** For the lists of a class. */
export const basic = ['schoolID', ...card, ...healthKnown, 'picture', 'currClasses'] as const

// Who changes what of it. Points, badges and classes follow from what happens at school, and are nobody's to write.

const keptByFamily = [...pursuits, ...household, 'aboutYou', 'yourInterests', 'admissionNo', 'gender'] as const
const keptByTeachers = [...keptByFamily, ...health, 'picture', 'loc', 'studentName', 'status', 'dob', 'bg'] as const

const worksWith = ({ asker }: Context, student: Student) => membershipsWith(asker.role, student).length > 0
const looksAfter = ({ opensStudent }: Context, student: Student) => opensStudent(student._id, 'staff')

const showsNumbers = (context: Context) => finds(context, 'studentContacts')
const seesContacts = (context: Context, student: Student) => showsNumbers(context) && looksAfter(context, student)

const hasList = once(context => context.is(['receptionist', ...staff]) && finds(context, 'studentList'))

/** Whether the student is on a list of the asker's: the school's, or a class's. */
const findsInList = (context: Context, student: Student) => hasList(context) || worksWith(context, student)

function isShownClassmate(context: Context, { currClasses = [] }: Student) {
  const own = context.asker.role?.alist?.addInfo?.classlistKey ?? []
  return currClasses.some(each => own.includes(each.classId!)) && !context.school().optSklPhotoHide
}

const mayKeepUp = (context: Context, student: Student) => familyFinds(context, 'studentEditing', student._id)

/** The school's messages go there, and so do the codes that make somebody a parent. */
const familysContacts = ({ contact = [] }: Student) =>
  JSON.stringify(
    contact.filter(each => each.mobileNo || each.mailID).map(each => [each.mobileNo || '', each.mailID || '']),
  )

const filesOf = ({ picture, familypicture_url = [], contact = [] }: Student) => [
  picture,
  ...[familypicture_url, ...contact.map(each => each.picture_url ?? [])].flat().map(each => each.src),
]

/** A house is chosen by its badge, which says what it is called and how it looks. */
function houseOf({ everything }: Context, { schoolID, house }: Student) {
  if (!house?.badgeId) return {}
  const badge = everything.first(Badges, { schoolID, code: house.badgeId, applicableFor: 'House' })
  if (!badge) throw wrong(`The school has no house ${house.badgeId}.`)
  return { badgeId: house.badgeId, badgeDesc: badge.desc ?? house.badgeId, badgeUrl: badge.badgeUrl ?? '' }
}

const families = ['parent', 'student'] as const
const ownFamily = { who: families, if: ({ isOwnStudent }: Context, { _id }: Student) => isOwnStudent(_id) }

/** The management reads every field of a student. What it isn't to see is a kind of its own. */
export const rules = [
  rule(Students, {
    read: [
      { who: management },
      {
        who: schoolside,
        fields: [...card, ...pursuits, 'picture', 'admissionNo', 'currClasses', 'contact.name', 'contact.relation'],
      },
      { who: schoolside, if: findsInList, fields: ['needs', 'contact.offAddress', 'contact.picture_url'] },
      {
        who: schoolside,
        if: (context, student) => showsNumbers(context) && findsInList(context, student),
        fields: forCalling,
      },
      { who: answeringForChildren, fields: forCalling },
      { who: ['driver'], if: worksWith, fields: forCalling },
      { who: infirmary, fields: healthKnown },
      { who: staff, if: worksWith, fields: [...healthKnown, 'address', 'contact._id', 'accessEnded'] },
      { who: staff, if: looksAfter, fields: [...page, 'accessEnded'] },
      { who: staff, if: seesContacts, fields: ['proposals'] },
      {
        ...ownFamily,
        fields: [...page, ...numbers],
        partly: (_, { currClasses }) => ({ currClasses: currClasses?.filter(each => !each.showHide) }),
      },
      // The child isn't to read what its parents would change of each other's.
      { ...ownFamily, who: ['parent'], fields: ['proposals'] },
      { who: families, if: isShownClassmate, fields: card },
      {
        who: families,
        if: (context, student) => finds(context, 'classmatePhotos') && isShownClassmate(context, student),
        fields: ['picture'],
      },
    ],
    derived: { needs: needsFor, idWithAccess: idsOn },
    update: [
      {
        who: management,
        fields: [
          ...keptByTeachers,
          ...background,
          ...numbers,
          'contact',
          'house',
          'proposals',
          'accessEnded',
          'idWithAccess',
        ],
      },
      { who: ['teacher'], if: worksWith, fields: ['picture'] },
      { who: ['teacher'], if: looksAfter, fields: keptByTeachers },
      // Who doesn't get the numbers would save the contacts without them.
      { who: ['teacher'], if: seesContacts, fields: [...numbers, 'contact'] },
      { ...ownFamily, fields: [...health, 'loc'] },
      { who: families, if: mayKeepUp, fields: [...keptByFamily, ...numbers, 'contact'] },
      { who: families, if: (context, { _id }) => familyFinds(context, 'photoEditing', _id), fields: ['picture'] },
    ],
    remove: ['admin'],
    fixed: ['studentID'],
    stamp: (context, student, before) => ({
      ...(student.house?.badgeId !== before?.house?.badgeId && { house: houseOf(context, student) }),
      ...(before && contactsAfter(context, student, before)),
      ...shutOut(context, student, before),
    }),
    check(context, student, before) {
      const { asker, everything } = context
      const { _id, schoolID, admissionNo } = student
      if (
        admissionNo !== before?.admissionNo &&
        everything.first(Students, { schoolID, admissionNo: { $alike: admissionNo }, _id: { $ne: _id } })
      )
        throw wrong('Admission No already exists!')
      const known = before && filesOf(before)
      if (context.isOwnStudent(student._id)) assertStored(filesOf(student).filter(each => !known?.includes(each)))
      if (!asker.role?.student || !before) return
      if (familysContacts(student) !== familysContacts(before))
        throw wrong('Only a parent or the school can change the mobile numbers and mail ids of your contacts.')
      if (health.some(field => (student[field] || '') !== (before[field] || '')))
        throw wrong('Only a parent or the school can change your special needs and allergies.')
    },
  }),
]
