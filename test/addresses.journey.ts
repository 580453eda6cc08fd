// biome-ignore-all lint/performance/useDomNodeTextContent: what counts is the text that people see
import { setTimeout } from 'node:timers/promises'
import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { linkTo } from '../client/core/navigation/addresses.ts'
import type { Subject } from '../client/core/person/state.ts'
import { may, type Role, rolesOf, type Who } from '../contract/access.ts'
import type { UsrRole } from '../contract/accounts/user.ts'
import type { Cache } from '../contract/collections.ts'
import { active } from '../contract/homework/classwork.ts'
import { shelves } from '../contract/planning/cards.ts'
import { type Selector, select } from '../contract/query.ts'
import { journey, phone } from './school.ts'
import { Records, type Stored } from './sweep/records.ts'

/** Opens every address of the route table as somebody whom it is for, about a class and a child of that person. */

const { school, visit, workshop } = journey()

/** An address for certain roles is opened by the first of these who may. */
const people = [
  'parent',
  'teacher',
  'nurse',
  'doctor',
  'librarian',
  'counsellor',
  'finance',
  'admissions',
  'receptionist',
  'tailor',
  'inventory',
  'transport',
  'attendance',
  'leaves',
  'principal',
  'driver',
  'operator',
]
/**
 * Pages about a child are opened with this id. It must also stand in the parent's classlist with
 * type Main, or ownClass finds nothing.
 */
const child = 'GRN-S1001'
/** The teacher may still be at work on another. */
const shownResult = { msgType: 'Results', studentID: child, status: true }
/** A visitor's home is a school's page, who has a school is past asking for one, and for paper there is nothing yet. */
const leadOn = ['/', '/a', '/b', '/d', '/home', '/noprofile', '/selectRole', '/stdShowFeeRecipt', '/stdBonafide']
/**
 * JSON has quotes, braces and commas that need encoding in a query. stopAt appends this only to
 * /stdfeechkout and /stdfeechkoutbill, after linkTo has built the address.
 */
const order = `?parm=${encodeURIComponent(JSON.stringify({ order_id: '1', currency: 'INR', amount: '120.25' }))}`

/**
 * One route as the workshop page prints it. The order of about matters: its first entry decides in
 * stopAt whether the parent is passed over.
 */
interface Row {
  path: string
  who: Who
  about: (keyof Subject)[]
}

/**
 * Both are filled by beforeAll, which is why the tables below are functions and not constants:
 * they can be built only once the records are there.
 */
let routes: Row[]
let stored: Stored[]

/**
 * Gives undefined when nothing matches. The type T is asserted by the caller and not checked
 * against the record.
 */
const first = <T>(cache: Cache, selector: Selector) =>
  select(
    stored.filter(each => each.cache === cache).map(each => each.record),
    selector,
  )[0] as (T & { _id: string }) | undefined
const roleOf = (person: string) => first<UsrRole>('UsrRole', { userId: `user-${person}` })
/**
 * The operator counts as super-admin without a look at the records. Everybody else needs a UsrRole
 * record whose userId is "user-" and the name in people.
 */
const rolesHeld = (person: string): Role[] => (person === 'operator' ? ['super-admin'] : rolesOf(roleOf(person)!))
/**
 * The type has to be compared as well, because the same classlist also holds BusRoute entries,
 * which stopAt looks for.
 */
const ownClass = () =>
  roleOf('parent')!.alist!.addInfo!.classlist!.find(each => each.studentId === child && each.type === 'Main')!

// The records are read once, before the first walk, and the disk is closed again. What a walk
// changes in the school later is not seen by first.
beforeAll(async () => {
  const page = await workshop('addresses')
  routes = JSON.parse(await page.locator('pre').innerText())
  await page.context().close()
  const disk = new Records(school.data)
  stored = [...disk.all.values()]
  await disk.close()
})

