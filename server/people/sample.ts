/*
 * Fills the sample with employees, families and students and ties them to classes that are already
 * there. The school GRN comes first, with subjects shared out among its teachers and students
 * spread over its main classes, groups and buses; the small schools follow with a handful of
 * people each. A membership is written on both sides, in the class's list and in the person's own,
 * by employ and enter. Later steps read what earlier ones left in the shared records, so their
 * order matters.
 */
import type { Classyear, RollLine } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { type AnyDay, addDays, addMonths, type CalendarDate, dateOf, formatDay } from '../../contract/days.ts'
import type { Teacher } from '../../contract/people/employee.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import type { Student } from '../../contract/people/student.ts'
import { membership } from '../classes/members/mirrors.ts'
import { isGirl, names } from '../sample/names.ts'
import type { Sample } from '../sample/sample.ts'
import { mainClasses } from '../setup/sample.ts'

/** Employees and students, and their places in classes, groups and bus routes. */
export default function people(sample: Sample) {
  // Has to run before other employees are added, because it matches all employees with the rows of
  // staff by position.
  employees(sample)
  students(sample)
  for (const school of ['MINI', 'OWN', 'SHUT']) smallSchool(sample, school)
  // Comes after the last enrolment, as it copies the length of each list as it stands, for groups
  // and bus routes too.
  for (const aClass of sample.all(Classes)) aClass.currFilledSeat = aClass.studentList!.length
}

/**
 * A chance of 0.0078125 gives 781, padded to 00781, so the number is 5550000781. Without the
 * padding, small draws would make shorter numbers.
 */
const phone = ({ chance }: Sample) => `55500${String(Math.floor(chance() * 100_000)).padStart(5, '0')}`
/**
 * Each run of characters other than letters becomes one dot, so Meenakshi Rao turns into
 * meenakshi.rao. It depends on the name alone: equal names give equal mail ids.
 */
const mail = (name: string) => `${name.toLowerCase().replace(/[^a-z]+/g, '.')}@greenvalley.example`

// Employees

/** Name, what the person does, and for teachers their subject and the class that is theirs. */
const staff: [name: string, does: string, subject?: string, ownClass?: string][] = [
  ['Meenakshi Rao', 'Principal'],
  ['Harish Menon', 'Vice Principal'],
  ['Nandini Reddy', 'Teacher', 'ENG', '1-A'],
  ['Asha Sundaram', 'Teacher', 'ENG', '5-A'],
  ['Celine Fernandes', 'Teacher', 'ENG', '6-A'],
  ['Shalini Gupta', 'Teacher', 'ENG', '10-A'],
  ['Lakshmi Iyer', 'Teacher', 'HIN', '2-A'],
  ['Omkar Joshi', 'Teacher', 'HIN', '7-A'],
  ['Farida Khan', 'Teacher', 'MAT', '3-A'],
  ['Imran Qureshi', 'Teacher', 'MAT', '5-B'],
  ['Balaji Natarajan', 'Teacher', 'MAT', '9-A'],
  ['Yamini Das', 'Teacher', 'SCI', '4-A'],
  ['Joseph Mathew', 'Teacher', 'SCI', '8-A'],
  ['Rukmini Patel', 'Teacher', 'SOC'],
  ['Vikram Chauhan', 'Teacher', 'COM', '10-B'],
  ['Savita Deshpande', 'Teacher', 'SAN'],
  ['Emile Pinto', 'Teacher', 'FRE'],
  ['Tarun Bose', 'Teacher', 'ART'],
  ['Gurpreet Singh', 'Teacher', 'PHY'],
  ['Kavita Nair', 'Librarian'],
  ['Anjali Thomas', 'Nurse'],
  ['Ravi Kulkarni', 'Doctor'],
  ['Usha Pillai', 'Counsellor'],
  ['Dinesh Agarwal', 'Accountant'],
  ['Pooja Malhotra', 'Admissions Officer'],
  ['Ramesh Yadav', 'Driver'],
  ['Suresh Gowda', 'Driver'],
  ['Abdul Latif', 'Driver'],
  ['Mary Kurian', 'Receptionist'],
  ['Jagdish Mehta', 'Store Keeper'],
  ['Rehana Ansari', 'Tailor'],
  ['Sanjay Pawar', 'Transport Officer'],
  ['Mohini Kale', 'Clerk'],
]
/**
 * Looked up by first name. A woman added to staff needs hers in here too, or she is entered as
 * male.
 */
