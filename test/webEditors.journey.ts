/*
 * Edits a school's public site, its news and its thoughts of the day, and watches pages that
 * visitors and parents already have open follow without a reload. Most tests open the editor and
 * the reader side by side, change something on the one and wait for it on the other. Newsletters,
 * help and the request for a demonstration are tried from the reader's side alone. The school is
 * shared by the tests, so what is written here stays for the later ones unless it is set back.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { connectTo } from './client.ts'
import { press } from './hands.ts'
import { desk, journey, open, phone } from './school.ts'

const { visit, school } = journey()

/**
 * A text may stand on the page more than once, or in a hidden part. `waitFor` wants a single
 * element, hence the filter and `first`.
 */
const read = (page: Page, text: string | RegExp) => page.getByText(text).filter({ visible: true }).first().waitFor()

test('an administrator edits the site, and the page that a visitor has open follows', async () => {
  const [admin, visitor] = await Promise.all([
    visit('principal', desk, '/sklWebUpd1'),
    visit(undefined, desk, '/a/GRN'),
  ])
  const slogan = visitor.getByText('Every child is known by name').filter({ visible: true })
  // Without this wait, a count of zero further down could also come from a page that never showed
  // the slogan.
  await slogan.waitFor()
  await admin.getByLabel('School Name(Large)').fill('Green Valley Day School')
  await admin.getByLabel('School Slogan to be used on the first page').fill('')
  await press(admin, 'Update')
  // `count` doesn't wait. The new name and the empty slogan go out in one update, so once the name
  // is there the slogan has to be gone.
  await read(visitor, 'Green Valley Day School')
  expect(await slogan.count()).toBe(0)

  await open(admin, '/sklWebUpdC2')
  await press(admin, 'Add to Card Gallery')
  await press(admin, 'Add to Image List')
  await admin.getByLabel('Caption/Title').last().fill('The cup')
  await admin.getByLabel('Image Insert').last().fill('/star.png')
  await press(admin, 'Update')
  // A gallery without a description is turned down as a whole. The card, the image and the caption
  // stay in the form, so adding the description is enough for the next try.
  await read(admin, 'Some problem with record update!')
  await admin.getByLabel('Gallery Description').last().fill('Trophies')
  await press(admin, 'Update')
  await visitor.getByRole('region', { name: 'Trophies' }).getByRole('button', { name: 'The cup' }).waitFor()
  await visitor.getByRole('region', { name: 'Sports in pictures' }).waitFor()
})

test('on a phone a school’s photo fits, and a wide table keeps to the page', async () => {
  const principal = await connectTo(school, 'principal')
  const wide = `<table><tr>${'<td>Mathematics</td>'.repeat(12)}</tr></table>`
  // The dotted key reaches a field inside `cards1`, so the wide table stands in two places of the
  // page.
  const page = { sklMainMsg: wide, 'cards1.cardMainMsg': wide }
  expect(await principal.write('schoolweb', { update: 'GRN', change: { set: page } })).toMatchObject({
    result: undefined,
  })
  const [admin, visitor] = await Promise.all([
    visit('principal', desk, '/sklWebUpd1'),
    visit(undefined, phone, '/a/GRN'),
  ])
  await admin.getByLabel('Main Image(Small)').fill('/files/sample-Sports-day-jpg/Sports%20day.jpg')
  await press(admin, 'Take its copy of 640x400')
  await press(admin, 'Update')
  // The address typed above has no "small" in it. Finding it in the header shows that the page
  // uses the copy and not the full picture.
  await visitor.locator('header[style*="Sports%20day%20small.jpg"]').waitFor({ state: 'attached' })
  // How far the content sticks out sideways: a region 390 wide with content of 900 would give 510,
  // and 0 means that it fits.
  const widest = () => visitor.locator('.region-main').evaluate(region => region.scrollWidth - region.clientWidth)
  expect(await widest()).toBe(0)

  await open(admin, '/sklWebUpdC2')
  // The note can only be missed on a form that is there, so the form comes first.
  await admin.getByLabel('Main Description').waitFor()
  const unseen = admin.getByText('No visitor sees this')
  expect(await unseen.count()).toBe(0)
  await principal.write('school', { update: 'GRN', change: { set: { optSklMini: true } } })
  await unseen.waitFor()
  // Set back, as the tests after this one use the same school.
  await principal.write('school', { update: 'GRN', change: { set: { optSklMini: false } } })
  principal.close()
})

