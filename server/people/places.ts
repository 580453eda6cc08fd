/*
 * Puts a student into a class or group, takes one out, and notes that one has left the school. The
 * two handlers for managers find the student and the class, change the rolls, and only then look
 * for other main classes, so that the sentence they send back describes the new state.
 */
import { teaching } from '../../contract/access.ts'
import { className } from '../../contract/classes/names.ts'
import { fromWhen } from '../../contract/classes/years.ts'
import { formatDay } from '../../contract/days.ts'
import { studentCalled } from '../../contract/people/names.ts'
import { takeOff, tellOfStriking } from '../classes/classes.ts'
import { assertRunning } from '../classes/joining.ts'
import { changeMembership } from '../classes/members/membership.ts'
import { otherMainClasses } from '../classes/members/mirrors.ts'
import { firstDay } from '../classes/members/stays.ts'
import { type Handlers, managers, only, wrong } from '../core/rights/access.ts'
import { leaveSchool } from './leaving.ts'

/** A student's classes and groups, as they are changed on the student's own page. */

export const methods: Handlers = {
  stdAddGroup: managers((context, { idSelected, groupsName, rollNo, joinDate, feeTemplate }) => {
    const { store, studentOf, classOf } = context
    const student = studentOf(idSelected)
    if (!groupsName) throw wrong('Select a group or class.')
    const aClass = classOf(groupsName)
    if (feeTemplate && !aClass.feeTemplate?.includes(feeTemplate))
      throw wrong(`${className(aClass)} has no fee ${feeTemplate}.`)
    // Without a joining date, the day that firstDay works out counts. Either way it is this date
    // that assertRunning has to accept before anything is written.
    const doj = joinDate ?? firstDay(aClass, student)
    assertRunning(store, aClass, doj)
    // A falsy result is taken to mean that the student is in the class already. The line looked up
    // then serves the message alone.
    if (!changeMembership(store, rolls => rolls.join(aClass._id, student, { rollNo, doj, feeId: feeTemplate }))) {
      const known = aClass.studentList?.find(line => line._id === student._id)
      throw wrong(`${studentCalled(student)} is in ${className(aClass)} already, from ${formatDay(known?.doj)}.`)
    }
    const [other] = otherMainClasses(store, student._id, aClass)
    return `${studentCalled(student)} has been added to ${className(aClass)} from ${formatDay(doj)}${other ? `, and is in ${other.cls} as well` : ''}.`
  }),

  stdRemoveGroup: managers((context, { idSelected, groupsName }, meant) => {
    const student = context.studentOf(idSelected)
    if (!groupsName) throw wrong('Select a group or class.')
    const aClass = context.classOf(groupsName)
    takeOff(context, student, aClass, meant)
    const [other] = otherMainClasses(context.store, student._id, aClass)
    // Main classes alone get this ending, such as “, and is in no class now” when no other is
    // left.
    const where =
      aClass.typeOfClass === 'Main' ? `, and is in ${other?.cls ?? 'no class'} ${fromWhen(other?.from) ?? 'now'}` : ''
    return `${studentCalled(student)} has been removed from ${className(aClass)}${where}.`
  }),

  changeStd: only(teaching)((context, id, _studentID, classId, _school, action, _now, meant) => {
    const student = context.studentOf(id, 'staff')
    if (action === 'remove') return takeOff(context, student, context.classOf(classId, 'staff'), meant)
    // Any action but 'remove' means leaving the school altogether, and classId then serves just
    // for telling of it.
    leaveSchool(context.store, student)
    tellOfStriking(context, student, classId, child => `noted that ${child} has left the school`)
  }),
}
