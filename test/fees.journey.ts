/*
 * Takes money, uniforms and stock through the whole school: families pay or order, the office and
 * the tailor answer, and reports must agree. Nearly every test reads the outstanding amount first
 * and then checks differences from it, because the sample account already owes something. Helpers
 * bring a page to Diya's account or to the desk, and socket clients set the gateway and look up
 * ids. Some tests stop the server in the middle of a payment to see that it is booked exactly
 * once.
 */
import { readFileSync } from 'node:fs'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { addDays, dayOf, today } from '../contract/days.ts'
import { sampleYear } from '../server/sample/year.ts'
import { connectTo } from './client.ts'
import { choose, press, sees, updateApplication, way } from './hands.ts'
import { desk, drop, journey, pasteRows, phone } from './school.ts'

const { school, visit } = journey()

/**
 * Finds the label by its exact text, so “Outstanding” doesn't match “Total Fee Outstanding”, and
 * reads the value next to it. Commas are dropped before the conversion: “1,23,400” becomes 123400.
 */
const figure = async (page: Page, label: string) =>
  Number((await page.locator(`dt:text-is("${label}") + dd`).innerText()).replaceAll(',', ''))
const owed = (page: Page) => figure(page, 'Total Fee Outstanding')

/**
 * Fills the last dialog in the page, which is the one on top when several are open, and confirms
 * with Enter.
 */
async function answer(page: Page, text: string) {
  await page.getByRole('dialog').last().locator('input').fill(text)
  await page.keyboard.press('Enter')
}

/**
 * Worked out by the same function that the sample data has, so the tests name the year for which
 * the school has accounts.
 */
const { year, yearStart } = sampleYear()

/**
 * Closes the connection whether the work succeeds or throws, and passes its result on.
 */
async function asPrincipal<T>(work: (client: Awaited<ReturnType<typeof connectTo>>) => Promise<T>) {
  const client = await connectTo(school, 'principal')
  return work(client).finally(client.close)
}

/**
 * Stores the gateway's name in the school's record, so it has to be done before the account is
 * opened for paying.
 */
const useGateway = (pcloudsecret: string) =>
  asPrincipal(client => client.write('school', { update: 'GRN', change: { set: { pcloudsecret } } }))

/**
 * Looks the id up by the child's name, so the tests don't depend on how ids are made or on the
 * year in them.
 */
async function homeOfDiya(viewport = phone) {
  const id = await asPrincipal(async client => {
    await client.subscribe('studentshortlist')
    return [...client.documents.values()].find(each => each.studentName === 'Diya Krishnan')!._id
  })
  return visit('parent', viewport, `/stdHome/${id}`)
}

const openAccount = (page: Page) =>
  page
    .getByRole('article', { name: `Year:${year}` })
    .getByRole('link')
    .click()

async function accountOfDiya(viewport = phone) {
  const page = await homeOfDiya(viewport)
  await page.getByRole('link', { name: /Fees/ }).click()
  await openAccount(page)
  return page
}

/**
 * Chooses one item with a part of what it owes, and goes on to the gateway. The button's text has
 * to speak of one selected item, which shows that the amount was accepted. What the gateway then
 * does is left to the caller.
 */
