/*
 * Takes one small school through a year and looks at the outcome through the eyes of parents,
 * teachers and the office. The changes are made mostly by calls in `steps`, while the tests here
 * open the screens and compare names, marks and sums. The tests share one school and the `office`
 * client, so they have to run in the order in which they stand, and none works alone. Students,
 * marks and amounts expected here come from the sheets and calls in `steps`, and a change there
 * has to be followed here.
 */
import type { Locator, Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { addDays, formatDay, today } from '../contract/days.ts'
import { card, panel, press } from './hands.ts'
import { desk, journey, open, phone } from './school.ts'
import * as steps from './schoolYear/steps.ts'

/** A school that starts empty lives through a year. Each test goes on from the one before. */

const { school, visit } = journey()
const { kabir, tara, oneA, oneB, route, year, nextYear } = steps

/**
 * The administrator's client, shared by the tests. It is replaced once, when `letTimePass` starts
 * the service again.
 */
let office: steps.Person

// `found` calls the running service, so it depends on the hook that `journey()` registered above,
// which starts the school.
beforeAll(async () => {
  office = await steps.found(school)
})

/**
 * Playwright refuses to click when several elements match. `last` settles on the one that comes
 * latest in the document.
 */
const follow = (within: Page | Locator, name: string | RegExp) => within.getByRole('link', { name }).last().click()
const sees = (page: Page, text: string | RegExp) => page.getByText(text).last().waitFor()
const row = (page: Page, name: RegExp) => page.getByRole('row', { name }).first().waitFor()
const screen = (page: Page) => page.locator('main [data-screen]').last()

/** Waits until just these of the school's students are named there. */
const names = (within: Locator, ...students: string[]) =>
  expect
    .poll(async () => [...new Set((await within.allTextContents()).join().match(/Kabir|Tara|Nila [AI]yer/g))].sort())
    .toEqual(students)

/**
 * Goes by way of a menu, so it also proves that the link is offered there and not only that the
 * address works. The link may carry more after the path, which `^=` and the closing `*` allow for.
 */
async function goTo(page: Page, menu: string, path: string) {
  await open(page, menu)
  await page.locator(`main a[href^="${path}"]`).first().click()
  await page.waitForURL(`**${path}*`)
}
const inClass = (page: Page, id: string, path: string) => goTo(page, `/clsHome/${id}`, path)
const ofStudent = (page: Page, id: string, path: string) => goTo(page, `/stdHome/${id}`, path)

/**
 * The absence and the report card were both entered in 1-A. The row and the card therefore keep
 * that name, even for a student who has since moved to 1-B. The mark is out of 20: 17 for Kabir
 * and 12 for Tara.
 */
async function findsSchooling(page: Page, id: string, mark: number) {
  await ofStudent(page, id, '/stdAttendence')
  await row(page, new RegExp(`${formatDay(addDays(today(), -1))} 1 A - ${year} All Day`))
  await ofStudent(page, id, '/stdResults')
  await follow(page.getByRole('article', { name: '1-A - First Report' }), 'Select')
  await row(page, new RegExp(`Total ${mark}/20`))
  await sees(page, 'Leela Rao - Teacher')
}

/**
 * Each of the two students has paid one instalment of 1,000, so the sum paid is fixed and just the
 * debt varies from call to call.
 */
async function findsOffices(page: Page, id: string, owed: string, book: string) {
  await ofStudent(page, id, '/stdFeeInfo')
  await follow(page.getByRole('article', { name: `Year:${year}` }), 'Select')
  // `text-is` wants the whole label, and `+ dd` takes the value directly after it.
  const figure = (label: string) => page.locator(`dt:text-is("${label}") + dd`).textContent()
  expect([await figure('Fee paid as of Date'), await figure('Total Fee Outstanding')]).toEqual(['1,000', owed])
  await ofStudent(page, id, '/pickShow')
  await row(page, /Boarded bus.*Field Line/)
  await open(page, '/libForAll')
  await page.locator('.card-box', { hasText: 'Books with you' }).getByText(book).waitFor()
}

async function runFeeReport(admin: Page, ofYear: string) {
  await press(admin, 'Studentwise Report')
  await admin.getByRole('dialog').getByRole('combobox').selectOption(ofYear)
  await press(admin, 'OK')
}

// Has to come before `setUp`, which fills these lists: the links to add a first entry are looked
// for while the school has nobody in it.
test('the lists of a new school lead to where they are filled', async () => {
  const admin = await visit('HILLAdmin', phone)
  for (const [list, what, screen] of [
    ['/staff', 'employees', 'teacherForm'],
    ['/schlStudentlist', 'students', 'student'],
    ['/clsList', 'classes', 'classTeacherUpdate'],
  ] as const) {
    await open(admin, list)
    await follow(admin, `Add ${what}`)
    await admin.locator(`[data-screen=${screen}]`).waitFor()
  }
  await admin.close()
})

test('a parent finds timetable, homework, absence, report card, fee, ride and book', async () => {
  await steps.setUp(school, office)
  await steps.holdLessons(school)
  await steps.useOffices(school, office)
  await steps.announce(school, office, 'picnic', oneA)
  // The service is stopped and started in this step, so the old client can't be used afterwards
  // and the answer has to be kept.
  office = await steps.letTimePass(school)
  const tarasHome = await visit('family2', phone)
  await inClass(tarasHome, oneA, '/clsTimetable')
  await sees(tarasHome, 'Reading')
  await inClass(tarasHome, oneA, '/clsHomeWorkStdList')
  await sees(tarasHome, 'My street')
  await findsSchooling(tarasHome, tara, 12)
  // Three instalments of 1,000 less the one paid leave 2,000.
  await findsOffices(tarasHome, tara, '2,000', 'Salt Road')
})

test('the homes that are open follow when one student changes the class and another leaves', async () => {
  const kabirsHome = await visit('family1', phone)
  const tarasHome = await visit('family2', phone)
  // Both pages have to show the old state before anything changes. Otherwise the later waits could
  // be met by a first load, and would not prove that an open page follows.
  for (const page of [kabirsHome, tarasHome]) {
    await page.getByRole('article', { name: '1-A' }).waitFor()
    await page.getByRole('link', { name: /Track\s*R1/ }).waitFor()
  }
  await steps.changeOver(office)
  await kabirsHome.getByRole('article', { name: '1-B' }).waitFor()
  await sees(tarasHome, `Left the school on ${formatDay(today())}.`)
  // `count` looks once and doesn't wait. That is enough here, because the lines above have already
  // waited for the change to arrive in each page.
  for (const page of [kabirsHome, tarasHome]) expect(await page.getByRole('article', { name: '1-A' }).count()).toBe(0)
  await kabirsHome.getByRole('link', { name: /Track\s*R1/ }).waitFor()
  expect(await tarasHome.getByRole('link', { name: /Track/ }).count()).toBe(0)
})

test('who has changed the class has the new timetable, keeps the past and pays nothing twice', async () => {
  const kabirsHome = await visit('family1', phone)
  await inClass(kabirsHome, oneB, '/clsTimetable')
  await sees(kabirsHome, 'Spelling')
  await findsSchooling(kabirsHome, kabir, 17)
  // 1-B charges the same fee as 1-A. The debt stays at 2,000 because the 1,000 paid in 1-A still
  // counts.
  await findsOffices(kabirsHome, kabir, '2,000', 'Moon Garden')
})

test('who has left keeps the past, and owes the book and the instalment that had begun', async () => {
  const tarasHome = await visit('family2', phone)
  await findsSchooling(tarasHome, tara, 12)
  // The first two instalments had begun and the third starts 30 days from now: 2,000 less the
  // 1,000 paid.
  await findsOffices(tarasHome, tara, '1,000', 'Salt Road')
})

/** The screens on which a teacher makes an entry for each student, by their addresses. */
const rolls = {
  '/intResultsAdd': 'intMark',
  '/pickupcls': 'pickcls',
  '/clsDiary': 'clsDiary',
  '/classReview': 'clsReviewList',
  '/classMed': 'clsMedicallist',
}

test('the old teacher keeps what was handed in, and goes on with the one who is left', async () => {
  const teacher = await visit('leela', desk)
  await inClass(teacher, oneA, '/clsHomeWorkList')
  await press(teacher, 'Goto My street')
  await teacher.getByRole('tab', { name: 'Analyse' }).last().click()
  // Kabir is still named because he handed in an answer while he was in 1-A. Tara, who has left,
  // is not.
  await names(screen(teacher), 'Kabir', 'Nila Iyer')
  await press(teacher, 'Evaluate Kabir Sen')
  await sees(teacher, 'It has a banyan tree.')
  await press(teacher, 'Close')

  await inClass(teacher, oneA, '/clsAbsence')
  await press(teacher, 'Take Attendance')
  await teacher.getByLabel('Subject').selectOption('All Day')
  await press(teacher, 'Record Attendance')
  // The roll depends on the date: today Nila is alone in 1-A, while yesterday, asked for next, all
  // three belonged to it.
  await names(teacher.getByRole('dialog'), 'Nila Iyer')
  await teacher.getByLabel('Date').fill(addDays(today(), -1))
  await press(teacher, 'Record Attendance')
  await names(teacher.getByRole('dialog'), 'Kabir', 'Nila Iyer', 'Tara')
  await teacher.keyboard.press('Escape')

  // These addresses name no class. `open` goes by a link, so 1-A stays the class in context from
  // the steps above.
  for (const [path, name] of Object.entries(rolls)) {
    await open(teacher, path)
    await names(teacher.locator(`[data-screen=${name}]`), 'Nila Iyer')
  }
  await open(teacher, '/')
  await press(teacher, 'Write Message')
  await teacher.locator('.side-panel.in-view').getByRole('button', { name: '1-A' }).click()
  await teacher.getByLabel('Message for').selectOption('Student')
  await screen(teacher).locator('input[role=combobox]').click()
  await names(teacher.getByRole('option'), 'Nila Iyer')

  // Kabir now belongs to 1-B, so the teacher of 1-A is turned away. The refusal is awaited first,
  // so that the missing link isn't just a page still loading.
  await open(teacher, `/stdHome/${kabir}`)
  await sees(teacher, 'You are not authorised')
  expect(await teacher.getByRole('link', { name: 'Results Scores' }).count()).toBe(0)
})

test('the new teacher has the newcomer, with what came before', async () => {
  const teacher = await visit('omark', desk)
  await inClass(teacher, oneB, '/clsInfo')
  await names(screen(teacher), 'Kabir')
  await findsSchooling(teacher, kabir, 17)
})

test('the office’s lists, the bus, the dues and the open loans agree', async () => {
  const admin = await visit('HILLAdmin', desk, '/schlStudentlist')
  await names(screen(admin), 'Kabir', 'Nila Iyer')
  await open(admin, '/repStudentLeft')
  await press(admin, 'Left Student List')
  await names(screen(admin), 'Tara')

  await open(admin, `/gpsAdmin/${route}`)
  await admin.getByRole('tab', { name: 'Details' }).click()
  await names(screen(admin), 'Kabir')

  await open(admin, '/libBookAge')
  await press(admin, 'Run Report')
  // The loan was made while Kabir was in 1-A, but the report names the class he is in now.
  await row(admin, new RegExp(`Moon Garden.*Kabir Sen Student ${oneB}`))
  await row(admin, /Salt Road.*Tara Bose/)

  await open(admin, '/feeRep')
  await runFeeReport(admin, year)
  // The sums are the fee, what is paid and what is owed. Kabir has all three instalments, Tara the
  // two that had begun, and Nila has paid nothing.
  await row(admin, /Kabir Sen 1-B 3,000 1,000 2,000/)
  await row(admin, /Tara Bose 1-A 2,000 1,000 1,000/)
  await row(admin, /Nila Iyer 1-A 3,000 0 3,000/)
})

test('while two years overlap, classes and routes go by their year, the running one first', async () => {
  const kabirsHome = await visit('family1', phone)
  await steps.promote(office)
  // The year stands behind the name while classes of both years are open, and the order of the
  // list is part of the check.
  await expect
    .poll(() => kabirsHome.getByRole('article').getByRole('heading').allTextContents())
    .toEqual([`1-B (${year})`, `2-A (${nextYear})`])
  await expect
    .poll(() => kabirsHome.getByRole('link', { name: /Track/ }).allTextContents())
    .toEqual([year, nextYear].map(each => expect.stringContaining(`R1 (${each})`)))
  await card(kabirsHome, `2-A (${nextYear})`).getByRole('link', { name: 'More options' }).click()
  await kabirsHome.getByRole('link', { name: 'Group Info' }).click()
  await kabirsHome.getByRole('heading', { name: `2 - A (${nextYear}) Information` }).waitFor()

  const teacher = await visit('leela', phone)
  await press(teacher, 'Write Message')
  await expect
    .poll(() => panel(teacher).getByRole('button', { name: /-A/ }).allTextContents())
    .toEqual([`1-A (${year})`, `2-A (${nextYear})`].map(name => expect.stringContaining(name)))

  const admin = await visit('HILLAdmin', desk, '/gpsaAdmin')
  // Goes only as far as the question, which has to name the year, since both routes are called R1.
  // The deletion is not confirmed.
  await press(card(admin, `Field Line (${nextYear})`), 'Del')
  await sees(admin, `You are going to delete R1 (${nextYear})`)
})

test('when the old classes are closed, last year’s marks, absences, messages and arrears are still right', async () => {
  await steps.closeYear(school, office)
  const kabirsHome = await visit('family1', phone)
  await card(kabirsHome, '2-A').waitFor()
  // Waiting for 2-A above makes sure that the list has arrived before 1-B is looked for once.
  expect(await kabirsHome.getByRole('article', { name: '1-B' }).count()).toBe(0)
  const tarasHome = await visit('family2', phone)
  for (const [home, id, mark, book] of [
    [kabirsHome, kabir, 17, 'Moon Garden'],
    [tarasHome, tara, 12, 'Salt Road'],
  ] as const) {
    await findsSchooling(home, id, mark)
    // The second instalment. The third had not begun when the classes were closed.
    await findsOffices(home, id, '1,000', book)
    await open(home, '/msglist/Clear')
    await sees(home, 'About picnic')
  }
  // This message went to 2-A, which Tara never joined. The one about the picnic went to 1-A while
  // both were there.
  await sees(kabirsHome, 'About uniforms')
  expect(await tarasHome.getByText('About uniforms').count()).toBe(0)

  const admin = await visit('HILLAdmin', desk, '/feeRep')
  await runFeeReport(admin, year)
  // Kabir came to 1-B on the day on which it was closed.
  await row(admin, /Kabir Sen 1-A 2,000 1,000 1,000/)
  await row(admin, /Tara Bose 1-A 2,000 1,000 1,000/)
  // Nila owed 3,000 before. With 1-A closed ahead of the third instalment, 2,000 remain.
  await row(admin, /Nila Iyer 1-A 2,000 0 2,000/)
  await runFeeReport(admin, nextYear)
  await row(admin, /Kabir Sen 2-A 1,500 0 1,500/)
  // Tara left before the promotion, so next year's report must not name her.
  await names(screen(admin), 'Kabir', 'Nila Iyer')
})
