/*
 * Drives forms in a real browser while the answer to a save is held back, lost, or overtaken by
 * the page or the school going away. A table of forms feeds one long test that sends each of them
 * twice, once with a late answer and once with a lost one, and compares the page with the stored
 * records. The tests after it take single pages through a dropped page, a killed school, a slow
 * upload, an ended sign-in and a clock that jumps. They all work on the one school that `journey`
 * hands out, so whatever a test stores or changes there is still present for the next.
 */
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, describe, expect, test } from 'vitest'
import { addDays, today } from '../contract/days.ts'
import { sampleYear } from '../server/sample/year.ts'
import { connectTo } from './client.ts'
import { fill, press, sees, write } from './hands.ts'
import { desk, drop, journey, open, phone, slowLine } from './school.ts'
import { Records } from './sweep/records.ts'

/** Between a press and its answer lie seconds, in which people go on. */

const { school, visit } = journey()
const { year } = sampleYear()
const fifth = `GRN-${year}-5-A`

/**
 * The reload comes after the line is in place, so the page that a test goes on with has loaded
 * over it from the start. What was open or typed before is gone, so call this first.
 */
async function onSlowLine(page: Page) {
  const line = await slowLine(page)
  await page.reload()
  return line
}

/**
 * The test below runs `open`, then `fill`, then writes to `field` and presses `submit`. After the
 * page was left, `open` runs once more, so it must work from the plain page each time.
 */
interface Form {
  who: string
  path: string
  /** What opens it. A form without is the page itself. */
  open?: (page: Page) => Promise<unknown>
  /** All but the field that is changed while it is on its way. No two records bear the same code. */
  fill?: (within: Page, code: string) => Promise<unknown>
  /**
   * Found by its label; where several elements bear it, the last one is taken.
   */
  field: string
  submit: string
  /** Where it leads once it is saved. */
  next?: string
}

/**
 * Counted from today, so that the dates entered lie ahead on whatever day the tests run.
 */
const inFour = addDays(today(), 4)

/**
 * The key names the test, and its place in the table makes the codes: homework stands third, so it
 * gets LATE2 and LOST2.
 */
const forms: Record<string, Form> = {
  'a department': {
    who: 'principal',
    path: '/schoolDept',
    field: 'Department Description',
    submit: 'Insert',
    open: page => press(page, 'Add Department'),
    fill: (page, code) => fill(page, { 'Department Code': code }),
  },
  'the change of a location': {
    who: 'principal',
    path: '/schoolLoc',
    field: 'Receiver MAC Id',
    submit: 'Update',
    // This changes a record that exists and whose other fields are filled already, so it needs no
    // `fill`.
    open: page => page.getByRole('button', { name: /^Edit/ }).first().click(),
  },
  homework: {
    who: 'teacher',
    path: `/clsHomeWorkCreate?class=${fifth}`,
    field: 'Short Description',
    submit: 'Update',
    next: '/clsHomeWorkList',
    fill: async page => {
      await page.getByLabel('Subject').selectOption('SOC')
      await page.getByLabel('Content Type').fill('Map work')
      await page.getByLabel('Grade Applicable for').selectOption('Grade5')
      await write(page, 'Content', 'Draw three rivers.')
    },
  },
  'class work': {
    who: 'teacher',
    path: `/clsWorklistTeach?class=${fifth}`,
    field: 'Title',
    submit: 'Add Flip Learn',
    open: page => press(page, 'Add'),
    fill: async page => {
      await page.getByLabel('Subject').selectOption('SCI')
      await page.getByLabel('Lesson/Chapter').fill('Weather')
      await page.getByLabel('Grade/Class').selectOption('Grade5')
      await write(page, 'Description', 'Look up at noon.')
      await page.getByLabel('Type').selectOption('EvalY')
      await page.getByLabel('To be done by').fill(`${inFour}T17:00`)
    },
  },
  leave: {
    who: 'parent',
    path: '/stdAttendence?student=GRN-S1001',
    field: 'Enter the reason',
    submit: 'Request Leave',
    open: async page => {
      await page.getByRole('tab', { name: 'Apply' }).click()
      await press(page, 'Apply Leave')
    },
    fill: async (page, code) => {
      const dialog = page.getByRole('dialog')
      // The late request starts in four days and the lost one in five, so the two don't begin on
      // the same day.
      await dialog.getByLabel('Leave Start Date').fill(code.startsWith('LATE') ? inFour : addDays(inFour, 1))
    },
  },
  'a visitor at the gate, in the side panel': {
    who: 'receptionist',
    path: '/gateRec',
    field: 'To Meet',
    submit: 'Insert',
    open: page => press(page, 'Add'),
    fill: async page => {
      for (const name of ['2', 'Others']) await page.getByRole('radio', { name }).check()
      await fill(page, { Information: 'Ola Berg', Contact: '9800000999' })
    },
  },
  'a fee': {
    who: 'finance',
    path: `/feemgmt?student=GRN-S1001`,
    field: 'Description',
    submit: 'Add',
    open: async page => {
      await page.getByLabel('Select Year').selectOption(year)
      await press(page, 'Add/Adhoc Fee')
    },
    fill: async page => {
      await page.getByLabel('Options').selectOption('Adhoc')
      await fill(page.getByRole('dialog'), { 'Pay by': today(), Amount: '500' })
    },
  },
}