async function setOut(page: Page, amount: string, item = 'Tuition Fee Quarter 4') {
  await page.getByRole('listitem', { name: item }).getByRole('button').click()
  await answer(page, amount)
  await press(page, /^Pay now\(You selected 1/)
  await press(page, 'OK Pay Now')
}

async function deskOfDiya() {
  const page = await visit('finance', desk, '/feemgmt')
  await page.getByLabel('Select Year').selectOption(year)
  await choose(page, 'Select Student', 'Diya Krishnan')
  return page
}

test('a parent pays at the checkout; the desk sees it, takes cash and deletes that with a reason', async () => {
  const [parent, office] = [await accountOfDiya(desk), await deskOfDiya()]
  // All later amounts are measured against this: less 99.5 after the online payment, less 1599.5
  // with the cash, and less 99.5 again once the cash is deleted.
  const before = await owed(parent)
  await setOut(parent, '99.5', 'Library fine')
  await press(parent, 'Fail')
  await sees(parent, 'The payment failed at the gateway. (Error 2)')
  // After the failure the selection is still there, so paying again needs no new amount.
  await press(parent, 'OK Pay Now')
  await parent.getByRole('dialog', { name: 'Trial gateway' }).getByRole('button', { name: 'Pay' }).click()
  await sees(parent, 'Fee has been updated')
  await sees(parent, '99.50 was paid today for Diya Krishnan')
  await expect.poll(() => owed(parent)).toBe(before - 99.5)
  // The desk's page was opened before the payment and isn't reloaded, so the amount must change on
  // it by itself.
  await expect.poll(() => figure(office, 'Outstanding')).toBe(before - 99.5)

  // Waiting for the window starts before the press, as a popup that opens at once would otherwise
  // be missed.
  const [receipt] = await Promise.all([parent.waitForEvent('popup'), press(parent, 'View')])
  await receipt.getByRole('row', { name: 'Library fine 99.5' }).waitFor()
  await sees(receipt, 'Mode of Payment : Razorpay')

  await office
    .getByRole('row', { name: 'Tuition Fee Quarter 3' })
    .getByRole('button', { name: 'Select to Pay' })
    .click()
  // More than the item owes is refused and the question stays open, so the next answer goes into
  // the same dialog.
  await answer(office, '99,000')
  await sees(office, /Only .* is outstanding/)
  await answer(office, '1,500')
  await press(office, /^Pay now\(You selected 1/)
  await office.getByLabel('Options').selectOption('Cash')
  for (const [amount, said] of [
    ['1400', 'Amount does not match'],
    ['1500', 'Fee has been updated'],
  ] as const) {
    await office.getByLabel(/^Amount/).fill(amount)
    await press(office, 'Add')
    await sees(office, said)
  }
  await expect.poll(() => owed(parent)).toBe(before - 1599.5)
  await press(office, /^Delete payment/)
  await answer(office, 'Counted twice')
  await sees(office, 'payment item has been deleted.')
  await expect.poll(() => owed(parent)).toBe(before - 99.5)

  await office.goto(`${school.address}/feeRep`)
  await press(office, 'Payment List Datewise Report')
  await press(office, 'OK')
  // A deleted payment isn't gone from the report: it stands there with its reason, and the failed
  // attempt is listed as well.
  await office.getByRole('row', { name: /Diya Krishnan.*1,500.*Dinesh Agarwal Counted twice/ }).waitFor()
  await office.getByRole('row', { name: /Diya Krishnan.*99.50.*failed at the gateway/ }).waitFor()
})

test('an instalment of a new template, added at the desk, is owed by the family, and counts for other fees once it is paid and called off', async () => {
  const principal = await visit('principal', phone, '/feetemplate')
  await press(principal, 'Add Fee Template')
  const form = principal.getByRole('dialog', { name: 'Create Fee Template' })
  await form.getByRole('button', { name: /^Add/ }).click()
  // Thirty days, counting both ends. The same span serves for validity and window.
  const [from, to] = [dayOf(yearStart), addDays(yearStart, 29)]
  // The keys are the labels of the form's fields, spelt as they stand there, and the loop below
  // fills each field by its label.
  const entries = {
    code: 'SWIM',
    Description: 'Swimming',
    Title: 'Pool',
    'Unique Id': 'P',
    'Each Payment': '750.50',
    'validity Start': from,
    'validity End': to,
    'Window Start': from,
    'Window End': to,
  }
  for (const [label, value] of Object.entries(entries)) await form.getByLabel(label).fill(value)
  await form.getByLabel('School Year').selectOption(year)
  // The total follows, for as long as nobody gives it an amount of its own.
  await expect.poll(() => form.getByLabel('Total Payment').inputValue()).toBe('750.5')
  await press(principal, 'Insert')
  await sees(principal, 'Your Fee Template has been inserted')

  const [parent, office] = [await accountOfDiya(), await deskOfDiya()]
  const before = await owed(parent)
  await press(office, 'Add/Adhoc Fee')
  await office.getByLabel('Options').selectOption('Defined')
  await choose(office, 'Fee Template', 'Swimming')
  await choose(office, 'Select Fee Items', 'Pool')
  await press(office, 'Add')
  // The template alone changes nobody's account; the debt appears when the desk adds the
  // instalment for this child.
  await expect.poll(() => owed(parent)).toBe(before + 750.5)

  await press(office, 'Close')
  await office.getByRole('row', { name: 'Pool' }).getByRole('button', { name: 'Select to Pay' }).click()
  await answer(office, '750.50')
  await press(office, /^Pay now\(You selected 1/)
  await office.getByLabel('Options').selectOption('Cash')
  await office.getByLabel(/^Amount/).fill('750.50')
  await press(office, 'Add')
  // The item goes, but the money paid for it stays. The debt went from `before` up by 750.5 with
  // the instalment, back to `before` with the cash, and now falls to `before - 750.5`, because the
  // payment covers other fees.
  await press(office, 'Delete Pool')
  await answer(office, 'The pool leaks')
  await sees(parent, '750.50 more was paid for it than is owed.')
  await sees(parent, '750.50 of it is covered by a discount or a credit.')
  expect(await owed(parent)).toBe(before - 750.5)

  // Whoever looks for the debt in the next year is led to it.
  await press(office, 'OK')
  // With a `year` of 2025 this chooses 2026, where the child has no fees yet, and the button below
  // leads back to 2025.
  await office.getByLabel('Select Year').selectOption(`${Number(year) + 1}`)
  await sees(office, 'No Fee Details')
  await press(office, new RegExp(`^Outstanding for ${year}: `))
  await sees(office, 'Fee Paid')
})

test('a server that is killed between payment and booking books once when it is back', async () => {
  const page = await accountOfDiya(desk)
  const before = await owed(page)
  // The payment itself goes through, but the school is killed before the browser gets the answer.
  // So the page knows of a payment that it can't report, and the school has to book it after the
  // restart.
  await page.route('**/trialGateway/pay', async route => {
    const response = await route.fetch()
    await school.kill()
    await route.fulfill({ response })
  })
  await setOut(page, '250')
  await page.getByRole('dialog', { name: 'Trial gateway' }).getByRole('button', { name: 'Pay' }).click()
  await sees(page, 'is being confirmed with the school')
  // While the outcome is open the button is locked, so the family can't pay a second time.
  expect(await page.getByRole('button', { name: 'OK Pay Now' }).isDisabled()).toBe(true)
  await school.start()
  await sees(page, 'Fee has been updated')
  // A difference of exactly 250 shows that it was booked, and not twice.
  await expect.poll(() => owed(page)).toBe(before - 250)
})

test('a payment of which the school has not heard when the page closes is not called unsent: the school finds it', async () => {
  const page = await accountOfDiya(desk)
  const before = await owed(page)
  await page.route('**/trialGateway/pay', async route => {
    const response = await route.fetch()
    // Paused before the browser hears of the payment, so the page's report stays unanswered. The
    // school is killed and started only while the page is being dropped.
    school.pause()
    await route.fulfill({ response })
  })
  await setOut(page, '30')
  await page.getByRole('dialog', { name: 'Trial gateway' }).getByRole('button', { name: 'Pay' }).click()
  await sees(page, 'is being confirmed with the school')
  const next = await drop(page, async () => {
    await school.kill()
    await school.start()
  })
  // Nobody reports the payment again on the new page, so the booking has to come from the school's
  // own search.
  await sees(next, 'Fee has been updated')
  await expect.poll(() => owed(next)).toBe(before - 30)
  // A page asks for so long what became of a press.
  await next.waitForTimeout(5000)
  // Checked after the wait, because the wrong notice could still have come during those five
  // seconds.
  expect(await next.getByText('This was not sent').count()).toBe(0)
})

// Both gateways go through the same steps, in which one order is opened again and again. Addresses
// that merely claim an outcome book nothing, a cancelled order can still be paid, and a paid one
// can't be paid again.
test.each(['CCAVENUE', 'BILLDESK'])(
  '%s: only a payment of the order’s amount is booked, however the browser comes back',
  async gateway => {
    await useGateway(gateway)
    const page = await accountOfDiya()
    const before = await owed(page)
    await setOut(page, '120.25')
    await page.waitForURL(/stdfeechkout/)
    const handOff = page.url()
    // The order's number is needed to build the return addresses below, which speak of this very
    // order.
    const ref = await page.locator('[name=order_id]').inputValue()

    // An address with the right amount and order but without the gateway's own message isn't
    // enough for a booking.
    await page.goto(`${school.address}/stdfeechkoutredirect?amt=120.25&ref=${ref}`)
    await sees(page, 'This payment could not be confirmed')
    // The amount and the reason in this address are invented. The page must not repeat the reason,
    // as anybody could put a text there.
    await page.goto(`${school.address}/stdfeechkoutredirectfailbill?order=${ref}&amt=5&err=Pay%20elsewhere`)
    await sees(page, 'Nothing was booked.')
    expect(await page.getByText('Pay elsewhere').count()).toBe(0)
    // Whoever gets the address from somebody else reads whose fees it pays.
    const stranger = await visit('parent2', phone, new URL(handOff).pathname + new URL(handOff).search)
    await sees(stranger, /^Diya/)
    await press(stranger, 'PayNow')
    await sees(stranger, /has ordered this, and it pays the fees of Diya/)
    await press(stranger, 'Cancel')
    // The amount comes from the order and not from the address: with 1.25 in the address the page
    // still says 120.25.
    await page.goto(handOff.replace('120.25', '1.25'))
    expect(await page.getByLabel('Amount').inputValue()).toBe('120.25')
    // The order matters: cancelling first leaves the order open, so the same address can be paid
    // in the second round.
    for (const [button, said] of [
      ['Cancel', 'The payment was cancelled.'],
      ['Pay', `Payment successfully done for Amount 120.25 Reference: ${ref}`],
    ] as const) {
      await page.goto(handOff)
      await press(page, 'PayNow')
      await press(page, button)
      await sees(page, said)
    }
    await page.goto(handOff)
    await sees(page, 'This order has been paid.')
    await page.goBack()
    await page.getByRole('link', { name: 'to see Receipt' }).click()
    await openAccount(page)
    // After all these returns and attempts, the order has been booked one single time.
    expect(await owed(page)).toBe(before - 120.25)
  },
)

test('a finger that scrolls the page moves no slider, and one that pushes it does', async () => {
  const parent = await homeOfDiya()
  // Real touch events are sent through the browser's debugging protocol, since the test needs a
  // finger that moves in small steps and not a click.
  const touch = await parent.context().newCDPSession(parent)
  await touch.send('Emulation.setTouchEmulationEnabled', { enabled: true })
  await parent.getByRole('link', { name: /Uniform/ }).click()
  const waist = parent.getByRole('slider', { name: /^Waist/ })
  const before = await waist.inputValue()
  async function swipe(x: number, y: number) {
    const { x: left, y: top, width } = (await waist.boundingBox())!
    // Starts at four fifths of the slider's width, away from its ends: at `left` 10 and width 200
    // that is x = 170. The box is read anew for each swipe, as the page may have scrolled.
    const from = { x: left + 0.8 * width, y: top + 5 }
    await touch.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [from] })
    // Ten small moves let the page judge the direction on the way, as with a real finger. A swipe
    // of -150 goes up 15 pixels at a time.
    for (let step = 1; step <= 10; step++) {
      const touchPoints = [{ x: from.x + (step * x) / 10, y: from.y + (step * y) / 10 }]
      await touch.send('Input.dispatchTouchEvent', { type: 'touchMove', touchPoints })
    }
    await touch.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  }
  await waist.scrollIntoViewIfNeeded()
  // Almost straight up, with 4 pixels of drift sideways, as a thumb that scrolls would do.
  await swipe(4, -150)
  expect(await waist.inputValue()).toBe(before)
  // Each poll pushes again and then reads the value, so a push that came too early doesn't decide
  // the test.
  const pushed = async () => {
    await swipe(-60, 3)
    return Number(await waist.inputValue())
  }
  await expect.poll(pushed).toBeGreaterThan(40)
  const after = await waist.inputValue()
  // Nor does a touch that stops the page.
  await parent.evaluate(() => addEventListener('pointerdown', () => dispatchEvent(new Event('scroll')), true))
  // A touch that doesn't move. The listener above fires a scroll event with every touch, so the
  // page takes this one for a finger that halts its scrolling.
  await swipe(0, 0)
  expect(await waist.inputValue()).toBe(after)
})

test('a family gives measurements and orders a uniform; the tailor hands it over', async () => {
  const parent = await homeOfDiya()
  await parent.getByRole('link', { name: /Uniform/ }).click()
  await parent.getByRole('slider', { name: /^Chest/ }).fill('77')
  await parent.getByRole('slider', { name: /^Outside Leg/ }).fill('112')
  await press(parent, 'Update Measurement')
  await sees(parent, 'updated measurement')
  await parent.getByRole('tab', { name: 'Order' }).click()
  await press(parent, 'Add Entry')
  await choose(parent, 'Dress Id', 'SKIRT')
  await parent.getByLabel(/^Size/).selectOption('26')
  await parent.getByLabel('Numbers Requested').selectOption('2')
  await press(parent, 'Add Entry')
  await sees(parent, 'Updated.')
  await press(parent, 'Close')

  const tailor = await visit('tailor', desk, '/dressmgmt')
  await choose(tailor, 'Select Student', 'Diya Krishnan')
  await tailor.getByRole('row', { name: 'SKIRT' }).getByRole('button', { name: 'Delivered' }).click()
  await press(tailor, 'OK')
  // The family's page isn't reloaded, so the delivery has to reach it by itself.
  await parent.getByRole('article', { name: 'Green skirt' }).getByText('Given').waitFor()
  await tailor.goto(`${school.address}/measuremgmt`)
  await choose(tailor, 'Select Class', '2 - A')
  await tailor
    .getByRole('row', { name: /Diya Krishnan.*chest:77/ })
    .getByRole('button', { name: 'Update' })
    .click()
  // The stored 77 is in centimetres, and 77 / 2.54 = 30.31, shown as 30.3 inches.
  await tailor.getByText('( 77cm or 30.3in )').waitFor()
  await tailor.goto(`${school.address}/measurerep`)
  await press(tailor, 'Studentwise Report')
  await tailor.getByRole('row', { name: /Diya Krishnan.* 77 / }).waitFor()
  // On a phone the columns on the right can be reached.
  await tailor.setViewportSize(phone)
  const report = tailor.getByRole('region', { name: 'Report', exact: true })
  // The content is more than twice as wide as the box around it, so the report must be scrolled
  // inside the box.
  await expect.poll(() => report.evaluate(box => box.scrollWidth > 2 * box.clientWidth)).toBe(true)
})

test('a pack is issued to a student once', async () => {
  const page = await visit('inventory', desk, '/invOut')
  await choose(page, 'Select Pack', 'JUNIOR')
  await press(page, 'Add Selected Pack')
  await sees(page, 'Total Value: 344.75')
  await press(page, 'Complete Transaction')
  // The transaction is refused without a student, but the pack stays selected and can be completed
  // below.
  await sees(page, 'student or date not selected')
  await choose(page, 'Select Student', 'Diya Krishnan')
  await page.getByLabel('Select Date').fill(dayOf(yearStart))
  // The first press issues the pack and empties the selection, so the second finds nothing to
  // issue. A double click therefore can't hand it out twice.
  for (const said of ['Issued to Diya Krishnan', 'No items are selected.']) {
    await press(page, 'Complete Transaction')
    await sees(page, said)
  }
  await page.goto(`${school.address}/invMasterReport`)
  await press(page, 'Run Report')
  await press(page, 'Yes, do it!')
  // The stock adds up in the row: 800 less the 10 that were issued leaves 790.
  await page.getByRole('row', { name: /NOTEBOOK.* 800 10 790 / }).waitFor()
})

test('where a school takes no online payments it says so, and a report isn’t answered with an earlier payment', async () => {
  await useGateway('')
  const page = await accountOfDiya()
  await page.getByRole('listitem', { name: 'Tuition Fee Quarter 4' }).getByRole('button').click()
  await answer(page, '10')
  await press(page, /^Pay now\(You selected 1/)
  await sees(page, 'The school takes no online payments.')
  expect(await page.getByRole('button', { name: 'OK Pay Now' }).count()).toBe(0)
  await page.getByRole('textbox').fill('Paid by NEFT')
  await press(page, 'Send Request!')
  await press(page, 'OK')
  // After the request has been sent, the page must say that nothing is selected, and not show the
  // result of some payment made before.
  await sees(page, 'Nothing is selected for payment.')
})

test('a fine pasted into the sheet is owed, and the downloaded report adds up', async () => {
  const parent = await accountOfDiya()
  const before = await owed(parent)
  // Takes the middle part of the id at the end of the path: `GRN-S1002-2025` gives `S1002`, the
  // form in which sheet and report name a student.
  const studentID = new URL(parent.url()).pathname.match(/GRN-(\w+)-\d+$/)![1]
  const office = await visit('finance', desk, '/inputdata/11')
  await pasteRows(office, `I|${year}|${studentID}|||Broken window|${addDays(today(), 5)}|1,250.50`)
  await office.getByRole('cell', { name: 'Broken window' }).waitFor()
  await updateApplication(office)
  await expect.poll(() => owed(parent)).toBe(before + 1250.5)

  // Of another amount it is another fine.
  await pasteRows(office, `I|${year}|${studentID}|||Broken window|${addDays(today(), 5)}|1,000`)
  // Pressed by hand instead of through the helper, because the test reads what the dialog
  // announces before it stores anything.
  await press(office, 'Update Application')
  await sees(office.getByRole('dialog'), /^1 new row: Diya Krishnan/)
  await sees(office.getByRole('dialog'), `Diya Krishnan owes 1,000 more for ${year}.`)
  await press(office.getByRole('dialog'), 'Store')
  // Both fines are owed: 1,250.50 and 1,000 make 2,250.50. The second didn't replace the first,
  // though only the amount differs.
  await expect.poll(() => owed(parent)).toBe(before + 2250.5)

  await office.goto(`${school.address}/feeRep`)
  await press(office, 'Studentwise Report')
  await office.getByRole('dialog').getByRole('combobox').selectOption(year)
  await press(office, 'OK')
  const [file] = await Promise.all([office.waitForEvent('download'), press(office, 'Download')])
  expect(file.suggestedFilename()).toBe(`Studentwise-Fee-Report-${year}.csv`)
  // The first line is skipped, the second holds the column names, and the rest are students with
  // the total at the end. Splitting at commas relies on no cell containing one.
  const [, heads, ...rows] = readFileSync(await file.path(), 'utf8')
    .trim()
    .split('\r\n')
    .map(row => row.split(','))
  // Counts in whole hundredths, so that adding up many rows leaves no rounding remainder. The
  // column is found by its name, wherever it stands.
  const outstanding = (row: string[]) => Math.round(100 * Number(row[heads!.indexOf('Outstanding')]))
  expect(outstanding(rows.find(row => row[0] === studentID)!)).toBe(100 * (before + 2250.5))
  // All rows but the last must add up to the last one, which is the total.
  expect(rows.slice(0, -1).reduce((sum, row) => sum + outstanding(row), 0)).toBe(outstanding(rows.at(-1)!))
})

test('a route’s page states what is open on the child’s account, and to others what each stop costs', async () => {
  const parent = await accountOfDiya()
  const fares = parent.getByRole('listitem', { name: /^Transport Fee/ })
  await fares.first().waitFor()
  const open = (await fares.allInnerTexts()).map(text => text.match(/Outstanding to Pay\s+([\d,.]+)/)![1]!)
  // Written with Indian grouping to match the page: 123400 becomes “1,23,400”. The commas read
  // from the items are removed first, as `Number` can't read them.
  const sum = open.reduce((sum, each) => sum + Number(each.replaceAll(',', '')), 0).toLocaleString('en-IN')
  const office = await visit('principal', desk)
  // Both go to the same address; what they read there differs, because only the parent has a
  // child's account behind it.
  for (const page of [parent, office]) {
    await page.goto(`${school.address}/clsHome/GRN-${year}-Route1`)
    await way(page.locator('[data-screen=clsHome]'), '/clsInfo').click()
    await page.getByRole('tab', { name: 'BusRoute Info' }).click()
  }
  await sees(parent, `You can pay full payment of ${sum} immediately`)
  await sees(office, /each month costs what the stop does: Lake Gate 1200/)
})

test('another fee for a class is stored once the office has read who owes how much more', async () => {
  const page = await visit('principal', desk, `/classupdate?class=GRN-${sampleYear().year}-5-A`)
  await choose(page, 'Fee Template', 'SENIOR')
  await press(page, 'Save')
  // The office has to say from when the change holds before it learns what it would cost the
  // families.
  await page.getByRole('radio', { name: /^It is so from now on/ }).check()
  await press(page, 'OK')
  await sees(page.getByRole('dialog'), /and \d+ others owe [\d,]+ more for \d{4}/)
  await press(page, 'Store')
  await sees(page, 'updated')
})

test('a price that a colleague has stored while a question stood open is not written over', async () => {
  // Stops right after Save, with the question still open, so that two people can be in the middle
  // of a change at the same time.
  const raise = async (quarter: number, price: string) => {
    const page = await visit('principal', desk, '/feetemplate')
    await choose(page, 'Fee Template', 'Classes 6 to 10')
    await press(page, new RegExp(`Quarter ${quarter}`))
    await page.getByLabel('Each Payment').last().fill(price)
    await press(page, 'Save')
    return page
  }
  const page = await raise(1, '15600')
  await page.getByRole('radio', { name: /^It is so from now on/ }).check()
  const colleague = await raise(4, '15700')
  await press(colleague, 'Store')
  await sees(colleague, 'Your Fee Template has been updated')
  // The colleague changed quarter 4 and this page quarter 1, yet the answer is refused, because
  // both belong to the same template and this page still holds its old state.
  await press(page, 'OK')
  await sees(page, 'Somebody else has just changed this')
})

test('a price is raised for who owes it from then on, and “Recalc Fee All” finds nothing to do', async () => {
  const page = await visit('principal', desk, '/feetemplate')
  await choose(page, 'Fee Template', 'Classes 1 to 5')
  await press(page, /Quarter 4/)
  await page.getByLabel('Each Payment').last().fill('12500')
  await press(page, 'Save')
  await sees(page.getByRole('dialog'), /and \d+ others owe [\d,]+ more for \d{4}/)
  // Going back stores nothing and keeps the new price in the form, so Save asks again without it
  // being typed a second time.
  await press(page, 'Back')
  await press(page, 'Save')
  await press(page, 'Store')
  await sees(page, 'Your Fee Template has been updated')

  await page.goto(`${school.address}/mfee`)
  await press(page, /Recalc/)
  await press(page, 'Start')
  await sees(page, 'Fee List recreated for all students')
})
