/*
 * Declares who may read and change web pages, news, thoughts, repository files and classes, and
 * what is stamped on a record when it is written. The news rule passes later changes on to
 * followNews, so that a message already published keeps up with its item.
 */
import { admin } from '../../contract/access.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { RepositoryFiles } from '../../contract/people/kinds.ts'
import { NewsItems, Thoughts, WebPages } from '../../contract/website/kinds.ts'
import type { Context } from '../core/rights/access.ts'
import { rule } from '../core/rights/rules.ts'
import { followNews } from './news.ts'

/** What visitors learn of a group; nothing about the people in it. */
export const offered = [
  'schoolID',
  'class1',
  'section',
  'status',
  'publishWeb',
  'typeOfClass',
  'classDescription',
  'classDescriptionLong',
  'whoShouldAttend',
  'validStDt',
  'validEnDt',
] as const

const signed = ({ asker }: Context) => ({ creationId: asker.userId })

export const rules = [
  rule(WebPages, { read: 'anyone', update: admin }),
  rule(NewsItems, {
    read: 'anyone',
    write: admin,
    fixed: ['creationId'],
    // Only a new item is signed. On an update the stamp is empty, so a correction by another
    // administrator leaves the first author's creationId in place.
    stamp: (context, _, before) => (before ? {} : signed(context)),
    // An insert has no before, and a new item has no published message to follow it.
    follow({ everything }, item, before, meant) {
      if (before) followNews(everything, item, before, meant)
    },
  }),
  rule(Thoughts, {
    read: 'anyone',
    insert: admin,
    remove: admin,
    stamp: context => ({ ...signed(context), creationDate: new Date() }),
  }),
  rule(RepositoryFiles, { remove: admin }),
  rule(Classes, { read: [{ who: 'anyone', if: (_, group) => group.status && group.publishWeb, fields: offered }] }),
]