/** Waits until the page can be used again. */
const leaveAndReturn = async (page: Page, { open: reopen }: Form) => {
  // A form that is the page itself is left for another address, and Back then returns to it. A
  // form that opens over its page is closed by Back alone. There the old dialog must be gone
  // before `open` runs again, or the steps that follow could find the one that is closing.
  if (!reopen) await open(page, '/setlang').then(() => page.getByLabel('Japanese').waitFor())
  await page.goBack()
  if (reopen) await page.getByRole('dialog').waitFor({ state: 'detached' })
  await reopen?.(page)
}

describe('what is stored is what the person was told', () => {
  let records: Records
  beforeAll(() => {
    records = new Records(school.data)
  })
  afterAll(() => records.close())
  // Counts how often the text occurs, not how many records hold it: cutting at one occurrence
  // gives two pieces, and less one that is 1. `changes` is called for its effect on `all`, as its
  // result is dropped; without it the count could be out of date.
  const countOf = (text: string) => {
    records.changes()
    return JSON.stringify([...records.all.values()]).split(text).length - 1
  }

  test.each(Object.entries(forms))(
    '%s: changed on its way, left, come back to, answered late, and lost',
    async (name, form) => {
      // The code is followed by a space in every text that is counted, so LATE1 would not be found
      // inside LATE10.
      const [late, lost] = ['LATE', 'LOST'].map(fate => `${fate}${Object.keys(forms).indexOf(name)}`) as [
        string,
        string,
      ]
      const page = await visit(form.who, desk, form.path)
      const line = await onSlowLine(page)
      // A locator looks its element up at each use, so this one also finds the field of the form
      // that is opened again later.
      const field = page.getByLabel(form.field).last()
      // The marked field is written last, after whatever `fill` enters, and its text tells the
      // rounds apart: "LATE0 first", then "LOST0 first".
      const begin = async (code: string) => {
        await form.fill?.(page, code)
        await field.fill(`${code} first`)
      }
      await form.open?.(page)
      await begin(late)
      // Held before the press, or the answer could slip through. The press itself still gets to
      // the school: the poll below finds the record stored while the page has no answer yet.
      line.hold()
      await press(page, form.submit)
      await expect.poll(() => countOf(`${late} first`)).toBe(1)
      // Typed after the press, so it is no part of what was sent. From here on the page holds a
      // text that differs from the stored one.
      await field.fill(`${late} second`)
      await leaveAndReturn(page, form)
      await sees(page, 'This is being sent.')
      // Taken before the answer is let through. A form with `next` would lead away after a save,
      // and the comparison below shows that it stays while there is unsaved text.
      const address = page.url()
      expect(await field.inputValue()).toBe(`${late} second`)
      line.release()
      await sees(page, 'not saved yet')
      expect(page.url()).toBe(address)
      expect(await field.inputValue()).toBe(`${late} second`)
      // The first text was stored once, so coming back didn't send it again, and the second was
      // not stored without a press.
      expect([countOf(`${late} first`), countOf(`${late} second`)]).toEqual([1, 0])

      // The second round uses the form as it stands and overwrites "second" with the new code.
      // Nothing is typed after this press, so the save can run to its end.
      await begin(lost)
      line.hold()
      await press(page, form.submit)
      await expect.poll(() => countOf(`${lost} first`)).toBe(1)
      // The school has stored the record, but the answer goes down with the connection. The page
      // has to learn the outcome by itself, and it has when no part of a form is busy any more.
      await line.lose()
      await expect.poll(() => page.locator('form [aria-busy=true]').count()).toBe(0)
      // What follows a save does so only now: the late answer of one form leads nobody away from another.
      if (form.next) await page.waitForURL(`**${form.next}*`)
      // Still one: finding out what became of the save must not store it a second time.
      expect(countOf(`${lost} first`)).toBe(1)
      expect(await page.getByRole('alert').count()).toBe(0)
    },
  )
})

