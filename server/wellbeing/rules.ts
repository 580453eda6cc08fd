/*
 * Lets signed-in people read the campaigns that toRespond selects for them, and of those only the
 * fields named here.
 */
import { Campaigns } from '../../contract/wellbeing/kinds.ts'
import { ownTargets, toRespond } from '../../contract/wellbeing/targets.ts'
import { meeting, rule } from '../core/rules.ts'

export const rules = [
  rule(Campaigns, {
    read: [
      {
        who: 'signedIn',
        if: meeting(({ asker }) => toRespond(asker.role?.alist?.addInfo)),
        fields: [
          ...([
            'campaignDesc',
            'campaignType',
            'status',
            'inviteMailBody',
            'firstMailBody',
            'stDate',
            'enDate',
          ] as const),
          ...(['ansOnce', 'target', 'surveyQ', 'creationDate', 'creationBy'] as const),
        ],
        // The list of targets is not among the fields above. It passes through ownTargets first,
        // so readers get only their own part.
        partly: ({ asker }, campaign) => ({ targetList: ownTargets(campaign, asker.role?.alist?.addInfo) }),
      },
    ],
  }),
]
