/*
 * Browser journeys through the report pages, from opening a report to reading what it shows or
 * downloads. Pages come from visit, and connectTo adds direct connections where a test must change
 * data or get a ticket without the screens. The tests share one school object, and some of them
 * write to it: allergies, a blood group and a school option. Downloads are read from disk and
 * judged by their content.
 */
import { readFileSync } from 'node:fs'
import { strFromU8, unzipSync } from 'fflate'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { addDays, today } from '../contract/days.ts'
import { connectTo } from './client.ts'
import { press, sees } from './hands.ts'
import { desk, journey, open, phone } from './school.ts'

const { school, visit } = journey()

/**
 * The wait for the download starts before the press, because an event that fires while nobody
 * listens is lost. The result is the raw bytes, so that a caller can read them as text or unzip
 * them.
 */
async function downloaded(page: Page, button: string) {
  const download = page.waitForEvent('download')
  await press(page, button)
  return readFileSync(await (await download).path())
}

/**
 * selectOption wants the exact label, while the callers know only a pattern. So the text of the
 * first matching option is read and handed back as the label; first() matters where a pattern such
 * as /ALL/ could fit several options.
 */
async function chooseClass(page: Page, button: string, label: RegExp) {
  await press(page, button)
  const dialog = page.getByRole('dialog', { name: 'select class' })
  const choice = dialog.getByRole('combobox')
  await choice.selectOption({ label: await choice.locator('option', { hasText: label }).first().innerText() })
  await dialog.getByRole('button', { name: 'OK' }).click()
}

test('a long text in a report of the service takes several lines, and leaves the page its width', async () => {
  const office = await connectTo(school, 'principal')
  // 59 characters six times over make 354, far more than one line of a table cell can hold.
  const allergies = 'Reacts to peanuts, and to all that was cooked beside them. '.repeat(6)
  expect(
    await office.write('student', { update: 'GRN-S1001', change: { set: { splAbled: true, allergies } } }),
  ).toEqual({})
  office.close()
  const page = await visit('principal', desk, '/repClassReps')
  await chooseClass(page, 'Class Health Report', /ALL/)
  const cell = page.getByRole('cell', { name: /^Reacts to peanuts/ })
  await cell.waitFor()
  // Measures the table with its borders against the inner width of the section around it. A table
  // wider than that would push the page sideways.
  const widths = () => cell.evaluate(of => [of.closest('table')!.offsetWidth, of.closest('section')!.clientWidth])
  const [table, box] = await widths()
  expect(table).toBeLessThanOrEqual(box!)
  // A phone shows fewer columns at a time, and each so that it can be read.
  await page.setViewportSize(phone)
  expect((await cell.boundingBox())!.width).toBeGreaterThan(200)
  expect((await cell.boundingBox())!.width).toBeLessThan(phone.width)
})

test('a gap that the audit names is mended from the ID cards, and audit, list, file and search agree', async () => {
  const page = await visit('principal', desk)
  // Runs the audit anew at each call. What comes back is a locator, not a list of rows: it is
  // looked up again at each use, in whatever page is open then.
  async function audit() {
    await open(page, '/apprep')
    await press(page, 'Student Report')
    await press(page, 'Yes, do it!')
    await page.getByRole('heading', { name: 'Records to complete' }).waitFor()
    return page.getByRole('table').last().getByRole('row').filter({ hasText: 'Blood Group' })
  }
  const gap = (await audit()).first()
  // Code, name and class are read out now, because the row is gone from the page as soon as the
  // next screen opens.
  const [code, name, cls] = (await gap.locator('th, td').allTextContents()) as [string, string, string]

  await open(page, '/repClassIdRep')
  await page.getByText('Last loaded at : NA').waitFor()
  await press(page, 'Load Data from Server')
  await page.getByText('Loaded data').waitFor()
  await page.reload()
  // The list writes a class with a space where the audit has a hyphen: 5-A is looked for as "-5
  // A(". The hyphen before and the bracket after keep it from matching inside a longer class name.
  await chooseClass(page, 'Class Student-list Report', new RegExp(`-${cls.replace('-', ' ')}\\(`))
  await press(page, `Edit ${name}`)
  await page.locator('[data-screen=studentId]').getByLabel('Blood Group').fill('AB-')
  await press(page, 'Update')
  await page
    .getByText(/success|updated/i)
    .first()
    .waitFor()
  await page.keyboard.press('Escape')

  expect(await (await audit()).filter({ hasText: code }).count()).toBe(0)

  await open(page, '/repStudent')
  await press(page, 'Student List')
  await page.getByLabel('Filter Student Id').fill(code)
  // The count must say that one row is left before the download starts, or the file could still
  // hold the unfiltered list.
  await page.getByRole('status').getByText(/^1 of/).waitFor()
  // With the filter on, the first line holds the titles and the second the mended student. The
  // blood group has to stand between two commas, as a field of its own.
  const [titles, row] = String(await downloaded(page, 'Download Data')).split('\r\n')
  expect(titles!.split(',')).toHaveLength(41)
  expect(row).toMatch(new RegExp(`^${code},.*${name}.*,AB-,`))

  await open(page, '/studentSearch')
  // A search without hits comes first, so that the hit found afterwards can't be left over from an
  // earlier list.
  await page.getByPlaceholder('Search Student here').fill('Zzz ')
  await sees(page, 'No results found')
  await page.getByPlaceholder('Search Student here').fill(code)
  await page.getByRole('article', { name }).getByRole('button', { name: 'Info' }).click()
  await page.locator('[data-screen=schlStudentInfo]').getByText(name).first().waitFor()
})