test('marks outlive a page that the phone drops, and go with the sign-out, which asks', async () => {
  const first = await visit('teacher', phone, `/clsAbsence?class=${fifth}`)
  await press(first, 'Take Attendance')
  await press(first, 'Record Attendance')
  // Takes the page as an argument because `drop` puts another page in the place of the first.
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
  // Pressed in the other tab, yet the marks have to disappear from this one too.
  await press(other, 'Discard and sign out')
  await present(page).waitFor({ state: 'detached' })
  expect(
    await page.evaluate(async () => {
      // Reads the browser's own store from within the page. IndexedDB answers by events, which
      // fire only after the running code has ended, so setting `onsuccess` after the call misses
      // nothing.
      const open = indexedDB.open('Entries')
      await new Promise(resolve => (open.onsuccess = resolve))
      const all = open.result.transaction('records').objectStore('records').count()
      return new Promise(resolve => (all.onsuccess = () => resolve(all.result)))
    }),
  ).toBe(0)
})

test('whoever comes back after the page went with a message on its way is told whether that has arrived', async () => {
  const first = await visit('teacher', phone, `/createmsgclsFrmHome?class=${fifth}`)
  const subject = (page: Page) => page.getByLabel('Subject')
  const begin = async (page: Page, text: string) => {
    await page.getByLabel('Message for').selectOption('Class')
    await subject(page).fill(text)
    await write(page, 'Message', 'Bring a hat.')
    await press(page, 'Send')
  }
  const line = await onSlowLine(first)
  await first.getByLabel('Message for').waitFor()
  // Held only when the form is there, since the page itself loads over this line.
  line.hold()
  await begin(first, 'It arrived')
  // Gives the message time to get out before the page goes; only its answer is to be missing.
  await first.waitForTimeout(500)
  const second = await drop(first)
  await sees(second, 'has arrived')
  expect(await second.getByLabel('Message for').inputValue()).toBe('')

  // Now the message itself is to be missing. A paused school doesn't take it in, and the kill ends
  // that school before it could go on, so the one started afterwards knows nothing of it.
  school.pause()
  await begin(second, 'It never left')
  const page = await drop(second, async () => {
    await school.kill()
    await school.start()
  })
  await sees(page, 'This was not sent at')
  await press(page, 'Go there')
  await expect.poll(() => subject(page).inputValue()).toBe('It never left')
})

test('of a page that went with an answer on its way, the next test begins without its marks', async () => {
  const first = await visit('teacher', phone, `/intResultsAdd?class=${fifth}`)
  const line = await onSlowLine(first)
  const mark = (page: Page) => page.locator('[data-row="0"][data-column="4"]')
  await first.getByLabel('Term').selectOption('UT2')
  await fill(first, {
    'Unique Test Identifier': 'Report',
    'Test Description': 'Report',
    'Marks Range': '0-20',
    'Max Marks': '20',
  })
  await first.getByLabel('Subject ID').selectOption('ENG')
  await first.getByLabel('Type of Result Entry').selectOption('Mark')
  await mark(first).click()
  // The line break is typed as the Enter key.
  await first.keyboard.type('11\n')
  line.hold()
  await press(first, 'Save')
  await first.waitForTimeout(500)
  const page = await drop(first)
  await sees(page, 'has arrived')
  // The cell shows the value of an empty test and not the 11 that was typed: what has arrived must
  // not fill the next form.
  await expect.poll(() => mark(page).innerText()).toContain('0.00')
})

