/*
 * Fills the sample school with medical events and check-ups. An event is opened by the teacher and
 * then taken through the turns of nurse, doctor and office with the same `signed` and `release`
 * that `events.ts` exports, until it is with the holder named for it. Check-ups are added
 * directly, for the active students of every class in which one of these events happened.
 */
import { type Holder, holderOf, type MedicalEvent } from '../../contract/health/events.ts'
import { CheckUps, MedicalEvents } from '../../contract/health/kinds.ts'
import { Students } from '../../contract/people/kinds.ts'
import { mainAmong } from '../../contract/people/mainClass.ts'
import type { Student } from '../../contract/people/student.ts'
import { createdByEmployee } from '../core/rights/writer.ts'
import { sampleFile } from '../sample/files.ts'
import type { Sample } from '../sample/sample.ts'
import { opened, release, signed } from './events.ts'

/** Events in everybody's hands, and three check-ups of the children in the sample families' classes. */
export default function health(sample: Sample) {
  const students = sample.all(Students)
  const fifth = students.filter(each => classOf(each) === `GRN-${sample.year}-5-A`).reverse()
  // Starts again from the front in a small class: with two students, `other(2)` is `other(0)`. The
  // class needs at least one student, as the remainder by zero finds nobody.
  const other = (place: number) => fifth[place % fifth.length]!
  const events: [Student, daysAgo: number, keyof typeof incidents, Holder][] = [
    [sample.student('Ishaan Krishnan'), 19, 'fever', 'parents'],
    [sample.student('Ishaan Krishnan'), 8, 'knee', 'parents'],
    [sample.student('Diya Krishnan'), 12, 'knee', 'parents'],
    [sample.student('Rohan Krishnan'), 15, 'nose', 'parents'],
    [sample.student('Kabir Anand'), 6, 'fever', 'parents'],
    [sample.student('Kabir Anand'), 2, 'nose', 'admin'],
    [other(0), 1, 'fever', 'doctor'],
    [other(1), 1, 'knee', 'nurse'],
    [other(2), 1, 'nose', 'teacher'],
  ]
  for (const [student, daysAgo, name, holder] of events) happen(sample, student, -daysAgo, incidents[name], holder)

  const classes = new Set(events.map(([student]) => classOf(student)))
  for (const student of students) if (student.status && classes.has(classOf(student))) examine(sample, student)
}

const classOf = ({ currClasses }: Student) => mainAmong(currClasses)?.classId ?? ''

/**
 * What each person writes in their turn. A part that is left out shapes the way too: without
 * `nurse` the event asks for no nurse, without `doctor` the nurse asks for no doctor.
 */
interface Incident {
  teacher: Partial<MedicalEvent>
  nurse?: Partial<MedicalEvent>
  doctor?: Partial<MedicalEvent>
}

/**
 * `satisfies` checks the shape but keeps the three names, so a misspelt incident in the list above
 * doesn't compile.
 */
const incidents = {
  fever: {
    teacher: {
      shortDesc: 'Fever and headache',
      firstReport: '<p>Felt hot and put the head on the desk in the second period.</p>',
    },
    nurse: {
      diagnosis: '<p>101.4 °F, throat is red.</p>',
      medGiven: '<p>Paracetamol syrup, 5 ml.</p>',
      followUp: '<p>Rest at home for two days.</p>',
    },
    doctor: { drReport: '<p>A viral infection. See the family doctor if the fever lasts more than three days.</p>' },
  },
  knee: {
    teacher: { shortDesc: 'Grazed knee', firstReport: '<p>Fell in the playground during the break.</p>' },
    nurse: {
      diagnosis: '<p>A shallow graze.</p>',
      medGiven: '<p>Cleaned and dressed.</p>',
      followUp: '<p>Change the dressing tomorrow.</p>',
    },
  },
  nose: { teacher: { shortDesc: 'Nosebleed', firstReport: '<p>Stopped by itself after two minutes.</p>' } },
} satisfies Record<string, Incident>