const isWoman = new Set(
  'Meenakshi Nandini Asha Celine Shalini Lakshmi Farida Yamini Rukmini Savita Kavita Anjali Usha Pooja Mary Rehana Mohini'.split(
    ' ',
  ),
)

/** Category, department and place of those who don't teach. */
const workplaces: Record<string, [category: string, department: string, place: string]> = {
  Teacher: ['Teaching', 'ACA', 'STAFF'],
  Librarian: ['Office', 'LIB', 'LIBRARY'],
  Nurse: ['Health', 'MED', 'INFIRM'],
  Doctor: ['Health', 'MED', 'INFIRM'],
  Counsellor: ['Health', 'MED', 'INFIRM'],
  Driver: ['Transport', 'TRN', 'GATE'],
  'Transport Officer': ['Transport', 'TRN', 'OFFICE'],
  Tailor: ['Support', 'ADM', 'OFFICE'],
  'Store Keeper': ['Support', 'ADM', 'OFFICE'],
}

/**
 * Adds the employees first, then gives out subjects, groups and buses. The second half finds
 * people by their position, name or designation, so it needs the complete list.
 */
function employees(sample: Sample) {
  const { add, all, get, chance, pick, yearStart, year } = sample
  // A record of SchoolOther may come without desc, hence the test. The employee's description then
  // stays undefined.
  const descriptionOf = (type: string, code: string) => {
    const master = get('SchoolOther', `GRN-${type}-${code}`)
    return 'desc' in master ? master.desc : undefined
  }
  // The position makes the ids: Asha Sundaram at index 3 becomes E104 and GV2004, and is the first
  // with a picture, as 3 % 7 is 3. A row put in the middle moves the ids of everyone below it.
  for (const [index, [teacherName, designation, subject]] of staff.entries()) {
    // Designations without an entry, such as Principal or Clerk, count as office staff.
    const [otherRole, deptId, locId] = workplaces[designation] ?? ['Office', 'ADM', 'OFFICE']
    const teacherID = `E${index + 101}`
    // Between 1 and 12 years before the year starts, so nobody here joins in the current year.
    const since = yearsBefore(yearStart, Math.floor(chance() * 12) + 1)
    add(Employees, {
      _id: `GRN-${teacherID}`,
      schoolID: 'GRN',
      teacherID,
      empID: `GV${2001 + index}`,
      status: true,
      teacherName,
      gender: isWoman.has(teacherName.split(' ')[0]!) ? 'Female' : 'Male',
      designation,
      otherRole,
      dob: dateOf(
        addDays(
          addMonths(`${1963 + Math.floor(chance() * 28)}-01-01`, Math.floor(chance() * 12)),
          Math.floor(chance() * 28),
        ),
      ),
      doj: since,
      mobileNo: phone(sample),
      phoneNo: phone(sample),
      mailID: mail(teacherName),
      address: `${1 + Math.floor(chance() * 90)} ${pick(streets)}, Pune`,
      mStatus: pick(['Married', 'Single']),
      hgrad: subject ? 'M.A., B.Ed.' : 'B.Com.',
      aboutYou: `I have been with Green Valley since ${formatDay(since, 'YYYY')}.`,
      yourInterests: pick(interests),
      clsList: [],
      deptId,
      deptDesc: descriptionOf('deptid', deptId),
      locId,
      locDesc: descriptionOf('locid', locId),
      ...(subject && { yourClass: 'I teach, and I look after the notice board.' }),
      ...(index % 7 === 3 && { picture_url: { src: '/teacher.png', filename: 'teacher.png' } }),
    })
  }

  // Those who teach a subject share its classes, each taking neighbouring ones.
  const main = mainClasses.map(parts => get(Classes, `GRN-${year}-${parts.join('-')}`))
  // Each subject of a main class needs at least one teacher in staff. With none, teacher below
  // would be undefined and the lookup of the own class would throw.
  for (const subId of new Set(main.flatMap(aClass => aClass.subList!.map(each => each.subId)))) {
    // The filter reads staff at the employee's index, which holds only while both lists have the
    // same order.
    const teachers = all(Employees).filter((_, index) => staff[index]?.[2] === subId)
    const taking = main.filter(aClass => aClass.subList!.some(each => each.subId === subId))
    for (const [index, of] of taking.entries()) {
      // With four teachers and ten classes, classes 0 to 2 go to the first teacher, 3 and 4 to the
      // second, 5 to 7 to the third, 8 and 9 to the fourth. As index stays below the number of
      // classes, the result stays within teachers.
      const teacher = teachers[Math.floor((index * teachers.length) / taking.length)]!
      // The class named in staff makes a class teacher only if the line above gives it to that
      // person. The order of rows within a subject therefore matters as much as the class written
      // there.
      const isOwn = [of.class1, of.section].join('-') === staff[all(Employees).indexOf(teacher)]![3]
      of.subList!.find(each => each.subId === subId)!.teacherId = teacher.teacherID
      employ(teacher, of, isOwn ? 'Class-Teacher' : 'Teacher', yearStart)
    }
  }
  const byName = (name: string) => all(Employees).find(each => each.teacherName === name)!
  const others = {
    Chess: 'Balaji Natarajan',
    Choir: 'Celine Fernandes',
    Football: 'Gurpreet Singh',
    Garden: 'Yamini Das',
  }
  // The keys are the last part of the class ids, and the names must match staff exactly, as byName
  // promises a result without checking.
  for (const [group, name] of Object.entries(others))
    employ(byName(name), get(Classes, `GRN-${year}-${group}`), 'Coordinator', yearStart)
  // Drivers and routes meet by position: the first driver in staff takes Route1, the second
  // Route2. Another driver needs another route.
  for (const [index, driver] of all(Employees)
    .filter(each => each.designation === 'Driver')
    .entries()) {
    const route = get(Classes, `GRN-${year}-Route${index + 1}`)
    route.busDriver!.push(driver.teacherID)
    employ(driver, route, 'Driver', yearStart)
  }
}

