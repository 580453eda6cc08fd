import { Classes } from '../../contract/setup/kinds.ts'
import { NewsItems, Thoughts, WebPages } from '../../contract/website/kinds.ts'
import { rule } from '../core/rules.ts'

/** What visitors learn of a group; nothing about the people in it. */
export const offered = [
  ...(['schoolID', 'class1', 'section', 'status', 'publishWeb', 'typeOfClass', 'classDescription'] as const),
  ...(['classDescriptionLong', 'whoShouldAttend', 'validStDt', 'validEnDt'] as const),
]

export const rules = [
  rule(WebPages, { read: 'anyone' }),
  rule(NewsItems, { read: 'anyone' }),
  rule(Thoughts, { read: 'anyone' }),
  rule(Classes, { read: [{ who: 'anyone', if: (_, group) => group.status && group.publishWeb, fields: offered }] }),
]