/** Takes an event along its way until it is in the hands of `until`. */
function happen(
  { store, as, at, add }: Sample,
  student: Student,
  day: number,
  { teacher, nurse, doctor }: Incident,
  until: Holder,
) {
  const whose = { schoolID: student.schoolID, classId: classOf(student), studentId: student._id }
  // The day is negative, which gives ids ending like `-event-19-parents`. Day and holder keep
  // several events of one student apart.
  const _id = `${student._id}-event${day}-${until}`
  const start = at(day, '10:05')
  let event = add(MedicalEvents, {
    _id,
    ...whose,
    ...opened(as('teacher'), whose, start),
    ...teacher,
    needToSeeDr: !!nurse,
  })
  const visit = { checkInTime: at(day, '10:20'), inTime: at(day, '10:20'), outTime: at(day, '10:50') }
  const people = { accompaniedBy: 'A classmate', nurseInChargeName: 'Anjali Thomas' }
  // In the order of the way through the school. The holder `admin` is played by the user
  // `principal`, hence the two columns.
  const turns = [
    ['teacher', 'teacher', '10:10', {}],
    ['nurse', 'nurse', '10:55', { ...nurse, ...visit, ...people, isDrAdvice: !!doctor }],
    ['doctor', 'doctor', '11:30', { ...doctor }],
    ['admin', 'principal', '12:15', {}],
  ] as const
  // Stops before the turn of `until`, and skips turns that the event doesn't take. A nosebleed
  // meant for the parents is released by the teacher at 10:10, passes over nurse and doctor, and
  // is released by the principal at 12:15. `parents` has no turn, so the loop simply ends.
  for (const [holder, username, time, written] of turns) {
    if (holder === until) return
    if (holder !== holderOf(event)) continue
    // The office doesn't sign here: `signature` is then false, and spreading false adds no fields.
    const signature = holder !== 'admin' && signed(as(username), holder, at(day, time))
    // Has to come before the release, because `isDrAdvice` is among what is written and decides
    // who is next. The released event is kept for the check of the following turn.
    store.update(MedicalEvents, _id, { set: { ...written, ...signature } })
    event = release(as(username), _id, holder, at(day, time))
  }
}

const leaflet = sampleFile('What to bring.pdf', 'medLoad')
const teeth = ['Good', 'Good', 'Some plaque', 'One cavity']
const notes = ['Healthy and active.', 'Growing well.', 'Should drink more water.', 'Needs more sleep.']

function examine({ add, as, at, day, chance, pick }: Sample, student: Student) {
  const grade = Number(mainAmong(student.currClasses)?.class1) || 1
  // Drawn once for each student, so that the three rounds grow from one base. In grade 5, with 0.5
  // from `chance`, that is 139 cm and 32.5 kg; the rounds then give 139, 141 and 142 cm.
  const [height, weight] = [104 + 6 * grade + 10 * chance(), 15 + 3 * grade + 5 * chance()]
  // Oldest round first. The last one, ten days ago, isn't shown to the family, so the sample has
  // both kinds.
  for (const [round, offset] of [-170, -90, -10].entries())
    add(CheckUps, {
      _id: `${student._id}-check${round}`,
      schoolID: student.schoolID,
      classId: classOf(student),
      studentID: student._id,
      stdId: student.studentID,
      studentName: student.studentName,
      observationDate: day(offset),
      hgt: Math.round(height + 1.5 * round),
      wgt: Math.round((weight + 0.8 * round) * 10) / 10,
      visionL: pick([6, 6, 6, 9]),
      visionR: pick([6, 6, 6, 9]),
      dental: pick(teeth),
      drnote: pick(notes),
      ...(student.allergies && { aler: student.allergies }),
      ...(round === 1 && { attachURL: [leaflet] }),
      showHide: round < 2,
      ...createdByEmployee(as('nurse'), at(offset, '11:00')),
    })
}