test('a photo that was lost with the page is named, and nothing goes out without it', async () => {
  const first = await visit('teacher', phone, `/createmsgclsFrmHome?class=${fifth}`)
  const line = await first.context().newCDPSession(first)
  // At 20,000 bytes a second the film of 3,000,000 bytes needs about 150 seconds, so it is still
  // on its way when the page is dropped. The value -1 leaves the other direction unlimited.
  const slow = { offline: false, latency: 0, downloadThroughput: -1, uploadThroughput: 20_000 }
  await line.send('Network.emulateNetworkConditions', slow)
  await first.getByLabel('Message for').selectOption('Class')
  await first.getByLabel('Subject').fill('With a film')
  await write(first, 'Message', 'Look at this.')
  const film = { name: 'film.mp4', mimeType: 'video/mp4', buffer: Buffer.alloc(3_000_000) }
  await first.locator('input[type=file]').last().setInputFiles(film)
  await first.getByRole('progressbar').waitFor()
  await press(first, 'Send')
  await sees(first, 'Waiting for the files to arrive…')
  // The page speaks to the service by itself every few seconds.
  await first.waitForTimeout(5500)
  const page = await drop(first)
  await sees(page, 'This was not sent at')
  await press(page, 'Go there')
  await sees(page, /film.mp4 has not arrived/)
  // With the film still on the list, Send must refuse. The message goes out only after the film
  // has been taken off.
  await press(page, 'Send')
  await sees(page, /Add film.mp4 again/)
  await press(page, 'Take film.mp4 off the list')
  await press(page, 'Send')
  await sees(page, 'Message has been posted')
})

test('a grid of the diary is busy for whoever comes back to it, and keeps what was typed since', async () => {
  const page = await visit('teacher', desk, `/clsDiary?class=${fifth}`)
  const line = await onSlowLine(page)
  const openScores = () => page.getByRole('tab', { name: 'GK Score' }).click()
  const score = (place: number) => page.locator('main input.input').nth(place)
  await openScores()
  await score(0).fill('7')
  line.hold()
  await press(page, 'Submit')
  // Entered after the press, so the late answer covers the 7 but not this 3, and both must stay in
  // the grid.
  await score(1).fill('3')
  await page.getByRole('tab', { name: 'Teacher' }).click()
  await openScores()
  await page.locator('button[aria-busy=true]', { hasText: 'Submit' }).waitFor()
  line.release()
  await sees(page, 'not saved yet')
  const scores = async () => [await score(0).inputValue(), await score(1).inputValue()]
  expect(await scores()).toEqual(['7', '3'])

  await page.getByRole('tab', { name: 'Teacher' }).click()
  // Typed under another tab and not submitted. The scores sent next do arrive, and that must clear
  // the scores alone, not this comment.
  await page.getByLabel('Comment: Zoya Sheikh').fill('Sang alone.')
  await openScores()
  await score(0).fill('8')
  line.hold()
  await press(page, 'Submit')
  await page.waitForTimeout(500)
  const next = await drop(page)
  await sees(next, 'has arrived')
  await next.getByRole('tab', { name: 'Teacher' }).click()
  await expect.poll(() => next.getByLabel('Comment: Zoya Sheikh').inputValue()).toBe('Sang alone.')
})

test('whom the service signs out is told so, and finds what was typed after signing in again', async () => {
  const page = await visit('teacher', phone, `/createmsgclsFrmHome?class=${fifth}`)
  await page.getByLabel('Message for').selectOption('Class')
  await page.getByLabel('Subject').fill('Half a letter')
  // It is kept within seconds.
  await page.waitForTimeout(2500)
  const [old, next] = ['orbilane', 'another one']
  const elsewhere = await connectTo(school)
  await elsewhere.call('signIn', 'teacher', old)
  // A change of password from a second connection is what ends the sign-in of the open page.
  await elsewhere.call('changePassword', old, next)
  await sees(page, 'Your sign-in has ended')
  await fill(page, { 'Username or email': 'teacher', Password: next })
  await press(page, 'Sign In')
  await expect.poll(() => page.getByLabel('Subject').inputValue()).toBe('Half a letter')
  // Puts the account back as it was found.
  await elsewhere.call('changePassword', next, old)
})

test('a press that could not leave for minutes goes only if it is still meant', async () => {
  const page = await visit('principal', desk, '/schoolDept')
  await press(page, 'Add Department')
  const dialog = page.getByRole('dialog', { name: 'Create Department' })
  await fill(dialog, { 'Department Code': 'TARDY', 'Department Description': 'Late' })
  school.pause()
  await press(dialog, 'Insert')
  // The rules of the record come late too, and saving doesn't wait for them.
  await page.waitForTimeout(2000)
  await school.kill()
  await page.evaluate(() => {
    const now = Date.now
    // Moves the clock of the page on by ten minutes (600,000 ms) instead of waiting. The old
    // function is kept in `now`, or the new one would call itself without end. This happens while
    // the school is down, so the press is already old when the connection returns.
    Date.now = () => now() + 600_000
  })
  await school.start()
  await sees(page, '“Insert” in “Create Department”. Send it now?')
  await press(page, 'Send now')
  await sees(page, 'Updated.')
  await page.getByRole('cell', { name: 'TARDY' }).waitFor()
})
