import type { studentClsSchema } from './student.ts'

/**
 * A student's own class, beside groups and routes. Who is already copied into next year's has two: the running year's stands
 * first. A place that a teacher has made doesn't take over from the one that the office gave for the same year.
 */
export function mainAmong(classes: readonly studentClsSchema[] = []) {
  const mains = classes.filter(each => each.type === 'Main')
  return mains.find(each => each.year === mains[0]!.year && !each.enteredBy) ?? mains[0]
}
