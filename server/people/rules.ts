/*
 * Decides who may read and change students, employees and the entries of the repository, field by
 * field. Lists of field names build on one another, small conditions compare the asker with one
 * record, and the exported rules join both into rows of who, condition and fields. The conditions
 * take the asker's role and the school's switches from the context, so the same row opens in one
 * school and stays closed in another. Where a list of fields can't express a limit, a check
 * compares the record with its earlier state.
 */
import { isOwnStudent, management, schoolside, servesClass, staff } from '../../contract/access.ts'
import { selfEdited } from '../../contract/people/employee.ts'
import { Employees, RepositoryFiles, RepositoryPictures, Students } from '../../contract/people/kinds.ts'
import type { Student } from '../../contract/people/student.ts'
import { servingIn } from '../../contract/setup/classyear.ts'
import { type Context, once, Refused, wrong } from '../core/access.ts'
import { rule } from '../core/rules.ts'
import { writerOf } from '../core/writer.ts'

// Of a student, from what the whole staff may find to what stays with those who look after the child

const card = ['studentID', 'studentName', 'status', 'gender', 'points', 'house', 'currBadges'] as const
const introduction = ['aboutYou', 'yourInterests'] as const
const pursuits = [
  ...(['otherAchievements', 'sportsActParticipate', 'sportsTrain', 'sportsPartof'] as const),
  ...(['extraActParticipate', 'extraTrain', 'extraPartof', 'bodyAssociation'] as const),
]
const listed = [...card, ...introduction, ...pursuits, 'picture', 'admissionNo'] as const
const health = ['splAbled', 'allergies'] as const
/**
 * The contact's name and relation are granted apart from these, so staff can see whom to ask for
 * without seeing the number. A contact's mail id isn't here but in personal.
 */
const numbers = ['studentMobileNo', 'mailID', 'contact.mobileNo', 'contact.phoneNo'] as const
const home = ['address', 'loc', 'contact.offAddress', 'contact.picture_url'] as const
const family = [
  ...(['otherID', 'aadharID', 'emisNo', 'modeTransport', 'transportContact', 'familypicture_url'] as const),
  ...(['siblingSchool', 'siblingDetails', 'parentIsEmployee', 'parentIsEmployeeDetails'] as const),
]
const background = ['casteCertificateNo', 'dob', 'doj', 'bg', 'com', 'caste', 'rel', 'nat', 'mt', 'sType'] as const
/**
 * Holds neither contact.mobileNo nor contact.phoneNo. A teacher who looks after the child gets
 * those only through the rows that ask showsNumbers.
 */
const personal = [
  ...[...home, ...family, ...background],
  ...(['dol', 'tc', 'siblingIds', 'oldClasses', 'classID', 'pclassID', 'electives', 'tagId'] as const),
  ...(['contact.mailID', 'contact.occu', 'contact.qual', 'contact.aboutParent'] as const),
]

/** For the lists of a class. */
export const basic = ['schoolID', ...card, ...introduction, 'picture', 'currClasses', ...health] as const

// Who changes what of it. Points, badges and classes follow from what happens at school, and are nobody's to write.

const keptByFamily = [...introduction, ...pursuits, ...family, 'admissionNo', 'gender', 'address'] as const
/**
 * Names contact as a whole, not its parts, so whoever may write it writes the numbers along with
 * the rest.
 */
const contacts = ['studentMobileNo', 'mailID', 'contact'] as const
const keptByTeachers = [...keptByFamily, ...health, 'loc', 'studentName', 'status', 'dob', 'bg'] as const

const isFamily = ({ asker }: Context, student: Student) => isOwnStudent(asker.role, student._id)
/**
 * One served class among the student's current ones is enough. A student without currClasses gives
 * undefined, which counts as no.
 */
const worksWith = ({ asker }: Context, student: Student) =>
  student.currClasses?.some(each => servesClass(asker.role, each.classId))
const looksAfter = ({ opensStudent }: Context, student: Student) => opensStudent(student._id, 'staff')

/**
 * Where no school is found, the switches read as undefined and count as off. Off closes
 * showsNumbers and mayKeepUp, but for optSklPhotoHide off means shown.
 */
const switches = once(({ store, asker }) => store.get('School', asker.role?.schoolId))

/** Despite its name, the switch lets teachers see when it is on. */
const showsNumbers = (context: Context) => switches(context)?.optSklTeachNoInfo

/**
 * One class in common will do: with the asker's keys a and b, a student in b and c is a classmate.
 * Without keys or classes nobody is. The switch optSklPhotoHide closes the whole card here, not
 * just the picture.
 */
function isShownClassmate(context: Context, { currClasses = [] }: Student) {
  const own = context.asker.role?.alist?.addInfo?.classlistKey ?? []
  return currClasses.some(each => own.includes(each.classId!)) && !switches(context)?.optSklPhotoHide
}

/**
 * Students and the rest of the family have a switch each, so a school can let parents keep the
 * record up without letting the children do so, or the reverse.
 */
const mayKeepUp = (context: Context, student: Student) =>
  isFamily(context, student) &&
  switches(context)?.[context.asker.role?.student ? 'optSklStudentInfo' : 'optSklPStudentInfo']

/** The school's messages go there, and so do the codes that make somebody a parent. */
const reachOf = ({ contact = [] }: Student) =>
  JSON.stringify(
    contact.filter(each => each.mobileNo || each.mailID).map(each => [each.mobileNo || '', each.mailID || '']),
  )

