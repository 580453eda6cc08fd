/*
 * Sets who may read and change a school's record, its switches and its figures. For a school,
 * reading widens in steps: anyone gets the public fields, those signed in also the house rules
 * and, if they have the newsletter, the announcement, while the management's entry has no list of
 * fields. An update passes a check of the next year's first day, and a stamp then fills in the
 * year that belongs to it.
 */
import { management, superAdmin } from '../../contract/access.ts'
import { yearAfter } from '../../contract/classes/years.ts'
import { dayOf, today } from '../../contract/days.ts'
import { Figures, SchoolOptions, Schools } from '../../contract/setup/kinds.ts'
import { SchemasschoolForm, type School } from '../../contract/setup/school.ts'
import { allSwitches } from '../../contract/setup/switches.ts'
import { isSameDay } from '../classes/members/stays.ts'
import { finds } from '../core/rights/features.ts'
import { wrong } from '../core/rights/refusals.ts'
import { rule } from '../core/rights/rules.ts'

/** What a school's public pages and its sign-in are made of. */
const face = [
  'schoolName',
  'address',
  'contact',
  'location',
  'status',
  'blocked',
  'currYear',
  'ownUrl',
  'ownUrlLink',
  'optSklMini',
  'seotitle',
  'seodesc',
  'seourl',
  'seometa',
  'pcloudlogo',
  'pcloudlogofav',
  'facebook',
  'youtube',
  'twitter',
  'whatsapp',
  'insta',
] as const

/** What its people go by. Gateways, providers and limits are the management's. */
const houseRules = [
  ...(Object.keys(SchemasschoolForm.entries).filter(name => name.startsWith('optSkl')) as (keyof School)[]),
  'schooltime',
  'schooldress',
  'msgApprove',
  'reportlogo',
  'certlogo',
  'ptmlink',
  'orderOpenDt',
  'orderCloseDt',
] as const

/**
 * The tailor may change the dress rules and nothing else of the school. For the switches, insert
 * and update are the super admin's.
 */
export const rules = [
  rule(Schools, {
    read: [
      { who: 'anyone', fields: face },
      { who: 'signedIn', fields: houseRules },
      { who: 'signedIn', if: context => finds(context, 'newsletter'), fields: ['announce'] },
      { who: management },
    ],
    update: [{ who: ['admin'] }, { who: ['tailor'], fields: ['schooldress'] }],
    check(_, { nextYearStDt: day }, before) {
      // Today itself is refused as well as earlier days. A day that has not been changed passes
      // even when it lies in the past, so that other fields can still be saved after it has come.
      if (day && dayOf(day) <= today() && !isSameDay(day, before?.nextYearStDt))
        throw wrong(
          'The next academic year can only begin after today. To begin it now, change “Current academic year”.',
        )
    },
    // Whoever turns the year by hand, and back, leaves it to begin on its day.
    stamp: (_, school, before) =>
      school.nextYearStDt && !isSameDay(school.nextYearStDt, before?.nextYearStDt)
        ? { nextYear: yearAfter(school) }
        : {},
  }),

  rule(SchoolOptions, {
    read: [{ who: 'anyone', fields: allSwitches }],
    insert: superAdmin,
    update: superAdmin,
    unique: 'schoolId',
  }),

  rule(Figures, { read: management }),
]