/**
 * Writes the link into both the class and the teacher, whose lists must exist already. Despite its
 * name, headTeacher holds the role, such as Coordinator or Driver, and appears again as role on
 * the teacher's side.
 */
function employ(teacher: Teacher, aClass: Classyear, headTeacher: string, doj: CalendarDate) {
  const { _id, teacherID, teacherName } = teacher
  aClass.classTeacher!.push({ _id, teacherID, teacherName, doj, headTeacher })
  teacher.clsList!.push({
    cls: nameOf(aClass),
    year: aClass.year!,
    type: aClass.typeOfClass!,
    role: headTeacher,
    status: true,
  })
}

/**
 * Gives 5-A for class 5 with section A, the form in which known and staff name their classes.
 * Without a section it is class1 alone.
 */
const nameOf = ({ class1, section }: Classyear) => (section ? `${class1}-${section}` : class1)

// Students

interface Family {
  /**
   * First names of the children are drawn from the same community as the surname, unless the
   * family is a known one.
   */
  community: (typeof names)[number]
  surname: string
  father: string
  mother: string
  /**
   * The father's number first, then the mother's, as addStudent hands them to the two contacts.
   */
  phones: [string, string]
  address: string
  home: [latitude: number, longitude: number]
  /**
   * Filled by addStudent. While it is empty, the family hasn't been used yet.
   */
  children: Student[]
}

