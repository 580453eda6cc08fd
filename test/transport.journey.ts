/*
 * Plays through the transport side of a school app in real browser pages, from setting up a bus to
 * handing a child over at the stop. The tests share one school, so what an earlier test records is
 * still there later: Tara Menon, added by a parent in one test, is expected among the driver's
 * choices in the next, and their order matters. Pages opened through visit act for the different
 * roles, while a direct client connection reads positions and rides without going through a page.
 * The last group shares a setup that counts rides before and after, to tell whether an unsent
 * boarding reached the server.
 */
import type { Locator, Page } from 'playwright-core'
import { describe, expect, test } from 'vitest'
import { today } from '../contract/days.ts'
import { sampleYear } from '../server/sample/year.ts'
import { connectTo } from './client.ts'
import { choose, press, sees, updateApplication } from './hands.ts'
import { desk, journey, pasteRows, phone, slowLine, turned } from './school.ts'

const { school, visit } = journey()
const { year } = sampleYear()

/**
 * A name given as a string matches any link containing it, whatever the case, so several may fit;
 * first() keeps Playwright from refusing an ambiguous click.
 */
const follow = (within: Page | Locator, name: string | RegExp) => within.getByRole('link', { name }).first().click()

async function fill(page: Page, entries: Record<string, string>) {
  // Labels also match on part of their text and may belong to things other than inputs. Narrowing
  // to input elements leaves one field to fill, and an entry that still fits two fields fails.
  for (const [label, value] of Object.entries(entries))
    await page.getByLabel(label).and(page.locator('input')).fill(value)
}

async function insertAndClose(page: Page) {
  await press(page, 'Insert')
  // The dialog is closed after the message has come, so a following page.goto can't cut off the
  // insert.
  await sees(page, 'Updated.')
  await press(page.getByRole('dialog'), 'Close')
}

async function loadRow(page: Page, row: string) {
  await pasteRows(page, row)
  // The second field of the row is the code to look for: 'U|S9||07:10|14:20|1' gives 'S9'. Its
  // cell must be there before the update is pressed. A row needs that second field, as split
  // yields undefined without it.
  await page.getByRole('cell', { name: row.split('|')[1] }).waitFor()
  await updateApplication(page)
  await sees(page, 'Data Loaded.')
  await page.goBack()
}