// Of an employee

/** What the families of a class know of those who work with it. */
const inClass = [
  ...(['teacherID', 'status', 'teacherName', 'gender', 'designation', 'otherRole', 'phoneNo', 'picture_url'] as const),
  ...(['clsList', 'aboutYou', 'yourInterests', 'yourClass', 'tbadge'] as const),
]

/** What colleagues know of each other. */
const atWork = [
  ...inClass,
  ...(['empID', 'doj', 'dol', 'mobileNo', 'mailID', 'grad', 'hgrad', 'points', 'locDesc', 'deptDesc'] as const),
  ...(['tsportsActParticipate', 'tsportsTrain', 'tsportsPartof', 'totherAchievements'] as const),
  ...(['textraActParticipate', 'textraTrain', 'textraPartof', 'tbodyAssociation'] as const),
]

/**
 * Gathers the ids of those serving in the asker's classes into a set, so that the Employees row
 * needs one lookup per employee. Keys whose class isn't found add nothing.
 */
const familysTeachers = once(({ store, asker }) => {
  const classes = asker.role?.alist?.addInfo?.classlistKey?.flatMap(id => store.get('Classyear', id) ?? []) ?? []
  return new Set(classes.flatMap(servingIn).map(each => each._id))
})

const families = ['parent', 'student'] as const

/** Who loaded an entry of a repository, and when. */
export function loader(context: Context) {
  // An account without a username is stored under its id, so loadedUserName then equals
  // loadedUserId.
  const { user, name } = writerOf(context)
  return { loadedBy: name, loadedUserId: user._id, loadedUserName: user.username ?? user._id, creationDate: new Date() }
}

export const rules = [
  rule(Students, {
    read: [
      { who: management },
      { who: schoolside, fields: [...listed, 'currClasses', 'contact.name', 'contact.relation'] },
      { who: staff, if: worksWith, fields: health },
      { who: staff, if: (context, student) => showsNumbers(context) && worksWith(context, student), fields: numbers },
      { who: ['teacher'], if: looksAfter, fields: [...health, ...personal] },
      { who: ['teacher', 'receptionist'], if: showsNumbers, fields: numbers },
      {
        who: families,
        if: isFamily,
        fields: [...listed, ...health, ...personal, ...contacts],
        // Stands in for currClasses, which is missing from the fields above: of three classes with
        // one marked showHide, the family gets two.
        partly: (_, { currClasses }) => ({ currClasses: currClasses?.filter(each => !each.showHide) }),
      },
      { who: families, if: isShownClassmate, fields: [...card, ...introduction] },
      {
        who: families,
        // Needs optSklPhoto on and optSklPhotoHide off, since isShownClassmate fails under the
        // latter.
        if: (context, student) => switches(context)?.optSklPhoto && isShownClassmate(context, student),
        fields: ['picture'],
      },
    ],
    update: [
      { who: management, fields: [...keptByTeachers, ...contacts, ...background, 'picture', 'house'] },
      { who: ['teacher'], if: worksWith, fields: ['picture'] },
      { who: ['teacher'], if: looksAfter, fields: [...keptByTeachers, 'picture'] },
      // Who doesn't get the numbers would save the contacts without them.
      {
        who: ['teacher'],
        // Serving one of the child's classes lets a teacher read the numbers, but changing
        // contacts takes looksAfter.
        if: (context, student) => showsNumbers(context) && looksAfter(context, student),
        fields: contacts,
      },
      { who: families, if: isFamily, fields: [...health, 'loc'] },
      { who: families, if: mayKeepUp, fields: [...keptByFamily, ...contacts] },
      {
        who: families,
        // Independent of mayKeepUp, so a family can replace the picture even where the other
        // details are closed to it.
        if: (context, student) => isFamily(context, student) && switches(context)?.optSklPhotoUpd,
        fields: ['picture'],
      },
    ],
    // Students may be allowed to write contact as a whole, so this guards the numbers and mail ids
    // within it. An occupation can change, while a changed number, a new reachable contact or
    // another order of them is refused. Contacts with neither number nor mail id aren't compared,
    // and a new record has no before and passes.
    check({ asker }, student, before) {
      if (asker.role?.student && before && reachOf(student) !== reachOf(before))
        throw wrong('Only a parent or the school can change the mobile numbers and mail ids of your contacts.')
    },
  }),

  rule(Employees, {
    read: [
      { who: management },
      { who: staff, if: ({ isEmployee }, { _id }) => isEmployee(_id) },
      { who: schoolside, fields: atWork },
      { who: families, if: (context, { _id }) => familysTeachers(context).has(_id), fields: inClass },
    ],
    update: [
      {
        who: staff,
        if: ({ is, isEmployee }, { _id }) => is(management) || isEmployee(_id),
        fields: [...selfEdited, 'picture_url'],
      },
    ],
    // Saving the same phoneNo again or clearing it passes. A new record has no before, so a number
    // in it counts as changed.
    check({ is, school }, { phoneNo }, before) {
      if (phoneNo && phoneNo !== before?.phoneNo && !is(['admin']) && school().optSklTeacherShrNo) throw new Refused()
    },
  }),

  rule(RepositoryPictures, { read: staff, insert: staff, stamp: loader }),
  rule(RepositoryFiles, { read: staff, insert: staff, stamp: loader }),
]