/** Children whom the sample sign-ins belong to, and their parents, some of whom sign in, too. */
const known = [
  ['Ishaan Krishnan', '5-A', 'Deepa', 'Mohan'],
  ['Diya Krishnan', '2-A', 'Deepa', 'Mohan'],
  ['Rohan Krishnan', '8-A', 'Deepa', 'Mohan'],
  ['Kabir Anand', '5-A', 'Leena', 'Vivek'],
  ['Zoya Sheikh', '5-A', 'Salma', 'Javed'],
  ['Trisha Reddy', '1-A', 'Nandini', 'Prasad'],
  ['Bhuvan Reddy', '4-A', 'Nandini', 'Prasad'],
] as const

/**
 * The known children come first and take the indexes 0 to 6, so their ids run from S1001 to S1007
 * whatever the size. Everyone else is made up until size is reached, then siblings, roll numbers,
 * groups and buses follow.
 */
function students(sample: Sample) {
  const { size, chance, pick, get, year } = sample
  const main = mainClasses.map(parts => get(Classes, `GRN-${year}-${parts.join('-')}`))
  const knownFamilies = new Map<string, Family>()
  for (const [index, [name, cls, mother, father]] of known.entries()) {
    // Known families are told apart by the mother's first name, so Deepa's three children share
    // phones and address. Two different families in known can't have mothers of the same first
    // name.
    const family = knownFamilies.get(mother) ?? newFamily(sample, { surname: name.split(' ')[1]!, mother, father })
    knownFamilies.set(mother, family)
    addStudent(sample, main.find(aClass => nameOf(aClass) === cls)!, index, name, family)
  }

  // The known families stay out of this list, so no made-up child becomes a sibling of a known
  // one.
  const families: Family[] = []
  const taken = new Set<string>(known.map(([name]) => name))
  for (let index = known.length; index < size; index++) {
    // The next child goes to the class with the fewest on its roll, the first of them on a tie,
    // which keeps the classes even. Children who have left aren't on a roll and don't count.
    const of = main.reduce((least, each) => (each.studentList!.length < least.studentList!.length ? each : least))
    // Ends only with a full name nobody has yet, so the names must suffice for size. From the
    // eleventh attempt on, a first name may repeat within the class.
    for (let attempt = 0; ; attempt++) {
      const family = families.length && chance() < 0.12 ? pick(families) : newFamily(sample)
      const first = firstName(sample, family)
      const name = `${first} ${family.surname}`
      // In one class people go by their first names, as long as there are enough of them.
      if (taken.has(name) || (attempt < 10 && of.studentList!.some(each => each.studentName!.startsWith(`${first} `))))
        continue
      taken.add(name)
      // Must come before addStudent, which puts the child into the family: afterwards the list
      // would no longer be empty. Families drawn in failed attempts are dropped.
      if (!family.children.length) families.push(family)
      addStudent(sample, of, index, name, family)
      break
    }
  }

  // Waits until all children are placed, since each names the others. Groups and buses come later,
  // so the first current class is still the main one here; a child who has left has none and shows
  // as left. Ishaan gets one line for Diya and one for Rohan.
  for (const { children } of [...knownFamilies.values(), ...families])
    for (const child of children.length > 1 ? children : []) {
      child.siblingSchool = true
      child.siblingDetails = children
        .filter(each => each !== child)
        .map(each => `${each.studentName}, ${each.currClasses?.[0]?.cls ?? 'left'}`)
        .join('\n')
    }
  for (const aClass of main) callTheRoll(aClass)
  fillGroupsAndBuses(sample)
}

const streets = [
  'Lake View Road',
  'Temple Street',
  'Station Road',
  'Hill Side',
  'Market Lane',
  'River Bank',
  'Park Avenue',
]
const interests = ['Reading and chess', 'Cricket', 'Painting', 'Singing', 'Gardening', 'Trekking', 'Cooking', 'Puzzles']
const occupations = ['Engineer', 'Shopkeeper', 'Doctor', 'Farmer', 'Accountant', 'Tailor', 'Police officer', 'Baker']
const languages = ['Hindi', 'Marathi', 'Tamil', 'Bengali', 'Gujarati', 'Urdu', 'Malayalam', 'English']

