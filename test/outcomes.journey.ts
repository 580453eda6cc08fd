/*
 * Checks in a browser what people are told, and what is kept, when a message, a save or a question
 * doesn't run straight through. The first tests hold uploads back by intercepting their requests,
 * then leave or turn the page and let the files go. Later ones look at forms after a save, at
 * questions before something is dropped, and at the place of toasts on a small screen.
 * `beginMessage` and `reviewOfIshaan` bring a page to a common starting point, and the tests share
 * one school.
 */
import type { Page, Route } from 'playwright-core'
import { expect, test } from 'vitest'
import { sampleYear } from '../server/sample/year.ts'
import { connectTo } from './client.ts'
import { button, panel, press, sees, tab, told } from './hands.ts'
import { desk, journey, open, phone, turned } from './school.ts'

const { school, visit } = journey()

const fifth = `/clsHome/GRN-${sampleYear().year}-5-A`
/**
 * The name goes into the selector without quotes, so it must be a plain word.
 */
const screen = (page: Page, name: string) => page.locator(`[data-screen=${name}]`)

/** On a teacher's phone, a message to class 5 A that has its subject. */
async function beginMessage() {
  const page = await visit('teacher', phone)
  await press(page, 'Write Message')
  await page.getByRole('button', { name: 'Class 5 A' }).first().click()
  await page.getByLabel('Message for').selectOption('Class')
  await page.getByLabel('Subject').fill('Museum')
  return page
}

// Both rows share the steps and differ in the file input: the list of attachments, or the one
// inside the text editor.
test.each([
  ['among its files', 'input[type=file][multiple]'],
  ['in its text', '.rich-input input[type=file]'],
])('a message that is left while a photo %s is on its way goes out with it', async (_, input) => {
  const page = await beginMessage()
  await page.getByRole('textbox', { name: 'Message' }).fill('Here it is.')
  const underway: Route[] = []
  // A request that is put on the list and neither continued nor answered stays open, which keeps
  // the upload on its way until the test continues it. `void` drops the number that `push`
  // returns.
  await page.route('**/files/**', route => void underway.push(route))
  await page.locator(input).setInputFiles('app/public/star.png')
  await expect.poll(() => underway.length).toBe(1)
  await press(page, 'Send')
  await sees(page, 'Waiting for the files')
  await page.goBack()
  await screen(page, 'schlHome').waitFor()
  // Let go only after the home screen is there, so the message has to finish without its form.
  await underway[0]!.continue()
  await sees(page, 'Message has been posted')
  const teacher = await connectTo(school, 'teacher')
  await teacher.subscribe('messagesApproveNew')
  const sent = [...teacher.documents.values()].filter(each => each.msgSubject === 'Museum')
  // `JSON.stringify` writes line breaks as escapes, so the pattern can reach from the text to the
  // file name, which must come later in the same string.
  expect(JSON.stringify(sent)).toMatch(/Here it is.*star\.png/)
  // Both rows send the subject "Museum". A message left over from the first would let the second
  // pass without having sent its own.
  for (const { _id } of sent) await teacher.call('msgdel1', { id: _id })
  teacher.close()
})

test('turning the phone leaves a message that waits for its photo on its way', async () => {
  const page = await beginMessage()
  await page.getByRole('textbox', { name: 'Message' }).fill('Here it is.')
  // Takes the resolver out of the promise, so that the test decides when the upload may continue.
  // The empty function only fills the variable until then.
  let arrive = () => {}
  const arrival = new Promise<void>(resolve => (arrive = resolve))
  await page.route('**/files/**', route => arrival.then(() => route.continue()))
  await page.locator('input[type=file][multiple]').setInputFiles('app/public/star.png')
  await press(page, 'Send')
  await sees(page, 'Waiting for the files')
  // The turn comes between the press and the arrival. Waiting for the home screen makes sure that
  // the new layout stands before the photo is let through.
  await page.setViewportSize(turned)
  await screen(page, 'schlHome').waitFor()
  arrive()
  await sees(page, 'Message has been posted')
})

test('a file that is unfit stops the message, wherever it stands in the row, and is named', async () => {
  const page = await beginMessage()
  await page.getByRole('textbox', { name: 'Message' }).fill('See the plan.')
  const file = (name: string, text: string) => ({ name, mimeType: 'text/plain', buffer: Buffer.from(text) })
  // The fit file stands first and the empty one, with 0 bytes, second, so a check of the first
  // file alone would let the message out.
  await page.locator('input[type=file][multiple]').setInputFiles([file('plan.txt', 'At ten'), file('list.txt', '')])
  // The second press shows that the refusal holds and isn't used up by the first.
  for (const _ of ['at once', 'and later']) {
    await press(page, 'Send')
    await told(page, 'list.txt is empty')
  }
  await press(page, 'Cancel list.txt')
  await press(page, 'Send')
  await sees(page, 'Message has been posted')
})

/**
 * Stores a new review and closes the panel, so a caller starts from the list with at least one
 * review to edit or delete. Each call adds another record.
 */
async function reviewOfIshaan() {
  const page = await visit('teacher', desk, fifth)
  await page.getByRole('link', { name: /^Write Reviews/ }).click()
  await press(page, 'Add')
  await page.getByRole('combobox', { name: 'Student', exact: true }).selectOption('GRN-S1001')
  await page.getByLabel('Subject ID').selectOption('MAT')
  await page.getByRole('textbox', { name: 'Review Notes' }).fill('Seems tired lately.')
  await page.getByLabel('Sharing of Review').selectOption('1')
  await press(page, 'Insert')
  await told(page, 'Record has been posted')
  await press(page, 'Close')
  return { page, ishaan: page.getByRole('region', { name: 'Ishaan Krishnan' }) }
}