test('news and thoughts reach the site and the families', async () => {
  const [admin, parent, visitor] = await Promise.all([
    visit('principal', phone, '/schlNewsofday'),
    visit('parent', phone),
    visit(undefined, phone, '/a/GRN'),
  ])
  await press(admin, 'Add News')
  const form = admin.getByRole('dialog', { name: 'New News' })
  await form.getByLabel('Title').fill('Kite day')
  await form.getByLabel('Date').fill('2040-03-05')
  // The markup would empty the page if its handler ran, and the visitor's heading below would
  // never be found.
  await form.getByLabel('News').fill('Bring <b>string</b>.<img src="/none" onerror="document.body.remove()">')
  await press(admin, 'Insert')
  await read(admin, 'Updated.')
  await press(admin, 'Close')
  await press(visitor, 'News')
  await visitor.getByRole('dialog').getByRole('heading', { name: '05-Mar-40 Kite day' }).waitFor()

  await press(admin, 'Add')
  await admin.getByPlaceholder('Type your thought of the day...').fill('Wind lifts who leans on it.')
  await press(admin, 'OK')
  await read(admin, 'Thought of the day added.')
  await press(admin, 'OK')
  // Anchored at both ends: the new thought comes after the earlier one, and nothing else stands
  // beside them.
  await read(parent, /^A question is the beginning of an answer\. , Wind lifts who leans on it\.$/)

  // "Kite" is in the old title and in the new one, so the card is still found after it is renamed.
  const card = admin.getByRole('article', { name: 'Kite' })
  await card.getByRole('button', { name: 'Edit' }).click()
  await form.getByLabel('Title').fill('Kite festival')
  await press(admin, 'Update')
  await card.getByRole('button', { name: 'Publish' }).click()
  await press(admin, 'Yes, publish it!')
  await read(admin, 'News Item has been published as a message.')
  await press(admin, 'OK')
  await open(parent, '/msglist/Clear')
  await read(parent, 'Kite festival')

  await card.getByRole('button', { name: 'Delete' }).click()
  await admin.getByLabel('It is over').check()
  await press(admin, 'Yes, delete it!')
  await read(admin, 'News Item has been deleted.')
  await visitor.getByText('Kite festival').waitFor({ state: 'detached' })
})

test('a parent reads the newsletters, and the help that is for parents', async () => {
  const page = await visit('parent', phone)
  await page.getByRole('link', { name: 'Newsletter' }).click()
  await read(page, 'News from Green Valley')
  const newest = page.locator('[data-screen=schoolnewsSmall] li').getByRole('button').first()
  // The title is read before the click, because the dialog that opens must bear the same name.
  const name = await newest.innerText()
  await newest.click()
  await page.getByRole('dialog', { name }).waitFor()
  await press(page, 'Close')

  await open(page, '/support')
  await page.getByRole('heading', { name: 'Student!' }).waitFor()
  expect(await page.getByRole('heading', { name: 'Teacher/Staff' }).count()).toBe(0)
})

test('a visitor without a school asks for a demonstration', async () => {
  const page = await visit(undefined, phone, '/aboutorbilane')
  await press(page, 'Request Demo')
  const said = { Name: 'Mira Rao', 'Mobile No': '5550123', 'Email Id': 'mira@school.example', Message: 'Show us.' }
  for (const [label, text] of Object.entries(said)) await page.getByRole('textbox', { name: label }).fill(text)
  // The box starts out checked, and a person has to clear it.
  await page.getByLabel('Uncheck if you are human').uncheck()
  await press(page, 'Send')
  await read(page, 'Thank you for contacting us.')
  // The message may arrive after the page says thanks, hence the poll. As text, the name is found
  // in whichever field it stands.
  await expect.poll(() => JSON.stringify(school.sentTo('support@orbilane.example'))).toContain('Mira Rao')
})
