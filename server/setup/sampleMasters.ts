/*
 * Holds the master data of GRN as short tables and writes them to the store, with ids built by one
 * helper. The tables for departments, subjects and terms are also read when schools and classes
 * are made, so the position of each column matters beyond this code. masters() adds departments,
 * locations, subjects, terms and badges.
 */
import { Badges } from '../../contract/diary/kinds.ts'
import { Terms } from '../../contract/results/kinds.ts'
import { Departments, Locations, Subjects } from '../../contract/setup/kinds.ts'
import type { Sample } from '../sample/sample.ts'

/**
 * The names are also joined with commas into a field of the school, so a name must not hold a
 * comma itself.
 */
export const departments = [
  ['ACA', 'Academics'],
  ['ADM', 'Administration'],
  ['ART', 'Arts and Sports'],
  ['LIB', 'Library'],
  ['MED', 'Health'],
  ['TRN', 'Transport'],
] as const

/**
 * The third column must be a code from departments: its name is looked up without a fallback, and
 * an unknown code would throw.
 */
const locations = [
  ['GATE', 'Main Gate', 'ADM'],
  ['OFFICE', 'Front Office', 'ADM'],
  ['STAFF', 'Staff Room', 'ACA'],
  ['SCILAB', 'Science Laboratory', 'ACA'],
  ['COMLAB', 'Computer Room', 'ACA'],
  ['LIBRARY', 'Library', 'LIB'],
  ['INFIRM', 'Infirmary', 'MED'],
  ['GROUND', 'Sports Ground', 'ART'],
] as const

/**
 * The word 'Electives' is compared when classes are made, to leave those subjects out below class
 * 6. The order here becomes the order in each class.
 */
export const subjects = [
  ['ENG', 'English', 'Languages', 'test'],
  ['HIN', 'Hindi', 'Languages', 'test'],
  ['MAT', 'Mathematics', 'Core', 'test'],
  ['SCI', 'Science', 'Core', 'test'],
  ['SOC', 'Social Studies', 'Core', 'test'],
  ['COM', 'Computer Science', 'Core', 'test'],
  ['SAN', 'Sanskrit', 'Electives', 'test'],
  ['FRE', 'French', 'Electives', 'test'],
  ['ART', 'Art and Craft', 'Activities', 'sub'],
  ['PHY', 'Physical Education', 'Activities', 'sub'],
] as const

/**
 * The shares add up to 100: 10 + 30 + 10 + 50. They are stored with the classes and not with the
 * term itself.
 */
export const terms = [
  ['UT1', 'Unit Test 1', 10],
  ['HALF', 'Half-Yearly Examination', 30],
  ['UT2', 'Unit Test 2', 10],
  ['ANNUAL', 'Annual Examination', 50],
] as const

/**
 * Several badges share a picture, but each code must be unique, as the id is made from it. The
 * houses carry no points.
 */
const badges = [
  ['STAR', 'Badge', 'Star of the Month', '/star.png', 20, 'Student'],
  ['HELPER', 'Badge', 'Helping Hand', '/clap.png', 10, 'Student'],
  ['THINKER', 'Badge', 'Bright Idea', '/think.png', 10, 'Student'],
  ['WELLDONE', 'Note', 'Well Done', '/clap.png', 5, 'Student'],
  ['MENTOR', 'Badge', 'Mentor of the Year', '/star.png', 50, 'Teacher'],
  ['CHAMPION', 'Badge', 'Sports Champion', '/sports.png', 15, 'Club'],
  ['FALCON', 'Badge', 'Falcon House', '/sports.png', 0, 'House'],
  ['TIGER', 'Badge', 'Tiger House', '/extra.png', 0, 'House'],
] as const

/**
 * Gives the fields that every master has: master('course', 'ENG') has the id GRN-course-ENG. The
 * type parameter keeps 'course' as a literal type, where plain string would be too wide for a
 * field that allows certain words only.
 */
export const master = <T extends string>(type: T, code: string) => ({
  _id: `GRN-${type}-${code}`,
  schoolID: 'GRN',
  type,
  code,
})

export function masters({ add }: Sample) {
  for (const [code, desc] of departments) add(Departments, { ...master('deptid', code), desc })
  // The position gives the last digit of recvId, from 01 for the gate to 08 for the sports ground.
  // A tenth location would make that part three digits long.
  for (const [index, [code, desc, deptId]] of locations.entries())
    add(Locations, {
      ...master('locid', code),
      desc,
      sensitive: code === 'SCILAB' ? 'Y' : 'N',
      recvId: `02:00:00:00:00:0${index + 1}`,
      deptId,
      deptDesc: departments.find(([dept]) => dept === deptId)![1],
    })
  for (const [code, subject, subjectCategory, assessmentType] of subjects)
    add(Subjects, {
      ...master('course', code),
      subject,
      subjectCategory,
      assessmentType,
      overview: `<p>${subject} as the school teaches it, from the first steps to the final examination.</p>`,
    })
  // The share is left out here, and each term applies to all classes.
  for (const [code, desc] of terms) add(Terms, { ...master('termid', code), desc, applicableFor: 'All classes' })
  for (const [code, typeb, desc, badgeUrl, points, applicableFor] of badges)
    add(Badges, { ...master('badge', code), typeb, desc, badgeUrl, points, applicableFor })
}