test('after a save a form shows what is stored, and Back takes a question away', async () => {
  const { page, ishaan } = await reviewOfIshaan()
  await button(ishaan, 'Edit').first().click()
  const type = panel(page).getByLabel('Review type')
  const stars = (count: number) => panel(page).getByRole('radio', { name: `${count} of 5 stars` })
  await type.selectOption('Positive')
  // Four stars are stored first, so that there is something for the negative review to lose.
  await stars(4).check()
  await press(page, 'Update')
  await told(page, 'Record has been posted')
  // The school takes the stars from a negative review.
  await type.selectOption('Negative')
  await press(page, 'Update')
  await told(page, 'Record has been posted')
  await type.selectOption('Positive')
  // Back on "Positive", the form must show no stars. Had it kept its own entries instead of what
  // was stored, the 4 would show again.
  await expect.poll(() => stars(0).isChecked()).toBe(true)
  await press(page, 'Close')

  await button(ishaan, 'Delete').first().click()
  await button(page, 'Yes, delete it!').waitFor()
  // Back has to take away the question only; the region awaited afterwards shows that the page
  // beneath is still there.
  await page.goBack()
  await button(page, 'Yes, delete it!').waitFor({ state: 'detached' })
  await ishaan.waitFor()
})

test('the nurse is asked before an event goes on without what she typed', async () => {
  const page = await visit('nurse', desk, '/infirmmain')
  await button(page, 'Edit').first().click()
  const medicine = page.getByRole('textbox', { name: 'Medicine Given' })
  await medicine.fill('Paracetamol 250 mg')
  await button(page, 'Release').first().click()
  await press(page, 'Cancel')
  // Read as text content, because this text box is not an input with a value. Cancel must leave
  // the words in it.
  expect(await medicine.textContent()).toBe('Paracetamol 250 mg')
  await press(page, 'Update')
  await told(page, 'Updated.')
  // With the medicine saved, Release asks once more, and this time a yes lets the event go on.
  await button(page, 'Release').first().click()
  await press(page, 'Yes, do it!')
  await sees(page, 'Record has been sent.')
})

test('the school’s options are saved together, whichever tab they stand on', async () => {
  const page = await visit('principal', phone, '/school11')
  const [site, tags] = [page.getByLabel(/facebook/i), page.getByLabel('Tag Company URL')]
  await tab(page, 'Website')
  // Left unsaved when the tab changes. The single Update under "Tags" has to store this address
  // too.
  await site.fill('https://friends.example/grn')
  await tab(page, 'Tags')
  await tags.fill('https://tags.example')
  await press(page, 'Update')
  await told(page, 'Record updated')
  await page.reload()
  expect(await tags.inputValue()).toBe('https://tags.example')
  await tab(page, 'Website')
  expect(await site.inputValue()).toBe('https://friends.example/grn')
})

test('"Close" under a message that waits asks before it drops what was entered', async () => {
  const page = await visit('principal', desk, '/approveMsg')
  await button(page, 'Edit').first().click()
  const dialog = page.getByRole('dialog')
  await dialog.getByRole('textbox').last().fill('Mine')
  await dialog.getByText('Close', { exact: true }).click()
  await sees(page, 'Discard what you entered?')
})

test('a school’s switches wait for who looks at those of another school, or closes them', async () => {
  const page = await visit('operator', desk, '/adminDash')
  await press(page, 'Options School')
  const choose = (school: string) => page.getByLabel('Select School').selectOption(school)
  // The same locator serves both schools, as it finds whatever switch stands first at the moment.
  const first = page.getByRole('dialog').getByRole('checkbox').first()
  await choose('OWN')
  await first.uncheck()
  await choose('MINI')
  // Waits until the switches of the second school are shown. Its first one is on, which tells it
  // from the one just turned off.
  await expect.poll(() => first.isChecked()).toBe(true)
  await choose('OWN')
  await sees(page, 'What you entered earlier is still here')
  await page.getByRole('dialog').getByText('Close', { exact: true }).click()
  await press(page, 'Options School')
  // No school was chosen again after the dialog was reopened, and still the switch that was turned
  // off has to show.
  expect(await first.isChecked()).toBe(false)
})

test('on a phone a toast covers neither the bars, nor the page, nor a dialog', async () => {
  const page = await visit('principal', { ...phone, height: 560 }, '/teacher')
  // Compares heights only, not left and right. Edges that touch don't count: with a toast from 500
  // to 540, a bar that ends at 500 is free and one that ends at 501 is covered. A selector that
  // matches nothing gives false.
  const covered = (selector: string) =>
    page.evaluate(selector => {
      const toasts = document.querySelector('.toast-area')!.getBoundingClientRect()
      return [...document.querySelectorAll(selector)].some(each => {
        const { top, bottom } = each.getBoundingClientRect()
        return top < toasts.bottom && bottom > toasts.top
      })
    }, selector)
  await page
    .getByRole('button', { name: /^(Add|Create)/ })
    .first()
    .click()
  await press(page, 'Insert')
  // An empty toast area would cover nothing and prove nothing, so a toast has to be there first.
  await page.locator('.toast-area > div > div').waitFor()
  await expect.poll(() => covered('.modal-box'), { timeout: 2000 }).toBe(false)
  await press(page, 'Close')
  await open(page, '/school11')
  await press(page, 'Update')
  await sees(page, 'Record updated')
  await expect.poll(() => covered('.top-bar, .bottom-bar, main'), { timeout: 2000 }).toBe(false)
})