// The records build on one another: the vehicle picks device 'Ninth', the route picks vehicle
// 'V9', and the loaded rows refer to stop 'S9'. Moving a step ahead of the one it relies on leaves
// nothing to choose.
test('the office sets up device, vehicle, stop and route, and the new bus is on the map', async () => {
  const page = await visit('transport', desk, '/manageGpsDevice')
  await press(page, 'Add GPS Device')
  await fill(page, { 'Device Code': 'G9', 'Device Name': 'Ninth', IMEI: '909', SIM: '555' })
  await insertAndClose(page)

  await page.goto(`${school.address}/manageVehicles`)
  await press(page, 'Add Vehicle')
  await fill(page, { 'Vehicle Code': 'V9', 'Registration Number': 'KA 9' })
  await choose(page, 'Select GPS Device Number', 'Ninth')
  await insertAndClose(page)

  await page.goto(`${school.address}/mapsAdd`)
  await fill(page, { 'Bus Stop Code': 'S9', 'Stop Name': 'Far Field', 'Select your Location': '18.7,73.9' })
  await press(page, 'Insert')
  const stop = page.getByRole('article', { name: 'S9-Far Field' })
  await stop.filter({ hasText: '18.7,73.9' }).waitFor()
  await follow(stop, 'Select')
  await press(page, 'Edit')
  await fill(page, { 'Type your Location': '18.6,73.9' })
  await page.getByRole('radio', { name: 'Yes' }).check()
  await press(page, 'Update')
  // The locator is looked up afresh at each use, so the same one finds the article after the edit.
  // Filtering by the new coordinates waits for the change itself, not just for the article.
  await stop.filter({ hasText: '18.6,73.9' }).waitFor()

  await page.goto(`${school.address}/gpsaAdmin`)
  await press(page, 'Add')
  await fill(page, { 'Bus route Code': 'R9', 'Bus route Description': 'Field Line' })
  await choose(page, 'Bus No', 'V9')
  await page.getByRole('radio', { name: 'Yes' }).check()
  await insertAndClose(page)
  await follow(page.getByRole('article', { name: 'Field Line' }), 'Goto')
  await follow(page.locator('[data-screen=gps]'), 'Stops')
  await loadRow(page, 'U|S9||07:10|14:20|1')
  await page.getByRole('cell', { name: 'Far Field' }).waitFor()
  // Without exact, any alternative text containing 'bus' would satisfy this.
  await page.getByAltText('Bus', { exact: true }).waitFor()
  await sees(page, 'KA 9')
  await page.getByRole('tab', { name: 'Details' }).click()
  await follow(page.locator('[data-screen=gps]'), 'Students')
  await loadRow(page, 'U|S1001||||S9')
  await page.getByRole('row', { name: /Ishaan Krishnan.*Stop: Far Field/ }).waitFor()

  await page.goto(`${school.address}/gpsSearchAdmin`)
  // The search starts 0.001 degrees of latitude north of the stop's edited place, 18.6. A degree
  // is about 111 km, so the row must show 111, in metres. From the first place, 18.7, it would be
  // about 11 km, so this also proves that the edit counts.
  await fill(page, { 'Select your Location': '18.601,73.9' })
  await press(page, 'Search Routes')
  await page.getByRole('row', { name: /Far Field Field Line.* 111/ }).waitFor()
})

test('the names of the stops cover each other nowhere', async () => {
  const page = await visit('transport', phone, '/maps')
  const names = page.getByRole('tooltip')
  // evaluateAll doesn't wait for elements. Without this poll, an empty list of names would pass
  // the check below.
  await expect.poll(() => names.count()).toBeGreaterThan(9)
  // toJSON makes a plain object of the browser's rectangle, which can be handed over to the test
  // process.
  const boxes = await names.evaluateAll(all => all.map(name => name.getBoundingClientRect().toJSON() as DOMRect))
  // Boxes cover each other when they overlap by more than one pixel both across and down. If one
  // ends at 100 and the other begins at 99, 99 + 1 < 100 is false and they merely touch; beginning
  // at 98 they overlap.
  const covers = (one: DOMRect, other: DOMRect) =>
    one.left + 1 < other.right && other.left + 1 < one.right && one.top + 1 < other.bottom && other.top + 1 < one.bottom
  // Boxes are told apart by identity, so two names in exactly the same place still count as
  // covering. Comparing with an empty list shows the offending rectangles on failure.
  expect(boxes.filter(one => boxes.some(other => other !== one && covers(one, other)))).toEqual([])
})

async function positionOfBus() {
  const office = await connectTo(school, 'transport')
  await office.subscribe('gpsDevices', 'GRN')
  // The client keeps the documents it received, so the position can be read after closing.
  office.close()
  return office.documents.get('devicestatus GRN-device-1') as { lat: number; lng: number }
}

