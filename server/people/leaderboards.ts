/*
 * Answers the five students of a class, or employees of a school, with the most points. Both lists
 * are empty where the feature is not open to the asker.
 */
import { schoolside } from '../../contract/access.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { type Handlers, only, signedIn } from '../core/rights/access.ts'
import { finds } from '../core/rights/features.ts'
import { seen } from '../core/rights/reads.ts'

/**
 * Who has no points, or zero, is left out, so there may be fewer than five. `filter` makes a new
 * array, so sorting leaves the given one alone.
 */
const topFive = <T extends { points?: number }>(people: T[]) =>
  people
    .filter((each): each is T & { points: number } => (each.points ?? 0) > 0)
    .sort((a, b) => b.points - a.points)
    .slice(0, 5)

export const methods: Handlers = {
  stdBadge: signedIn((context, _school, classId) => {
    const aClass = context.classOf(classId)
    if (!finds(context, 'studentLeaderboard')) return []
    // The best of the class, and of these whom the asker may see.
    const best = topFive(context.store.find(Students, { 'currClasses.classId': aClass._id }))
    // Nobody moves up for one who is hidden: with two of five unseen, three are answered.
    const shown = best.flatMap(student => seen(context, 'Student', student) ?? [])
    return shown.map(({ studentID, points, studentName = '' }) => ({
      studentId: studentID,
      noOfPoints: points,
      studentName,
    }))
  }),

  empBadge: only(schoolside)((context, schoolID) =>
    (finds(context, 'staffLeaderboard') ? topFive(context.store.find(Employees, { schoolID, status: true })) : []).map(
      ({ teacherID, points, teacherName }) => ({
        teacherId: teacherID,
        noOfPoints: points,
        staffName: teacherName,
      }),
    ),
  ),
}
