import { Applications } from '../../contract/admissions/kinds.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { Badges } from '../../contract/diary/kinds.ts'
import { FeeTemplates, UniformItems } from '../../contract/fees/kinds.ts'
import { ClassworkItems } from '../../contract/homework/kinds.ts'
import type { Kind } from '../../contract/kind.ts'
import { Books } from '../../contract/library/kinds.ts'
import { Ptms } from '../../contract/meetings/kinds.ts'
import { PublishedMessages } from '../../contract/messages/kinds.ts'
import { Employees, Students } from '../../contract/people/kinds.ts'
import { CalendarEvents, EventCards } from '../../contract/planning/kinds.ts'
import { Resources } from '../../contract/quizzes/kinds.ts'
import { Newsletters, SchoolOptions, Schools } from '../../contract/setup/kinds.ts'
import { NewsItems, Thoughts, WebPages } from '../../contract/website/kinds.ts'
import { CampaignQuestions } from '../../contract/wellbeing/kinds.ts'

/** The kinds of which people may read records that aren't theirs. Which fields, the features' own tests say. */

/** A school's site; and an application, for whoever has its id. */
export const forAnybody: Kind[] = [Schools, SchoolOptions, WebPages, NewsItems, Thoughts, Classes, Applications]

/** What a school tells its families, unless it is for some of them only. */
export const forFamilies: Kind[] = [
  PublishedMessages,
  Newsletters,
  CalendarEvents,
  EventCards,
  CampaignQuestions,
  Ptms,
  Resources,
  Books,
  FeeTemplates,
  UniformItems,
  Employees,
  Badges,
]

/** The cards of classmates and teachers, and that a classmate has responded. */
export const forClassmates: Kind[] = [Students, Employees, ClassworkItems]