/**
 * Given names replace the drawn ones, while phones, address and home are drawn either way. The
 * home lies up to 0.035 degrees from the centre in each direction: a chance of 0.5 hits the
 * centre, 0 takes 0.035 off.
 */
function newFamily(sample: Sample, known?: { surname: string; mother: string; father: string }): Family {
  const { chance, pick } = sample
  const community = pick(names)
  const surname = known?.surname ?? pick(community.surnames)
  return {
    community,
    surname,
    father: `${known?.father ?? pick(community.men)} ${surname}`,
    mother: `${known?.mother ?? pick(community.women)} ${surname}`,
    phones: [phone(sample), phone(sample)],
    address: `${1 + Math.floor(chance() * 90)} ${pick(streets)}, Pune`,
    home: [18.5204, 73.8567].map(centre => Number((centre + (chance() - 0.5) * 0.07).toFixed(5))) as Family['home'],
    children: [],
  }
}

const firstName = ({ chance, pick }: Sample, { community }: Family) =>
  pick(chance() < 0.5 ? community.girls : community.boys)

const houses = [
  { badgeId: 'FALCON', badgeDesc: 'Falcon House', badgeUrl: '/sports.png' },
  { badgeId: 'TIGER', badgeDesc: 'Tiger House', badgeUrl: '/extra.png' },
]

const yearsBefore = (day: AnyDay, count: number) => dateOf(addMonths(day, -12 * count))

/**
 * The index must be unique within a school, as the id is made of both. Small schools can start
 * again at 0 because their prefix differs. The class needs a number as class1, since age and
 * joining date are reckoned from it.
 */
function addStudent(sample: Sample, aClass: Classyear, index: number, studentName: string, family: Family) {
  const { add, chance, pick, yearStart, day } = sample
  const grade = Number(aClass.class1)
  // A child of grade 5 joined 0 to 4 years before this year's start, one of grade 1 always at it.
  const doj = yearsBefore(yearStart, Math.floor(chance() * grade))
  // Indexes below 7 never leave. That protects the known children, whom fillGroupsAndBuses counts
  // on, and keeps all five children of a small school in their class.
  const hasLeft = index >= known.length && chance() < 0.02
  const special = chance() < 0.04
  // Looks at the mother only. Nandini Reddy is in staff, so Trisha and Bhuvan are entered as
  // children of an employee.
  const isColleague = staff.some(([name]) => name === family.mother)
  const studentID = `S${1001 + index}`
  // For grade 5 the birthday lies 1 to 365 days before the date ten years ahead of the year's
  // start, so the child begins the year aged ten, or turns eleven just then.
  const student = add(Students, {
    _id: `${aClass.schoolID}-${studentID}`,
    schoolID: aClass.schoolID!,
    studentID,
    admissionNo: `${formatDay(doj, 'YYYY')}/${String(index + 1).padStart(4, '0')}`,
    studentName,
    gender: isGirl(studentName.split(' ')[0]!) ? 'Female' : 'Male',
    dob: dateOf(addDays(yearsBefore(yearStart, grade + 5), -1 - Math.floor(chance() * 365))),
    doj,
    status: !hasLeft,
    bg: pick(['A+', 'B+', 'O+', 'AB+', 'O-']),
    nat: 'Indian',
    mt: pick(languages),
    address: family.address,
    loc: family.home.join(','),
    yourInterests: pick(interests),
    modeTransport: 'Foot',
    parentIsEmployee: isColleague,
    splAbled: special,
    contact: [
      {
        _id: `${studentID}-1`,
        name: family.father,
        relation: 'Father',
        mobileNo: family.phones[0],
        occu: pick(occupations),
      },
      {
        _id: `${studentID}-2`,
        name: family.mother,
        relation: 'Mother',
        mobileNo: family.phones[1],
        occu: isColleague ? 'Teacher' : pick(occupations),
      },
    ],
    points: 0,
    currClasses: [],
    oldClasses: [],
    ...(aClass.schoolID === 'GRN' && { house: pick(houses) }),
    ...(special && { allergies: pick(['Peanuts', 'Wears glasses, sits in front', 'Asthma, carries an inhaler']) }),
    ...(hasLeft && { dol: day(-10 - Math.floor(chance() * 160)) }),
    ...(chance() < 0.1 && { picture: '/std.png' }),
  })
  family.children.push(student)
  // Whoever has left keeps the class among the old ones only and never reaches its roll, so seats
  // and roll numbers leave them out.
  if (hasLeft) student.oldClasses!.push({ ...membership(aClass), status: false })
  else enter(student, aClass, { doj: yearStart })
}

