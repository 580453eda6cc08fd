/*
 * Turns a short list into sample plans by one teacher for classes of the sample's year. A single
 * text makes a monthly plan, a list of texts a weekly one, and the start is counted from today.
 */
import { Classes } from '../../contract/classes/kinds.ts'
import { addDays, addMonths, dateOf, monthOf } from '../../contract/days.ts'
import { Plans } from '../../contract/planning/kinds.ts'
import { type Plan, planTexts, sharedPlans, weekOf } from '../../contract/planning/plans.ts'
import type { Sample } from '../sample/sample.ts'
import { drafted } from './plans.ts'

/** Class, subject, how many weeks or months from now, the text of the month or of each day, and how it stands. */
type Written = [cls: string, subject: string, away: number, texts: string | string[], more: Partial<Plan>]

const shared = (progress?: Plan['progress']) => ({ ...sharedPlans, progress })

// biome-ignore format: a plan to a line
const written: Written[] = [
  ['5-A', 'ALL', -1, 'Large numbers, letters to a friend, and the rivers of India.', shared('completed')],
  ['5-A', 'ALL', 1, 'Decimals, writing a report, and our visit to the observatory.', { status: 'final' }],
  ['5-A', 'ALL', 0, 'Fractions, poems about the seasons, and the night sky.', shared('aheadOfPlan')],
  ['5-B', 'English', 0, ['Reading: The Banyan Tree', 'New words', 'The past tense'], shared('lagging')],
  ['5-A', 'English', 1, ['What a report is', 'Taking notes', 'A first draft'], {}],
  ['5-A', 'English', 0, ['Poems about the seasons', 'Rhyme and rhythm', 'Similes', 'Writing a poem', 'Reading aloud'], shared('onTarget')],
]

export function plans({ add, get, as, at, today, year }: Sample) {
  const teacher = as('teacher')
  for (const [index, [cls, subject, away, texts, more]] of written.entries()) {
    const aClass = get(Classes, `GRN-${year}-${cls}`)
    // startMonday is weekOf plus one day plus whole weeks, so away 1 is eight days after weekOf;
    // the third text goes into the field that planTexts names at place 2.
    const period: Pick<Plan, 'planType'> & Partial<Plan> =
      typeof texts === 'string'
        ? { planType: 'Monthly', startMonth: dateOf(addMonths(monthOf(today), away)), monthPlan: `<p>${texts}</p>` }
        : {
            planType: 'Weekly',
            startMonday: dateOf(addDays(weekOf(today), 1 + 7 * away)),
            ...Object.fromEntries(texts.map((text, day) => [planTexts[day], `<p>${text}</p>`])),
          }
    // Later spreads win: the draft's defaults, then the period, then more. The moments handed to
    // drafted lie a day apart, from 20 days ago for the first plan to 15 for the sixth.
    add(Plans, {
      _id: `GRN-plan-${index + 1}`,
      schoolId: 'GRN',
      classId: aClass._id,
      subject,
      ...drafted(teacher, aClass, at(index - 20)),
      ...period,
      ...more,
    })
  }
}
