import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { today } from '../contract/days.ts'
import type { StudentFee } from '../contract/fees/records.ts'
import { sampleYear } from '../server/sample/year.ts'
import { connectTo } from './client.ts'
import { choose, fill, press, sees } from './hands.ts'
import { desk, journey, open, phone, slowLine } from './school.ts'

/** Between a press and its answer lie seconds, in which people go on. */

const { school, visit } = journey()
const { year } = sampleYear()
const fifth = `GRN-${year}-5-A`

/** What the office holds of a collection, by a publication. */
async function held(collection: string, publication: string, ...args: unknown[]) {
  const office = await connectTo(school, 'principal')
  await office.subscribe(publication, ...args)
  office.close()
  return [...office.documents].flatMap(([key, each]) => (key.startsWith(`${collection} `) ? [each] : []))
}

async function onSlowLine(page: Page) {
  const line = await slowLine(page)
  await page.reload()
  return line
}

test('a slip that is corrected while the form is being sent is stored with the next press, and not called stored before', async () => {
  const page = await visit('principal', desk, '/schoolLoc')
  const line = await onSlowLine(page)
  const dialog = page.getByRole('dialog')
  const receiver = dialog.getByLabel('Receiver')
  const stored = async () => JSON.stringify(await held('schoolother', 'schoolsother', 'GRN', 'locid'))
  await page.getByRole('button', { name: /^Edit/ }).first().click()
  await receiver.fill('AC233F000001')
  line.hold()
  await press(dialog, 'Update')
  await expect.poll(stored).toContain('AC233F000001')
  await receiver.fill('AC233F000002')
  line.release()
  await sees(page, 'not saved yet')
  expect(await receiver.inputValue()).toBe('AC233F000002')
  expect(await stored()).not.toContain('AC233F000002')
  await press(dialog, 'Update')
  await expect.poll(stored).toContain('AC233F000002')
})

test('a fee that is being sent can be neither discarded nor sent again by whoever closes its dialog', async () => {
  const page = await visit('finance', desk, '/feemgmt')
  const line = await onSlowLine(page)
  await page.getByLabel('Select Year').selectOption(year)
  await choose(page, 'Select Student', 'Ishaan Krishnan')
  const owed = async () => {
    const [account] = (await held('studentfee', 'feedetails', 'GRN-S1001')) as unknown as StudentFee[]
    return account!.feePay!.filter(item => item.title === 'Broken window').length
  }
  const dialog = page.getByRole('dialog')
  await press(page, 'Add/Adhoc Fee')
  await page.getByLabel('Options').selectOption('Adhoc')
  await fill(dialog, { Description: 'Broken window', 'Pay by': today(), Amount: '500' })
  line.hold()
  await press(dialog, 'Add')
  await press(dialog, 'Close')
  await dialog.waitFor({ state: 'detached' })
  await press(page, 'Add/Adhoc Fee')
  await sees(dialog, 'This is being sent.')
  await dialog.getByRole('button', { name: 'Add' }).press('Enter')
  expect(await page.evaluate(() => !dispatchEvent(new Event('beforeunload', { cancelable: true })))).toBe(true)
  line.release()
  await sees(page, 'Fee has been updated')
  await expect.poll(() => dialog.getByText('This is being sent.').count()).toBe(0)
  expect(await owed()).toBe(1)
})

test('the late answer of one form leads nobody away from the next', async () => {
  const page = await visit('teacher', desk, `/clsHome/${fifth}`)
  const line = await onSlowLine(page)
  await page.locator('[data-screen=clsHome]').first().waitFor()
  await open(page, '/clsHomeWorkCreate')
  const homework = page.locator('[data-screen=clsHomeWorkCreate]')
  await homework.getByLabel('Short Description').fill('Rivers of India')
  await homework.getByLabel('Subject').selectOption('SOC')
  await homework.getByLabel('Content Type').fill('Map work')
  await homework.getByLabel('Grade Applicable for').selectOption('Grade5')
  line.hold()
  await press(homework, 'Update')
  await open(page, '/infirmClsList')
  await page.locator('[data-screen=infirmIns]').waitFor()
  line.release()
  await page.waitForTimeout(1500)
  expect(page.url()).toContain('/infirmClsList')
})

/** As a phone does that needs the room: without a question, and without a word to the page but that it is hidden. */
async function drop(page: Page) {
  const address = page.url()
  await page.evaluate(() => {
    Object.defineProperty(document, 'hidden', { value: true })
    document.dispatchEvent(new Event('visibilitychange'))
  })
  await page.waitForTimeout(300)
  const next = await page.context().newPage()
  await page.close({ runBeforeUnload: false })
  await next.goto(address)
  return next
}

test('marks outlive a page that the phone drops, and go with the sign-out, which asks', async () => {
  const first = await visit('teacher', phone, `/clsAbsence?class=${fifth}`)
  await press(first, 'Take Attendance')
  await press(first, 'Record Attendance')
  const present = (page: Page) => page.getByRole('checkbox', { name: 'Present: Ishaan Krishnan' })
  await present(first).uncheck()
  const page = await drop(first)
  await present(page).waitFor()
  expect(await present(page).isChecked()).toBe(false)

  // In another tab, which can't know what is typed here, it asks as well.
  const other = await page.context().newPage()
  await other.goto(`${school.address}/setlang`)
  await other.getByLabel('Japanese').waitFor()
  const leave = async () => {
    await press(other, 'Menu')
    await press(other.getByRole('dialog'), 'Logout')
  }
  await leave()
  await press(other, 'Stay')
  expect(await present(page).isChecked()).toBe(false)
  await leave()
  await press(other, 'Discard and sign out')
  await present(page).waitFor({ state: 'detached' })
  expect(
    await page.evaluate(async () => {
      const open = indexedDB.open('Entries')
      await new Promise(resolve => (open.onsuccess = resolve))
      const all = open.result.transaction('records').objectStore('records').count()
      return new Promise(resolve => (all.onsuccess = () => resolve(all.result)))
    }),
  ).toBe(0)
})