test('a parent hears that the trip has started, and of the bus coming near', async () => {
  const office = await visit('transport', phone, '/gpsa')
  await press(office.getByRole('article', { name: 'Route 1: Lake Road' }), 'Start Trip')
  await office.getByRole('radio', { name: 'Notify and record start time' }).check()
  await press(office, 'OK')
  await sees(office, /Okay\. Recorded .* Notified/)
  // Until a message is sent there is no body to match, and poll tries again.
  await expect.poll(() => school.sentTo('user-parent')[0]?.body).toMatch('The bus has started')

  const parent = await visit('parent', phone)
  await follow(parent, /Track\s*Route1/)
  await sees(parent, /Bus is [\d.]+m away\./)
  // The parent gets neither the Details tab that the driver works in nor the button for
  // coordinates.
  expect(await parent.getByRole('tab').allTextContents()).toEqual(['Routes'])
  expect(await parent.getByRole('button', { name: 'Coords' }).count()).toBe(0)

  const { lat, lng } = await positionOfBus()
  await parent.context().grantPermissions(['geolocation'])
  // The parent is moved to where the bus is reported, before the button asks for the position. The
  // pattern below takes at most three digits before the point, so 999.99m passes and 1000.00m
  // doesn't, whereas the earlier one took any distance.
  await parent.context().setGeolocation({ latitude: lat, longitude: lng })
  await press(parent, 'Set my Current Position')
  await sees(parent, /Bus is \d{1,3}\.\d\dm away\./)
})

test('a parent names who may pick the child, the driver hands over, and the history agrees', async () => {
  const parent = await visit('parent', phone)
  await parent.getByRole('tab', { name: 'Diya Krishnan' }).click()
  await parent.locator('a[href^="/stdHome/"]').first().click()
  await follow(parent, /Pickup/)
  await press(parent, 'Add new Pickup person details')
  await fill(parent, { 'Pick up Person Name': 'Tara Menon', 'Phone/Mobile No': '5550001' })
  await parent.getByLabel('Relationship').selectOption('Relative')
  await parent.getByLabel('For Pickup from').selectOption('all')
  await press(parent, 'Save')
  await parent.getByRole('article', { name: 'Tara Menon' }).waitFor()

  const driver = await visit('driver', phone, '/clsGPS')
  await driver.getByRole('tab', { name: 'Details' }).click()
  await driver
    .getByText(/^Stop: /)
    .first()
    .waitFor()
  // As the bus comes by.
  const stops = ['Lake Gate', 'Old Mill', 'Rose Garden', 'Water Tower', 'Pearl Colony', 'Post Office']
  // allInnerTexts doesn't wait either, hence the wait for the first stop above.
  const gettingOn = await driver.getByText(/^Stop: /).allInnerTexts()
  // A Set keeps the order of first appearance. Two children at Lake Gate followed by one at Old
  // Mill become two entries, so the order of the stops is compared, whatever the number of
  // children.
  expect([...new Set(gettingOn)]).toEqual(stops.map(stop => `Stop: ${stop}`))
  const diya = driver.getByRole('row', { name: /Diya Krishnan/ })
  await press(diya, 'Pick')
  await fill(driver, { Temperature: '99.5', Comments: 'Sleepy' })
  await driver.setViewportSize(turned)
  // Waiting for the other layout makes sure that the turn has taken effect before the phone is
  // turned back. The comment typed must outlast both turns and the closing of the dialog.
  await driver.locator('[data-screen=schlHome]').waitFor()
  await driver.setViewportSize(phone)
  await press(driver.getByRole('dialog'), 'Close')
  await press(diya, 'Pick')
  expect(await driver.getByLabel('Comments').inputValue()).toBe('Sleepy')
  await press(driver, 'Record Pickup')
  await diya.getByText('Pick: ').waitFor()
  // This form isn't opened from Diya's row. It must show 98.2, not the 99.5 typed for her.
  await press(driver, 'Pick')
  expect(await driver.getByLabel('Temperature').inputValue()).toBe('98.2')
  await press(driver.getByRole('dialog'), 'Close')

  await press(diya, 'Drop')
  await driver.getByLabel('Picked Up By').selectOption('Tara Menon')
  // selectOption has already waited for Tara's option, so the list is filled when Savita is found
  // missing from it. On an empty list this would prove nothing.
  expect(await driver.getByRole('option').allTextContents()).not.toContain('Savita More')
  await driver.getByRole('article', { name: 'Savita More' }).getByText('Inactive', { exact: true }).waitFor()
  await press(driver, 'Record Drop')
  await diya.getByText('Drop: ').waitFor()

  // The parent's page has stayed open all along and isn't reloaded, so the rides must reach it by
  // themselves.
  await parent.getByRole('row', { name: /Boarded bus.*Sleepy/ }).waitFor()
  await parent.getByRole('row', { name: /Deboarded bus.*Tara Menon/ }).waitFor()
})