/** What stands for the id in an address: a text, or the first such record of the sample. */
function ids(): [paths: RegExp, id: string | [Cache, Selector], person?: string][] {
  const classId = ownClass().id
  const note = (msgType: string): [Cache, Selector] => ['StudentOther', { msgType, studentID: child }]
  // stopAt takes the first pattern that fits. A text is the id itself, while a pair is looked up
  // in the sample, and a third entry names the person who must open the page, whatever roles the
  // route allows.
  return [
    [/^\/([abd]|sign-in|applyadmission)\//, 'GRN'],
    [/^\/clsHome\//, classId],
    [/^\/stdHome\//, child],
    [
      /^\/(gps|gpsAdmin|classUpdateDirect)\//,
      ['Classyear', { schoolID: 'GRN', typeOfClass: 'BusRoute', status: true }],
    ],
    [/^\/msglist/, 'All'],
    [/^\/(exceldata|inputdata)\//, '1'],
    [/^\/inputdatacls\//, '21'],
    [/^\/gpsinputdata\//, '17'],
    [/^\/gpsinputdatai\//, '191'],
    [/^\/reqaccessOne\//, ['WrkFlw', { schoolID: 'GRN', wrkType: 'AccessReq' }], 'principal'],
    [/^\/enrollreqOne\//, ['Classyear', { schoolID: 'GRN', enroll: true }]],
    [/^\/admissionOne\//, ['Admissions', {}], 'admissions'],
    [/^\/stdShowreview\//, note('Review')],
    [/^\/stdShowachievements\//, ['StudentOther', { msgType: { $in: ['Reco', 'Appreciation'] }, studentID: child }]],
    [/^\/stdInternalOne\//, note('InternalDiary')],
    [/^\/stdShowresults/, ['StudentOther', shownResult]],
    [/^\/MedicalShow1\//, note('MedicalDiary')],
    [/^\/stdFeeInfoOne\//, ['StudentFee', { studentKey: child }]],
    [/^\/clsWorkone/, ['Classwork', { classID: classId, status: active }]],
    [/^\/ptmlaunch\//, ['Classptm', { classId, launch: true }], 'parent'],
    [/^\/ptmschool/i, ['SchoolPtm', { recType: 'Main' }]],
    [/^\/imggalupdone\//, ['ImageGallery', { imgid: classId }]],
    [/^\/timetablemgmtone\//, ['EventListT', { eventFor: classId }]],
    [/^\/inputResultsOne\//, ['ClassResults', { classId }]],
    [/^\/campaign(one|launch)\//, ['Campaign', { doctype: 'Main', status: 'progress', target: 'parent' }]],
  ]
}

/** The records of the addresses that don't hold it in their path. */
function choices(): [paths: RegExp, record: string][] {
  const classId = ownClass().id
  // Unlike the pairs in ids, these lookups run as soon as the table is built. One missing record
  // therefore stops every path that asks for a choice, not only its own.
  const id = (cache: Cache, selector: Selector) => first(cache, selector)!._id
  // Several kinds of record share the type sklevent, so the shelf in more has to tell them apart.
  const master = (type: string, more = {}) => id('SchoolOther', { schoolID: 'GRN', type, ...more })
  return [
    [/^\/schoolleaveone/, master('leave')],
    [/^\/schoolbadgeone/, master('badge')],
    [/^\/schooltermone/, master('termid')],
    [/^\/invcodeone/, master('invid')],
    [/^\/mapsDetail/, master('map')],
    [/^\/(eventmngone|showschleventlistone)/, master('sklevent', shelves.events)],
    [/^\/showschlonboardlistone/, master('sklevent', shelves.handbook)],
    [/^\/showschlemponboardlistone/, master('sklevent', shelves.staffHandbook)],
    [/^\/infirm(one|upd)/, id('StudentMed', { classId })],
    [/^\/clsHomeWork(Edit|Disp|StdDisp)/, id('ClassHomeWork', { classId, show: true })],
    [/^\/quizMainCls(Std)?ListOne/, id('ClassQuizMain', { classId, show: true })],
    [/^\/clsptmdetail/, id('Classptm', { classId, type: 'ptm' })],
    [/^\/eventmgmtone/, id('EventList', { eventFor: classId })],
    [/^\/intResultsUpd/, id('ClassResults', { classId, status: 'Draft' })],
    [/^\/stdFeeInfoOnePay/, id('StudentFee', { studentKey: child })],
    [/^\/stdShowresultsReport/, id('StudentOther', shownResult)],
  ]
}

/**
 * Turns a route into an address and the person who opens it. For /stdHome/ and a parameter, ids
 * gives GRN-S1001, which goes to linkTo as the value. A path without a colon whose about holds
 * "record" gets its id from choices instead.
 */
function stopAt({ path, who, about }: Row) {
  const [, id, named] = ids().find(([paths]) => paths.test(path)) ?? []
  const value = typeof id === 'object' ? first(...id)?._id : id
  // Only a path with a parameter needs an id. Failing here names the path, where an address with
  // an empty id would fail later and less clearly.
  if (path.includes(':') && !value) throw new Error(`The table of ids has no record for ${path}.`)
  const ofStaff = about[0] === 'class' || about[0] === 'employee'
  // The parent stands first in people, so slice(1) leaves the parent out for pages about a class
  // or an employee, and the teacher is asked first.
  const fitting = people.slice(ofStaff ? 1 : 0).find(person => may(rolesHeld(person), who))
  const isBus = /^\/clsGPSshow/.test(path)
  // The order of precedence is the bus page, then the person named in ids, then a visitor for what
  // anyone may see, and last the first person whose roles fit.
  const person = isBus ? 'parent' : (named ?? (who === 'anyone' ? undefined : fitting))
  const bus = roleOf('parent')!.alist!.addInfo!.classlist!.find(each => each.type === 'BusRoute')!
  const subject: Partial<Subject> = { class: isBus ? bus.id : ownClass().id, student: child }
  if (about.includes('record') && !path.includes(':')) {
    subject.record = choices().find(([paths]) => paths.test(path))?.[1]
    if (!subject.record) throw new Error(`The table of choices has no record for ${path}.`)
  }
  if (path === '/TRRR') subject.school = 'GRN'
  // What the path has no parameter for is handed to linkTo separately. School is tried for every
  // route but has a value only for /TRRR, so elsewhere the filter drops it.
  const unsaid = [...about, 'school' as const].filter(part => !path.includes(`:${part}`) && subject[part])
  const address = linkTo(path, value ?? '', 'false', Object.fromEntries(unsaid.map(part => [part, subject[part]])))
  return { address: address + (/^\/stdfeechkout(bill)?$/.test(path) ? order : ''), person }
}

/** As the back button does. */
const goTo = (page: Page, address: string) =>
  page.evaluate(address => {
    // Open dialogs and toasts of the last screen are closed first, or their errors would be
    // charged to the next address.
    for (const close of document.querySelectorAll<HTMLElement>('dialog[open] [aria-label=Close], .toast-area button'))
      close.click()
    // replaceState fires no popstate, so the event is sent by hand, and only after the address has
    // changed. The page is not loaded anew, which keeps the session and the listeners of walk.
    history.replaceState({ visit: Math.random(), inside: true }, '', address)
    dispatchEvent(new PopStateEvent('popstate'))
  }, address)

/** Runs in the page: why the screen isn't fit to be seen, as far as it has come. */
function faultsOfScreen() {
  const region = [...document.querySelectorAll<HTMLElement>('main [data-screen]')].at(-1)
  const showing = (selector: string, within: ParentNode = region ?? document) =>
    [...within.querySelectorAll<HTMLElement>(selector)].filter(each => each.checkVisibility())
  // The screen notFound counts as not yet arrived, because walk passes through it before each
  // address. An address that stays there runs into the timeout of the poll.
  if (!region || region.dataset.screen === 'notFound' || showing('.skeleton').length) return ['no screen yet']
  // Error boxes are sought within the screen, but toasts in the whole document.
  const errors = [...showing('.alert-error'), ...showing('.toast-area [role=alert]', document)]
  // A screen with only a picture, a canvas or a frame has no text and is still not blank.
  const isBlank = !region.innerText.trim() && !showing('img, canvas, iframe').length
  // These are the traces of a value shown without being formatted, such as "Due: Invalid Date".
  const raw = region.innerText.match(/\b(undefined|NaN|Invalid Date)\b|\[object \w+\]/g) ?? []
  // Only what is between the bars scrolls.
  const slides = document.querySelector('.frame') && document.documentElement.scrollHeight > innerHeight
  return [
    ...errors.map(each => each.innerText),
    ...raw,
    ...(isBlank ? ['blank'] : []),
    ...(slides ? ['slides away under its bars'] : []),
  ]
}

/** The page of an analysis shows what was last asked for on the device. */
async function analyse(page: Page) {
  await goTo(page, linkTo('/classanalyticssingle', { class: ownClass().id }))
  await page.getByRole('combobox', { name: 'Class' }).click()
  await page.getByRole('option').first().click()
  await page.getByRole('heading', { name: 'Class Marks Analytics' }).click()
  await page.getByRole('button', { name: 'Create Report' }).click()
  await page.getByText('Toppers').waitFor()
}

/**
 * Faults are collected and not thrown, so one run lists those of all addresses of a person.
 */
async function walk(person: string | undefined) {
  const page = await visit(person, phone)
  const faults: string[] = []
  // The listeners below read this when a message comes. It changes only after the detour by /-, so
  // what is reported on the way still counts for the address before.
  let at = ''
  page.on('pageerror', error => faults.push(`${at}: ${error.message}`))
  page.on('console', line => {
    const isOurs = line.location().url.startsWith(school.address)
    // Errors from other origins are passed over, but a line that starts with "Refused:" counts
    // wherever it comes from.
    if ((line.type() === 'error' && isOurs) || line.text().startsWith('Refused:')) faults.push(`${at}: ${line.text()}`)
  })
  // /logout is left out because the remaining stops need the session. stopAt runs for all routes
  // before the person is compared, so a missing record fails every walk.
  for (const stop of routes.filter(route => route.path !== '/logout').map(stopAt)) {
    if (stop.person !== person) continue
    if (stop.address === '/classanalyticsResult') await analyse(page)
    // By way of no screen, so that one which two addresses share starts afresh.
    await goTo(page, '/-')
    await page.locator('[data-screen=notFound]').waitFor({ state: 'attached' })
    at = stop.address
    await goTo(page, at)
    const look = () => page.evaluate(faultsOfScreen)
    await expect.poll(look, { interval: 30, message: at }).not.toContain('no screen yet')
    // An answer that refuses may come after a screen that looked fine.
    await setTimeout(100)
    // In this second look a skeleton may be back while data is refreshed, and that alone is no
    // fault.
    faults.push(...(await look()).flatMap(fault => (fault === 'no screen yet' ? [] : `${at}: ${fault}`)))
    const landed = page.url().replace(school.address, '')
    // The whole address is compared, query included, so a redirect or a dropped parameter shows
    // up. Only those in leadOn may end elsewhere.
    if (landed !== at && !leadOn.includes(at)) faults.push(`${at}: leads to ${landed}`)
    // A link to choose something in the main part means that the screen came up without knowing
    // what it is about.
    if (
      await page
        .locator('main')
        .getByRole('link', { name: /^Choose / })
        .count()
    )
      faults.push(`${at}: without its record`)
  }
  await page.context().close()
  return faults
}

// Undefined is the visitor who has not signed in. Each person gets ten minutes, as one walk covers
// all addresses of that person.
test.each([undefined, ...people])(
  'what is for %s opens without an error, a refusal or a blank screen',
  async person => expect(await walk(person)).toEqual([]),
  600_000,
)
