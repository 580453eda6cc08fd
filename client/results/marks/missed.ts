import { formatDay } from '../../../contract/days.ts'
import type { ClassResults as MarkSheet, StudentMarks } from '../../../contract/results/records.ts'
import { question } from '../../core/service/connection.ts'

type Test = Pick<MarkSheet, 'typeOfMark' | 'observationDate'>

/** Rows begin at 0, which is the mark of somebody who was there. Says of whom that isn't so. */
export function zerosOf({ typeOfMark, observationDate }: Test, marks: readonly StudentMarks[], missed: string[]) {
  const names = marks.flatMap(({ stdId, stdName, mark, stdInEx = 'Include' }) =>
    !mark && stdInEx === 'Include' && missed.includes(stdId) ? stdName : [],
  )
  if (!names.length || typeOfMark === 'Grade') return ''
  const who = new Intl.ListFormat('en').format(names)
  const [were, whom] = names.length > 1 ? ['were', 'them'] : ['was', 'this student']
  return `${who} ${were} absent on ${formatDay(observationDate)} and would get 0. To leave ${whom} out, go back and choose “Exclude”.`
}

/** What to say before these marks count. */
export const zerosBeforeFinal = async (sheet: MarkSheet, marks = sheet.stdMarks, typeOfMark = sheet.typeOfMark) =>
  zerosOf(
    { ...sheet, typeOfMark },
    marks,
    await question('missedTest', { classId: sheet.classId, id: sheet._id }, sheet.schoolId),
  )
