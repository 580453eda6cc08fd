/*
 * Turns an employee's record into what a person card takes: the general part as a Person, and the
 * lines of self-description below it. A card can spread both and add or override entries of its
 * own, as the list of the school does with the badges.
 */
import { namesOf } from '../../../contract/classes/years.ts'
import type { Teacher } from '../../../contract/people/employee.ts'
import { _ } from '../../core/texts/index.ts'
import type { Line } from '../../kit/Details.tsx'
import type { Person } from '../PersonCard.tsx'

// What the cards of employees say, in the school's list and in that of a class

export const employeeAsPerson = (of: Teacher): Person => ({
  name: of.teacherName,
  photo: of.picture_url?.src,
  badges: of.tbadge,
  gender: of.gender,
  phone: of.phoneNo,
  gone: !of.status && 'Inactive',
})

/**
 * Names only classes of type 'Main' that are active: of an active Main class, a closed Main class
 * and an active Sport group, just the first appears.
 */
export const introduction = ({ clsList = [], aboutYou, yourInterests, yourClass }: Teacher): Line[] => [
  [_('schlTeacher_3', 'Teaches'), namesOf(clsList.filter(each => each.type === 'Main' && each.status)).join(', ')],
  [_('schlTeacher_4', 'About'), aboutYou],
  [_('schlTeacher_5', 'Hobbies & Interest'), yourInterests],
  [_('schlTeacher_6', 'Role'), yourClass],
]
