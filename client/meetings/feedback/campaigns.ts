/*
 * Describes for the master kit how a class's feedback campaigns are created, changed and deleted.
 * The list and the detail page both work from this one description. The code can be entered only
 * at creation, while the facts and flags appear in both dialogs.
 */
import { FeedbackRounds } from '../../../contract/meetings/feedback.ts'
import { periodProblem } from '../../../contract/meetings/period.ts'
import { state } from '../../core/person/state.ts'
import { master } from '../../kit/masters/master.ts'

const flags = {
  'School Feedback': ['sklParent', 'sklTeacher', 'sklStudent'],
  'Teacher Feedback': ['teachParent', 'teachTeacher', 'teachStudent', 'teachSelf'],
  'Student Feedback': ['stdParent', 'stdTeacher', 'stdStudent', 'stdSelf'],
} as const
const facts = ['desc', 'startDate', 'endDate'] as const
/**
 * Flattens the groups into { sklParent: false, … stdSelf: false }, so a new campaign starts with
 * an explicit no for each flag.
 */
const noneAsked = Object.fromEntries(Object.values(flags).flatMap(some => some.map(flag => [flag, false])))

/** The feedback campaigns of the class in context. */
export const campaigns = master(FeedbackRounds, {
  within: () => ({ classId: state.class }),
  create: {
    title: 'Create Feedback Campaign',
    wide: true,
    fields: { '': ['code', ...facts], ...flags },
    start: noneAsked,
  },
  update: { wide: true, fields: { '': facts, ...flags } },
  refuse: periodProblem,
  warning: 'You will not be able to recover this all feedbacks referencing this will be deleted!',
  deleted: 'Feedback has been deleted.',
})