test('the ID cards come as a workbook, only for a ticket, and only once', async () => {
  const page = await visit('principal', phone, '/repClassIdRep')
  const asked = page.waitForRequest(/download-data/)
  // A workbook is a zip archive, and the texts of its cells stand together in sharedStrings.xml.
  const texts = strFromU8(unzipSync(await downloaded(page, 'Download'))['xl/sharedStrings.xml']!)
  expect(texts).toContain('Ishaan Krishnan')
  const address = (await asked).url()
  // The browser has already used this address once, so the same ticket is refused now. Without its
  // query the address is refused as well.
  expect((await fetch(address)).status).toBe(403)
  expect((await fetch(address.split('?')[0]!)).status).toBe(403)

  const neighbour = await connectTo(school, 'own')
  // This ticket is fresh, but it was issued for the school OWN and so must not open the address of
  // the other one.
  const { result: ticket } = await neighbour.call('getDataIdTicket', 'OWN')
  neighbour.close()
  expect((await fetch(`${address.split('?')[0]}?ticket=${ticket}`)).status).toBe(403)
})

test('the office gets the teachers of all classes', async () => {
  const page = await visit('principal', phone, '/repClassReps')
  await chooseClass(page, 'Class Teacher-list Report', /^ALL$/)
  await page.getByRole('heading', { name: 'Teachers: 10-B' }).waitFor()
})

test('a teacher runs the reports of her class', async () => {
  const page = await visit('teacher', phone)
  await page.locator('a.tile[href^="/clsHome/"][href$="-5-A"]').first().click()
  await page.locator('[data-screen=clsHome]').waitFor()
  await open(page, '/clsReports')
  await press(page, 'Run Student Report')
  await page.getByRole('cell', { name: 'Ishaan Krishnan' }).waitFor()

  const office = await connectTo(school, 'principal')
  // The option is switched off while the teacher's page is open. After the reload the student
  // report is refused, while the teacher report still runs.
  await office.write('school', { update: 'GRN', change: { set: { optSklTeachNoInfo: false } } })
  office.close()
  await page.reload()
  await press(page, 'Run Student Report')
  await page.getByText('You are not allowed to run this report').waitFor()
  await press(page, 'Run Teacher Report')
  await page.getByRole('cell', { name: 'Asha Sundaram' }).waitFor()
  for (const [button, title] of [
    ['Run Attendance Report', /^Class: 5-A/],
    ['Run Attendance Report (Student wise)', 'Student Wise Attendance Report'],
    ['Run Attendance Report (Student wise) - Visual', /^From .*5/],
  ] as const) {
    await press(page, button)
    await page.getByLabel('Date From').fill(addDays(today(), -10))
    await page.getByLabel('Date To').fill(today())
    await press(page, 'Get Report')
    const heading = page.getByRole('heading', { name: title }).first()
    // Polls until the heading lies within the height of the phone, so that the report has to come
    // into view by itself and not wait below the fold.
    await expect.poll(async () => (await heading.boundingBox())!.y).toBeLessThan(phone.height)
    await press(page, 'Close')
  }
  // Headings of this kind belong to the list of all classes that the office gets.
  expect(await page.getByRole('heading', { name: /^Teachers:/ }).count()).toBe(0)
})