/**
 * Writes both the roll line and the student's own entry. What comes in as is spread last: the
 * joining date, and for buses the stop and position.
 */
function enter(student: Student, aClass: Classyear, as: RollLine) {
  const { _id, studentID, studentName, admissionNo } = student
  aClass.studentList!.push({ _id, studentID, studentName, admissionNo, ...as })
  student.currClasses!.push(membership(aClass))
}

/**
 * Sorts the list in place and numbers it from 1, as strings. A student entered afterwards would
 * stand at the end without a number, so it runs after the last entry. Bus routes don't get
 * numbers.
 */
function callTheRoll(aClass: Classyear) {
  aClass.studentList!.sort((a, b) => a.studentName!.localeCompare(b.studentName!))
  for (const [index, student] of aClass.studentList!.entries()) student.rollNo = String(index + 1)
}

function fillGroupsAndBuses(sample: Sample) {
  const { all, some, pick, size, yearStart } = sample
  // Small schools aren't filled yet, so only children of GRN are here. The known ones lead the
  // list, as they were added first and none has left.
  const active = all(Students).filter(student => student.status)
  const classesOf = (...kinds: string[]) => all(Classes).filter(each => kinds.includes(each.typeOfClass!))
  for (const group of classesOf('Extra', 'Sport', 'Other')) {
    for (const student of some(active, size / 18)) enter(student, group, { doj: yearStart })
    callTheRoll(group)
  }
  const routes = classesOf('BusRoute')
  // Of the children whose families can sign in, only Diya rides, and on the first bus.
  const diya = active.find(each => each.studentName === 'Diya Krishnan')!
  // The slice drops the seven known children, and Diya goes in front, so index 0 puts her on the
  // first route. The others take the routes in turn: with three routes, indexes 0, 3 and 6 share
  // the first.
  for (const [index, student] of [diya, ...some(active.slice(known.length), size / 5)].entries()) {
    const route = routes[index % routes.length]!
    const { code, stopName } = pick(route.busStop!)
    // The student's loc is text with the latitude first, while the roll line takes the longitude
    // first: 18.52,73.86 becomes 73.86 and 18.52.
    const [latitude, longitude] = student.loc!.split(',').map(Number)
    enter(student, route, { doj: yearStart, bstop: code, stopName, loc: [longitude!, latitude!] })
    student.modeTransport = 'School Bus'
  }
}

// The small schools

function smallSchool(sample: Sample, school: string) {
  const { add, get, year, yearStart } = sample
  const aClass = get(Classes, `${school}-${year}-1-A`)
  for (const [index, designation] of ['Principal', 'Teacher'].entries()) {
    // Serves only as a source of a name and a phone number. The principal takes the mother's name,
    // the teacher the father's, which also settles the gender.
    const family = newFamily(sample)
    const teacherID = `E${101 + index}`
    const teacher = add(Employees, {
      _id: `${school}-${teacherID}`,
      schoolID: school,
      teacherID,
      empID: teacherID,
      status: true,
      teacherName: index ? family.father : family.mother,
      gender: index ? 'Male' : 'Female',
      designation,
      doj: yearStart,
      phoneNo: family.phones[0],
      clsList: [],
    })
    // Index 0 is the principal, who gets no class.
    if (index) employ(teacher, aClass, 'Class-Teacher', yearStart)
  }
  for (let index = 0; index < 5; index++) {
    const family = newFamily(sample)
    addStudent(sample, aClass, index, `${firstName(sample, family)} ${family.surname}`, family)
  }
  callTheRoll(aClass)
}