test('what a driver records without a line is sent by itself, for its own time, also when the page has gone', async () => {
  const first = await visit('driver', phone, '/clsGPS')
  const passengers = (page: Page) => page.getByRole('tab', { name: 'Details' }).click()
  const rowOf = (page: Page, name: RegExp) => page.getByRole('row', { name })
  const diya = rowOf(first, /Diya Krishnan/)
  await first.getByRole('tab', { name: 'Details' }).waitFor()
  // Details is first opened after the line is cut, so whatever it shows must have reached the page
  // by then. The pause leaves time for that.
  await first.waitForTimeout(1000)
  await first.context().setOffline(true)
  await passengers(first)
  expect(await diya.getByText('Not taken').count()).toBe(0)

  const board = async (row: Locator) => {
    await press(row, 'Pick')
    await press(first, 'Record Pickup')
    await row.getByText('not sent yet').waitFor()
  }
  await board(diya)
  // Only who was known to be allowed is offered, and the next child needn't wait.
  await press(diya, 'Drop')
  const takers = await first.getByLabel('Picked Up By').getByRole('option').allTextContents()
  expect(takers).toContain('Tara Menon')
  expect(takers).not.toContain('Savita More')
  await first.getByLabel('Picked Up By').selectOption('Tara Menon')
  await press(first, 'Record Drop')
  await diya.getByText(/Drop, Tara Menon.*not sent yet/).waitFor()
  await sees(first, 'goes on by itself as soon as')
  // This means the first row that fits at the moment of use, so the row has to go on containing
  // 'Pick' while it is worked with.
  const other = first.locator('tbody tr').filter({ hasNotText: 'Diya Krishnan' }).filter({ hasText: 'Pick' }).first()
  await board(other)
  await press(other, 'Take back')
  expect(await other.getByText('not sent yet').count()).toBe(0)

  // The context holds the browser's storage and outlives the page. With the page closed before the
  // line returns, the record has to go out from a new page that isn't even on the driver's screen.
  const window = first.context()
  await first.close({ runBeforeUnload: false })
  await window.setOffline(false)
  const next = await window.newPage()
  await next.goto(`${school.address}/setlang`)
  const office = await connectTo(school, 'transport')
  const lastRides = async () => {
    const { result } = await office.call('pickAndDrop', 'GRN', today(), today(), `GRN-${year}-Route1`)
    const { pickres } = result as { pickres: { studentName: string }[] }
    // Both rides end up in one string, so a single pattern can ask for the boarding and, after it,
    // the handing over.
    return JSON.stringify(pickres.filter(each => each.studentName === 'Diya Krishnan').slice(-2))
  }
  await expect.poll(lastRides).toMatch(/Boarded.*picked up by Tara Menon/)
  office.close()
  await next.goto(`${school.address}/clsGPS`)
  await passengers(next)
  await rowOf(next, /Diya Krishnan/)
    .getByText('Drop: ')
    .waitFor()
  expect(await next.getByText('not sent yet').count()).toBe(0)
})

