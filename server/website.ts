/*
 * Serves a school's public site: a call that tells whether admission is open today, and
 * subscriptions that pick the school's pages, news and offered groups by its id. The handlers
 * share no state; each works from the school id it is given.
 */
import dayjs from 'dayjs'
import type { WebsiteMethods, WebsitePublications } from '../contract/website.ts'
import { anyone, type Handlers } from './core/access.ts'
import type { Publishers } from './core/live.ts'

export const methods: Handlers<WebsiteMethods> = {
  chkAdm: anyone(({ everything }, school) => {
    const { admitOpen, admitEnd, admitClass } = everything.first('SchoolOpt', { schoolId: school }) ?? {}
    const now = dayjs()
    // Both bounds count by whole days, so with an end of 31 March that day is still open until
    // midnight. Without admitOpen admission is closed; without admitEnd it has no last day.
    const open = !!admitOpen && !now.isBefore(admitOpen, 'day') && !(admitEnd && now.isAfter(admitEnd, 'day'))
    return { open, ...(open && { openFor: admitClass }) }
  }),
}

/** What visitors learn of a group; nothing about the people in it. */
const offered = [
  ...['schoolID', 'class1', 'section', 'status', 'publishWeb', 'typeOfClass', 'classDescription'],
  ...['classDescriptionLong', 'whoShouldAttend', 'validStDt', 'validEnDt'],
]

export const publications: Publishers<WebsitePublications> = {
  sklwebfull: anyone((_, school) => [
    { cache: 'SklWeb', selector: { sklID: school }, open: true },
    { cache: 'SchoolNews', selector: { schoolId: school }, open: true },
  ]),
  course: anyone((_, schoolID) => [
    { cache: 'Classyear', selector: { schoolID, status: true, publishWeb: true }, fields: offered, open: true },
  ]),
}
