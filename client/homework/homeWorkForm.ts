import { creditsProblem, HomeWorkSchema } from '../../contract/homework/homework.ts'
import { _ } from '../core/texts/index.ts'
import { subjectLook } from './content/classes.ts'

/** What writing homework and changing it have in common. */
export const homeWorkForm = () =>
  ({
    schema: HomeWorkSchema,
    fields: {
      '': ['shortDesc', 'subId', 'lesson', 'subtopic', 'keywords', 'docType', 'gradeId', 'longDesc'],
      [_('clsHomeWorkCreate_10', 'Supporting Documents as needed')]: ['attachURL1', 'attachURL2'],
      [_('clsHomeWorkCreate_12', 'Answers in supporting Document')]: [
        'ansDesc',
        'attachURL3',
        'attachURL4',
        'evaluated',
        'maxCredits',
        'reuse',
      ],
    },
    looks: { subId: subjectLook },
    refuse: creditsProblem,
    submit: _('clsHomeWorkCreate_16', 'Update'),
  }) as const
