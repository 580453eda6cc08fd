import { Badges } from '../../contract/diary/kinds.ts'
import { sum } from '../../contract/sums.ts'
import type { Sample } from '../sample/sample.ts'

/** Badges that students and employees have earned. The children of the sample sign-ins are among them. */
export default function awards({ store, add, all, get, at, some, chance }: Sample) {
  const badge = (code: string) => {
    const { desc = '', badgeUrl = '', points } = get(Badges, `GRN-badge-${code}`)
    return { badgeId: code, badgeDesc: desc, badgeUrl, points }
  }

  const students = all('Student').filter(each => each.schoolID === 'GRN' && each.status)
  for (const student of new Set([...students.slice(0, 7), ...some(students, students.length / 6)])) {
    const given = some(['STAR', 'HELPER', 'THINKER'], 1 + chance() * 2).map(badge)
    const points = sum(given, each => each.points)
    // The first is still worn, the others were worn until it came.
    const currBadges = given.map(({ points: _, ...each }, place) => {
      const awarded = -20 - 60 * place
      return { ...each, awardDt: at(awarded), expDt: at(awarded + 60) }
    })
    store.update('Student', student._id, { set: { points, currBadges } })
  }

  const teachers = all('Teacher').filter(each => each.schoolID === 'GRN' && each.designation === 'Teacher')
  for (const teacher of new Set([...teachers.slice(0, 2), ...some(teachers, 4)])) {
    const { badgeId: _, ...mentor } = badge('MENTOR')
    store.update('Teacher', teacher._id, { set: { points: mentor.points } })
    add('TeacherOther', {
      _id: `${teacher._id}-mentor`,
      msgType: 'Appreciation',
      schoolId: 'GRN',
      teacherId: teacher._id,
      badge: mentor,
      creationDate: at(-Math.floor(chance() * 300)),
    })
  }
}
