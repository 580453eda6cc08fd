/*
 * Follows identity tags from the office to the provider and back, and checks the Excel export as a
 * file. The first test prepares its tag through a direct connection to the server, then goes
 * through the live page, the history, the report and the list, which must all know of the same
 * swipe or tag. The export test unpacks the download and compares cells by their place.
 */
import { readFileSync } from 'node:fs'
import { strFromU8, unzipSync } from 'fflate'
import { expect, test } from 'vitest'
import { connectTo } from './client.ts'
import { press } from './hands.ts'
import { desk, journey, phone } from './school.ts'

const { school, visit } = journey()

test('a tag is given, swiped at the provider, and shows in the history, the report and the list', async () => {
  const office = await connectTo(school, 'principal')
  const { result } = await office.call('getDataTracking', 'GRN')
  // Each choice is one text of code and name, parted by a bar. The last of the list gets the new
  // tag; both halves are used further down to find the person again.
  const [code, name] = (result as { std: { value: string }[] }).std.at(-1)!.value.split('|')
  // The & has a meaning of its own in addresses and markup, so this id shows whether it gets
  // through each step unharmed.
  await office.call('load', { schl: 'GRN', dtype: '63', data: [['U', code, '', 'NEW&1', 'Y']] })
  office.close()

  const page = await visit('principal', desk, '/idtracking')
  await page.getByRole('radio', { name: 'Student' }).check()
  await page.getByLabel('Select Student').fill(`${code} ${name}`)
  await page.keyboard.press('Enter')
  // The listener has to be there before the press, since the live page opens as a new window.
  const opened = page.context().waitForEvent('page')
  await press(page, 'Live Tracking')
  const live = await opened
  await live.getByText('No receiver has seen it yet.').waitFor()
  await press(live, 'Main Gate')
  await live.getByRole('cell', { name: 'Main Gate' }).waitFor()
  // The address that opens GRN is asked for MINI instead and must be refused: what it carries
  // holds for one school.
  expect((await fetch(live.url().replace('/GRN/', '/MINI/'))).status).toBe(403)
  await live.close()

  await press(page, 'Tracking History')
  await press(page, 'OK')
  await page.locator('[data-screen=trackinginfo]').getByRole('cell', { name: 'Main Gate' }).waitFor()

  await page.goto(`${school.address}/idreport1`)
  await press(page, 'Run Report for Student')
  await press(page, 'Next →')
  await page.getByRole('dialog', { name: 'To Date' }).waitFor()
  await press(page, 'Next →')
  const details = page.locator('.card-box', { hasText: 'Swipe Details' }).last()
  await details.getByLabel('Filter ID').fill(code!)
  await details.getByRole('cell', { name }).waitFor()

  await page.goto(`${school.address}/idliststd`)
  await page.getByLabel('Filter Tag Id').fill('NEW&1')
  await page.getByRole('cell', { name }).waitFor()
  // No row answers to A04 until All is ticked; then rows marked N appear.
  await page.getByLabel('Filter Tag Id').fill('A04')
  await page.getByRole('status').getByText(/^0 of/).waitFor()
  await page.getByRole('checkbox', { name: 'All' }).check()
  await page.getByRole('cell', { name: 'N', exact: true }).first().waitFor()
})

test('the holders of tags are pushed to the provider, and those without one are named', async () => {
  const page = await visit('principal', phone, '/idtrackingjob')
  await press(page, 'Push Employee Data')
  await page.getByText('has no active tag').first().waitFor()
  const { people } = JSON.parse(school.sentTo('https://tags.example/api')[0]!.body)
  // The request that the provider received must hold as many people as the page claims to have
  // sent.
  expect(people).toHaveLength(await page.getByText('sent with tag').count())
})

test('the export is saved as it shows: filtered, corrected, each value under its heading', async () => {
  const page = await visit('principal', desk, '/exceldata/1')
  async function saved() {
    const download = page.waitForEvent('download')
    await press(page, 'Save')
    const parts = unzipSync(readFileSync(await (await download).path()))
    // A workbook is a zip of XML parts. Its text cells hold an index into the shared texts: a cell
    // B2 with value 3 means the fourth text. A cell with a formula has another element before its
    // value and would not match.
    const found = (part: string, pattern: RegExp) => [...strFromU8(parts[part]!).matchAll(pattern)]
    const texts = found('xl/sharedStrings.xml', /<t[^>]*>(.*?)<\/t>/g).map(([, text]) => text)
    const cells = found('xl/worksheets/sheet1.xml', /<c r="(\w+)"[^>]*><v>(\d+)/g)
    return Object.fromEntries(cells.map(([, place, text]) => [place, texts[Number(text)]]))
  }
  // Saving before anything is loaded still gives a readable workbook, though one without cells.
  expect(await saved()).toEqual({})
  await press(page, 'Load Application Data')
  await page.getByLabel('Filter Name').fill('Rohan Krishnan')
  await page.getByRole('status').getByText(/^1 of/).waitFor()
  await page.getByRole('textbox', { name: 'Admission No' }).fill('=A1')
  const cells = await saved()
  expect(cells).toMatchObject({
    B1: 'Admission No',
    B2: '=A1',
    C1: 'Name',
    C2: 'Rohan Krishnan',
    F1: 'Status',
    F2: 'Active',
  })
  // The filter left one person, so the sheet ends with row 2 under the headings.
  expect(cells.A3).toBeUndefined()
})
