import type { Classyear } from '../classes/classyear.ts'
import type { Doc } from '../collections.ts'
import type { Day } from '../days.ts'
import {
  choice,
  group,
  hidden,
  lines,
  list,
  moment,
  type RecordOf,
  record,
  required,
  StoredFile,
  text,
} from '../fields.ts'
import { isSameId } from '../ids.ts'
import { kind, shaped } from '../kind.ts'
import { calledAs, contactsOf } from '../people/contacts.ts'
import type { Student } from '../people/student.ts'

// Who may collect a child

export const PickR = record({
  schoolId: text('', hidden),
  studentId: required(text('', hidden)),
  creationDate: moment('', hidden),
  oDate: moment('', hidden),
  pickPersonName: required(text('Pick up Person Name', { max: 200 })),
  pickPersonRel: required(choice('Relationship', ['Parent', 'GrandParent', 'Relative', 'Others'])),
  pickPersonimg: group(StoredFile, 'Please load a clear passport size photo', {
    input: 'picture',
    keeps: 'file',
    upload: [{ directive: 'imageLoadS', width: 200, height: 200, crop: true }],
  }),
  pickPersonPhno: required(text('Phone/Mobile No', { input: 'tel' })),
  pickUpType: required(
    choice('For Pickup from', [
      { value: 'all', label: 'All pick ups' },
      { value: 'schoolbus', label: 'School Bus pickup' },
      { value: 'own', label: 'At School pickup' },
    ]),
  ),
  pickUpInfo: lines('Other Info', 3, {
    placeholder: 'You should enter if Pickup person is other than Mother and Father',
  }),
})

export interface PickUpPerson extends Doc {
  msgType: 'PickInfo'
  schoolId: string
  /** The id of the student's record. */
  studentID: string
  creationId: string
  creationBy: string
  creationDate: Date
  /** Which of the child's contacts has entered it, by whichever account. */
  contactId?: string
  /** Who has last switched it on or off. */
  modiId?: string
  modiBy?: string
  modiDate?: Date
  /** Whoever had entered it has lost the access to the child, and may get it back. */
  lapsed?: boolean
  pickup: Omit<RecordOf<typeof PickR>, 'schoolId' | 'studentId' | 'creationDate' | 'oDate'> & { status: boolean }
}
export const PickUpPersons = kind('StudentOther', { msgType: 'PickInfo' }, 'schoolId', shaped<PickUpPerson>())

const namedFor = { drop: 'schoolbus', drop1: 'own' } as const
export type HandOver = keyof typeof namedFor

// How a child came and went

export const passageTypes = { pick: 'BusPickup', drop: 'BusDrop', pick1: 'OthPick', drop1: 'OthDrop' } as const
export type Passing = keyof typeof passageTypes

/** What can be chosen beside the student's own pick-up persons. */
export const ways = {
  drop: ['Father', 'Mother', 'GrandFather', 'GrandMother', 'Relative', 'Other'],
  pick1: ['Auto', 'Van', 'Father', 'Mother', 'Walk', 'Cycle', 'Relative', 'Other'],
  drop1: ['Father', 'Mother', 'Relative', 'Auto', 'Van', 'Walk', 'Cycle', 'Other'],
} as const

/**
 * Who may take the child: whom the family has named and not switched off, and the usual ones. Once somebody's access has ended, "Father"
 * and "Mother" are those alone whom the school knows by that word, and who have access. Those can be chosen by name, too.
 */
export function whoMayTake(student: Student, persons: PickUpPerson[], at: HandOver) {
  const named = persons.filter(({ pickup }) => pickup.status && ['all', namedFor[at]].includes(pickup.pickUpType))
  const open = contactsOf(student)
  const isOpen = (way: string) => open.some(each => isSameId(each.relation, way))
  const hasEnded = open.length < (student.contact?.length ?? 0)
  const usual = ways[at].filter(way => !hasEnded || !(way === 'Father' || way === 'Mother') || isOpen(way))
  const byName = hasEnded ? open.flatMap(each => calledAs(each) || []) : []
  return [...new Set([...named.map(({ pickup }) => pickup.pickPersonName), ...byName, ...usual])]
}

/** At the bus, these don't say enough about who takes the child. */
export const needsName = (way: string) => way === 'Relative' || way === 'Other'
export const nameMissing = 'You need to enter the name of the person who picked'

export interface HealthCheck {
  maskChk?: string
  /** Degrees Fahrenheit, as typed. */
  tempF?: string
  healthChk?: string
  comm?: string
}

export const healthProblem = ({ tempF }: HealthCheck) =>
  tempF && !(Number(tempF) >= 85 && Number(tempF) <= 115)
    ? `${tempF} is no body temperature in degrees Fahrenheit.`
    : undefined

/** A student gets on or off a bus, arrives in class or leaves it. */
export interface Passage extends Doc, HealthCheck {
  type: (typeof passageTypes)[Passing]
  schoolId: string
  /** The id of the student's record. */
  studentId: string
  /** The route or class whose people recorded it. */
  classId: string
  recordDt: Day
  createdDt: Date
  info: string
  creationId: string
}
export const Passages = kind(
  'StudentAbs',
  { type: ['BusPickup', 'BusDrop', 'OthPick', 'OthDrop'] },
  'schoolId',
  shaped<Passage>(),
)

export const isComing = ({ type }: Pick<Passage, 'type'>) => type === 'BusPickup' || type === 'OthPick'

/** How students of the class `class1`, by the ids of their records, usually travel. */
export const UsualWay = record({
  schoolID: text('', hidden),
  class1: required(text('Class', hidden)),
  pickDropType: choice('Pick Drop Type', ['SchoolBus', 'Walk', 'Cycle', 'Auto', 'Van', 'Picked', 'Other']),
  studentID: required(list(text(), 'Select Students to Add', { min: 1 })),
})

/** What the class has noted of these students until now. */
export const usualWaysOf = ({ studentList = [] }: Classyear, students: readonly string[]) =>
  students.map(id => studentList.find(each => each._id === id)?.pickDropType)

// Rows of reports

export interface RouteRow {
  date: Day
  studentName: string
  info: string
  time: Date
  pickup: boolean
}

export interface SchoolRow extends HealthCheck, Pick<Passage, 'type' | 'recordDt' | 'createdDt'> {
  route: string
  studentId: string
  studentName: string
}
