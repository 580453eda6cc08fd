/*
 * Opens addresses in further tabs of a browser where somebody is already signed in, and checks
 * that each shows the right child, school or document. Such a tab shares cookies and local storage
 * with the first but has its own session storage and history, so what earlier presses chose has to
 * come from the address. Changes to the school and the final look at what was stored go through a
 * direct connection.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { connectTo } from './client.ts'
import { panel, press, sees, tab, way, write } from './hands.ts'
import { desk, journey, open, phone } from './school.ts'

/** A page in a tab of its own is about the same, and the person there as the same, as by a press. */

const { school, visit } = journey()

/**
 * Takes a path, as links carry it, and puts the school's address before it.
 */
async function newTab(from: Page, address: string | null) {
  const page = await from.context().newPage()
  await page.goto(school.address + address)
  return page
}

/**
 * Reads the link without following it, so that it can be opened in a tab later.
 */
const homeOfFiveA = (page: Page) =>
  page.getByRole('article', { name: 'Class 5 A' }).getByRole('link', { name: 'More options' }).getAttribute('href')

test('two siblings of one class each answer for themselves, in tabs side by side', async () => {
  const parent = await visit('parent', desk)
  await tab(parent, 'Ishaan Krishnan')
  const ofIshaan = await homeOfFiveA(parent)
  // The class's id is what follows 'clsHome/' up to the question mark.
  const classId = ofIshaan!.match(/clsHome\/([^?]+)/)![1]
  const office = await connectTo(school, 'principal')
  // The sister's former class has the same id but for '2-A' in place of '5-A'. She leaves it and
  // joins her brother's class, so that both links lead to one class and only the child differs.
  const former = { idSelected: 'GRN-S1002', groupsName: classId!.replace('5-A', '2-A') }
  expect((await office.call('stdRemoveGroup', former)).error).toBeUndefined()
  const joining = { schoolID: 'GRN', class1: classId, studentID: ['GRN-S1002'] }
  expect((await office.call('insertStudentToClass', joining)).error).toBeUndefined()
  // Loads the page again, so that the sister's tab offers the new class.
  await parent.reload()
  await tab(parent, 'Diya Krishnan')
  const ofDiya = await homeOfFiveA(parent)

  // Both tabs are open at the same piece of work before either answers, so a choice of child
  // shared between them would show up as two answers from one.
  const tabs = await Promise.all([ofIshaan, ofDiya].map(address => newTab(parent, address)))
  for (const page of tabs) {
    await way(page.locator('[data-screen=clsHome]'), '/clsWorklist').click()
    await page.locator('.region-right article button').first().click()
    await page.getByRole('button', { name: 'Write comment' }).waitFor()
  }
  for (const [page, text] of [
    [tabs[0]!, 'Ishaan saw three.'],
    [tabs[1]!, 'Diya saw four.'],
  ] as const) {
    await press(page, 'Write comment')
    await write(page, 'Description', text)
    await press(page, 'Add Comment')
    await sees(page, text)
  }
  // The last part of the path is the id of the work, by which its answers are subscribed to.
  const work = new URL(tabs[0]!.url()).pathname.split('/').at(-1)
  await office.subscribe('classworkchild', work)
  office.close()
  const answers = [...office.documents.values()].filter(each => /saw (three|four)/.test(JSON.stringify(each)))
  // Sorted, since the order of arrival doesn't matter: exactly one answer for each child is
  // expected. The documents received can still be read after closing.
  expect(answers.map(each => each.studentId ?? each.studentID).sort()).toEqual(['GRN-S1001', 'GRN-S1002'])
})

test('the principal finds the parents’ numbers, whatever she pressed before', async () => {
  const page = await visit('principal', desk)
  // A detour through the staff, so that the students' list is reached with an earlier choice
  // behind it.
  await page.getByRole('link', { name: 'Staff Info' }).click()
  await page.locator('[data-screen=teacherInfo]').waitFor()
  await page.getByRole('link', { name: 'List Students' }).click()
  await page.getByPlaceholder('Search Student here').fill('Ishaan')
  await press(page, 'Info')
  await panel(page)
    .getByRole('link', { name: /^Call / })
    .first()
    .waitFor()
})

test('a marks sheet, and the accounts of another school, open in a new tab as by a press', async () => {
  const teacher = await visit('teacher', desk)
  await open(teacher, `${await homeOfFiveA(teacher)}`)
  await teacher.locator('[data-screen=clsHome]').waitFor()
  await open(teacher, '/inputResults')
  const sheet = await newTab(
    teacher,
    await teacher
      .getByRole('link', { name: /^Open / })
      .first()
      .getAttribute('href'),
  )
  await sees(sheet, 'MaxMarks')

  const operator = await visit('operator', desk, '/a/MINI')
  await operator.locator('[data-screen=skl2], [data-screen=sklmini]').waitFor()
  await open(operator, '/usersmgmt')
  const isOthers = async (page: Page) => {
    await sees(page, 'All Ids')
    await sees(page, 'mini')
    // Counted once the other school's list is there, as an empty page would pass too.
    expect(await page.getByText('teacher', { exact: true }).count()).toBe(0)
  }
  await isOthers(operator)
  // The school's address is taken off because `newTab` puts it on again.
  await isOthers(await newTab(operator, operator.url().replace(school.address, '')))
})

test('Back on the first page of a tab closes what lies over it', async () => {
  const parent = await visit('parent', phone)
  const page = await parent.context().newPage()
  await page.goto(`${school.address}/`)
  const reminder = page.getByRole('dialog', { name: 'Please Note!' })
  await reminder.waitFor()
  // Nothing of the site lies before this page in the tab's history, so the step back has to be
  // spent on the dialog.
  await page.goBack()
  await reminder.waitFor({ state: 'detached' })
  await page.getByRole('button', { name: 'User', exact: true }).click()
  await press(page, /^Update User/)
  await panel(page).waitFor()
  await page.goBack()
  await panel(page).waitFor({ state: 'detached' })
  // Having gone back twice, the tab is still at the school's first page.
  expect(page.url()).toBe(`${school.address}/`)
})