describe('a boarding that isn’t sent yet', () => {
  // The sign-in is copied as a whole string, to be put back later by signIn.
  const signInOf = (page: Page) => page.evaluate(() => localStorage.getItem('orbilane.signin')!)

  async function begin() {
    const office = await connectTo(school, 'transport')
    const page = await visit('driver', phone, '/clsGPS')
    const line = await slowLine(page)
    const other = await page.context().newPage()
    await other.goto(`${school.address}/setlang`)
    await other.getByLabel('Japanese').waitFor()
    // The page is loaded anew once slowLine has been applied and the second tab is up, so the
    // tests begin with both in place.
    await page.reload()
    await page.getByRole('tab', { name: 'Details' }).click()
    const row = page.getByRole('row', { name: /Diya Krishnan/ })
    await row.waitFor()
    await page.waitForTimeout(1000)
    // Counts today's rides of all children on the route over a connection of its own, which works
    // while the page is offline. Earlier tests leave rides behind, so results are compared with
    // before, never with a fixed number.
    const rides = async () => {
      const { result } = await office.call('pickAndDrop', 'GRN', today(), today(), `GRN-${year}-Route1`)
      return (result as { pickres: object[] }).pickres.length
    }
    const unsent = row.getByText('not sent yet')
    return {
      ...{ page, line, other, row, unsent, rides, before: await rides() },
      // This cuts off the whole context, so both tabs lose the line together.
      setOffline: (isOffline: boolean) => page.context().setOffline(isOffline),
      /** In the other tab. */
      signIn: (as: string) => other.evaluate(as => localStorage.setItem('orbilane.signin', as), as),
      async board() {
        await press(row, 'Pick')
        await press(page, 'Record Pickup')
        await unsent.waitFor()
      },
    }
  }

  test('is nowhere once it is taken back, also when it had arrived and the line breaks', async () => {
    const { line, row, unsent, rides, before, board } = await begin()
    line.hold()
    await board()
    // The boarding has reached the server although the row still says it hasn't been sent. With 8
    // rides before, there are 9 here, and taking it back must bring the count to 8 again.
    expect(await rides()).toBe(before + 1)
    await press(row, 'Take back')
    await unsent.waitFor({ state: 'detached' })
    await line.lose()
    await expect.poll(rides).toBe(before)
  })

  test('waits for its driver while somebody else is signed in', async () => {
    const { page, rides, before, board, setOffline, signIn } = await begin()
    const [driver, stranger] = [await signInOf(page), await signInOf(await visit('transport'))]
    await setOffline(true)
    await board()
    // Writing to localStorage raises a storage event in the other tabs, not in the one that wrote.
    // Doing it from the second tab lets the driver's page learn of the change without a reload.
    await signIn(stranger)
    await setOffline(false)
    await page.getByRole('tab', { name: 'Details' }).waitFor({ state: 'detached' })
    // That nothing is sent can't be polled for, since it holds at once. The pause gives a wrongly
    // sent boarding time to show up.
    await page.waitForTimeout(1000)
    expect(await rides()).toBe(before)
    await signIn(driver)
    await expect.poll(rides).toBe(before + 1)
  })

  test('is gone when it is discarded in another tab, also for the driver who is back before the line is', async () => {
    const { page, other, unsent, rides, before, board, setOffline, signIn } = await begin()
    // A second sign-in of the driver, fetched ahead so that it can be put in place after the
    // logout while the line is still down.
    const again = await signInOf(await visit('driver'))
    await setOffline(true)
    await board()
    await press(other, 'Menu')
    await press(other.getByRole('dialog'), 'Logout')
    await press(other, 'Discard and sign out')
    await other.waitForTimeout(500)
    await signIn(again)
    await setOffline(false)
    await unsent.waitFor({ state: 'detached' })
    await page.waitForTimeout(1000)
    expect(await rides()).toBe(before)
  })
})

test('a teacher keeps the register of the class', async () => {
  const page = await visit('teacher', desk)
  await follow(page.getByRole('article', { name: 'Class 5 A' }), 'More options')
  await follow(page, /Pick\/Drop/)
  const row = page.locator('[data-screen=pickcls] tbody tr').first()
  await press(row, 'Drop')
  await press(page, 'Record')
  // Recording without a choice is refused and the form stays usable, so the same button works once
  // somebody is selected.
  await sees(page, 'You need to select first')
  await page.getByLabel('Picked Up By').selectOption('Private Van')
  await press(page, 'Record')
  await row.getByText('Went home: Van', { exact: true }).waitFor()
})
