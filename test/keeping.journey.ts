import type { Locator, Page } from 'playwright-core'
import { describe, expect, test } from 'vitest'
import { addDays, today } from '../contract/days.ts'
import { button, panel, press, sees } from './hands.ts'
import { desk, journey, open, phone, slowLine } from './school.ts'

const { school, visit, workshop } = journey()

const goHome = (page: Page) => page.locator('a[href="/"]:visible').first().click()

/** Whether the browser would ask before the page is loaded anew or closed. */
const asksBeforeUnload = (page: Page) =>
  page.evaluate(() => !dispatchEvent(new Event('beforeunload', { cancelable: true })))

async function writeIn(page: Page, of: string | RegExp) {
  await page.getByRole('button', { name: 'Write Message' }).click()
  await page.getByRole('button', { name: of }).first().click()
  await page.waitForURL('**/createmsgclsFrmHome*')
  await page.getByLabel('Message for').waitFor()
}

describe.each([phone, desk])('at $width pixels', viewport => {
  test('a message waits for its writer under its own class, until it is sent or the writer signs out', async () => {
    const page = await visit('teacher', viewport)
    const [subject, text] = [page.getByLabel('Subject'), page.getByRole('textbox', { name: 'Message' })]
    await writeIn(page, 'Class 5 A')
    expect(await asksBeforeUnload(page)).toBe(false)
    await page.getByLabel('Message for').selectOption('Student')
    await page.getByLabel('Select All Students').check()
    await subject.fill('Museum')
    await text.fill('Bring a hat.')
    await goHome(page)
    expect(await asksBeforeUnload(page)).toBe(true)
    await page.goBack()
    await expect.poll(() => text.textContent()).toBe('Bring a hat.')

    await goHome(page)
    await writeIn(page, /Class (?!5 A)\d/)
    expect(await page.getByLabel('Message for').inputValue()).toBe('')
    await goHome(page)
    await writeIn(page, 'Class 5 A')
    await page.getByText('What you entered earlier is still here').waitFor()
    expect(await subject.inputValue()).toBe('Museum')
    // It goes only if it still has its recipients.
    await press(page, 'Send')
    await page.getByText('Message has been posted').waitFor()
    expect(await asksBeforeUnload(page)).toBe(false)

    await page.getByLabel('Message for').selectOption('Class')
    await subject.fill('Private')
    await press(page, 'Menu')
    await page.getByRole('dialog').getByRole('button', { name: 'Logout' }).click()
    await press(page, 'Discard and sign out')
    await expect.poll(() => asksBeforeUnload(page)).toBe(false)
  })

  test('marks outlive Back and another class type; another date asks first', async () => {
    const page = await visit('teacher', viewport)
    await page.getByRole('article', { name: 'Class 5 A' }).getByRole('link', { name: 'More options' }).click()
    await page.waitForURL('**/clsHome/*')
    await page.getByRole('link', { name: 'Take Attendance' }).click()
    await press(page, 'Take Attendance')
    await press(page, 'Record Attendance')
    const present = page.getByRole('checkbox', { name: 'Present: Ishaan Krishnan' })
    await present.uncheck()
    await page.getByLabel('Class Type').selectOption('Online')
    await page.goBack()
    await present.waitFor({ state: 'detached' })
    await sees(page, 'is not submitted yet')
    await page.goBack()
    await page.getByRole('link', { name: 'Take Attendance' }).click()
    expect(await present.isChecked()).toBe(false)

    const date = page.getByLabel('Attendance Date')
    const chooseYesterday = async () => {
      await date.fill(addDays(today(), -1))
      expect(await present.isChecked()).toBe(false)
      // Only a date that is finished counts.
      await date.blur()
    }
    await chooseYesterday()
    await press(page, 'Keep editing')
    await expect.poll(() => date.inputValue()).toBe(today())
    expect(await present.isChecked()).toBe(false)
    await chooseYesterday()
    await press(page, 'Discard')
    await present.waitFor({ state: 'detached' })
    expect(await asksBeforeUnload(page)).toBe(false)
  })

  test('the chosen child stays chosen, and a request for leave stays that child’s', async () => {
    const page = await visit('parent', viewport)
    const children = page.locator('[data-screen=schlHome]').getByRole('tab')
    const isChosen = (child: number) =>
      expect.poll(() => children.nth(child).getAttribute('aria-selected')).toBe('true')
    const attendance = () => page.getByRole('link', { name: 'Attendance Apply Leave' }).click()
    const reason = page.getByLabel('Enter the reason')
    const apply = async () => {
      await attendance()
      await page.locator('[data-screen=stdAttendence]').getByRole('tab', { name: 'Apply' }).click()
      await press(page, 'Apply Leave')
    }
    // Back closes the request first.
    const leave = async () => {
      await page.goBack()
      await reason.waitFor({ state: 'detached' })
      await page.goBack()
    }
    await children.nth(1).click()
    await attendance()
    await page.goBack()
    await isChosen(1)
    await page.reload()
    await isChosen(1)

    await apply()
    await reason.fill('Dentist')
    await leave()
    await children.nth(0).click()
    await apply()
    expect(await reason.inputValue()).toBe('')
    await leave()
    await children.nth(1).click()
    await apply()
    expect(await reason.inputValue()).toBe('Dentist')
    await button(page, 'Close').first().click()
    await goHome(page)
    await isChosen(1)
  })

  test('a dialog asks before it takes its form with it; a comment and the side panel keep theirs', async () => {
    const page = await visit('parent', viewport, '/dash1')
    await page.getByRole('link', { name: 'Click for all Msgs' }).click()
    const comments = page.getByPlaceholder('Write Comment...')
    await comments.first().fill('Thank you')

    const dialog = page.getByRole('dialog', { name: 'Set Notification' })
    const open = () =>
      page
        .getByRole('button', { name: /Remind/ })
        .first()
        .click()
    const title = dialog.getByRole('textbox').first()
    await open()
    await title.fill('Mine')
    for (const leave of [() => dialog.getByText('Close').click(), () => page.goBack()]) {
      await leave()
      await press(page, 'Keep editing')
      expect(await title.inputValue()).toBe('Mine')
      expect(page.url()).toContain('/msglist/')
    }
    await page.goBack()
    await press(page, 'Discard')
    await dialog.waitFor({ state: 'detached' })
    await page.goBack()
    await page.locator('[data-screen=dash1]').waitFor()
    await page.goForward()
    expect(await comments.first().inputValue()).toBe('Thank you')
    expect(await comments.nth(1).inputValue()).toBe('')
    await open()
    expect(await title.inputValue()).not.toBe('Mine')
    await dialog.getByText('Close').click()

    const name = page.locator('[data-screen=userProfile]').getByRole('textbox').first()
    const openPanel = async () => {
      await press(page, 'User')
      await page.getByRole('button', { name: 'Update User' }).click()
    }
    await openPanel()
    await name.fill('Another name')
    await page.keyboard.press('Escape')
    await name.waitFor({ state: 'detached' })
    await openPanel()
    expect(await name.inputValue()).toBe('Another name')
  })

  test('without a connection that is said at once, and the message goes when it is back', async () => {
    const page = await visit('teacher', viewport)
    await writeIn(page, 'Class 5 A')
    await page.getByLabel('Message for').selectOption('Class')
    await page.getByLabel('Subject').fill('From the tunnel')
    await page.getByRole('textbox', { name: 'Message' }).fill('We are late.')
    await school.kill()
    const said = page.getByText('No connection.')
    await said.waitFor({ timeout: 3000 })
    await press(page, 'Send')
    await page.getByText('Nothing was sent.').waitFor({ timeout: 4000 })
    await school.start()
    await said.waitFor({ state: 'detached' })
    await press(page, 'Send')
    await page.getByText('Message has been posted').waitFor()
  })
})

test('what a phone had dropped with its page comes back once, and not after it was sent', async () => {
  const page = await visit('teacher', phone)
  const subject = page.getByLabel('Subject')
  await writeIn(page, 'Class 5 A')
  await page.getByLabel('Message for').selectOption('Class')
  await subject.fill('Crayons')
  await page.getByRole('textbox', { name: 'Message' }).fill('Please bring some.')
  const isKept = () =>
    page.evaluate(async () => {
      const names = (await indexedDB.databases()).map(each => each.name!)
      const opened = (name: string) =>
        new Promise<IDBDatabase>(resolve => {
          const request = indexedDB.open(name)
          request.onsuccess = () => resolve(request.result)
        })
      const all = (await Promise.all(names.map(opened))).flatMap(db =>
        [...db.objectStoreNames].map(
          store =>
            new Promise<unknown[]>(resolve => {
              const request = db.transaction(store).objectStore(store).getAll()
              request.onsuccess = () => resolve(request.result)
            }),
        ),
      )
      return JSON.stringify(await Promise.all(all)).includes('Crayons')
    })
  await expect.poll(isKept).toBe(true)
  await page.reload()
  await expect.poll(() => subject.inputValue()).toBe('Crayons')
  await press(page, 'Send')
  await page.getByText('Message has been posted').waitFor()
  await expect.poll(isKept).toBe(false)
})

test('what is typed in one tab stays when the same form is sent in another', async () => {
  const page = await visit('teacher', phone)
  const other = await page.context().newPage()
  await other.goto(page.url())
  await press(other.getByRole('dialog'), 'OK')
  for (const [tab, subject] of [
    [page, 'A long letter'],
    [other, 'A short note'],
  ] as const) {
    await writeIn(tab, 'Class 5 A')
    await tab.getByLabel('Message for').selectOption('Class')
    await tab.getByLabel('Subject').fill(subject)
    await tab.getByRole('textbox', { name: 'Message' }).fill('Please read.')
    // What is typed goes to the device every two seconds.
    await tab.waitForTimeout(3000)
  }
  await press(other, 'Send')
  await other.getByText('Message has been posted').waitFor()
  await page.close()
  await other.reload()
  await expect.poll(() => other.getByLabel('Subject').inputValue()).toBe('A long letter')
})

test('Back closes what lies over the page, and only then leaves it', async () => {
  const page = await visit('parent', phone)
  await open(page, '/setlang')
  await page.getByLabel('Japanese').waitFor()
  const profile = page.getByRole('button', { name: 'Update User' })
  const closes = async (over: Locator) => {
    await over.waitFor()
    await page.goBack()
    await over.waitFor({ state: 'hidden' })
    expect(page.url()).toContain('/setlang')
  }
  await press(page, 'Menu')
  await closes(page.getByRole('dialog', { name: 'Menu' }))
  expect(await page.evaluate(() => document.activeElement?.getAttribute('aria-label'))).toBe('Menu')
  await press(page, 'User')
  await closes(profile)
  await press(page, 'User')
  await profile.click()
  await closes(panel(page))

  // What closes just before the step is no longer in its way.
  await press(page, 'Menu')
  const menu = page.getByRole('dialog', { name: 'Menu' })
  await menu.evaluate((menu: HTMLElement) =>
    navigation.addEventListener('currententrychange', () => menu.click(), { once: true }),
  )
  await page.goBack()
  await page.locator('[data-screen=schlHome]').waitFor()
})

test('a card of the dashboard that is late or refused holds up no other', async () => {
  const page = await visit('teacher')
  let refusing = true
  await page.routeWebSocket(/live/, socket => {
    const server = socket.connectToServer()
    socket.onMessage(message => {
      const text = message.toString('latin1')
      if (text.includes('eventsAll')) return
      const unknown = Buffer.from(text.replace('todolistdash', 'todolistgone'), 'latin1')
      server.send(refusing && text.includes('todolistdash') ? unknown : message)
    })
  })
  await page.reload()
  const dashboard = page.locator('[data-screen=dash1]')
  await dashboard.getByRole('heading', { name: /^New Messages/ }).waitFor()
  await dashboard.getByRole('alert').waitFor()
  await expect.poll(() => dashboard.getByText('..Loading..').count()).toBe(2)
  refusing = false
  await press(page, 'Try again')
  await dashboard.getByRole('heading', { name: 'ToDos' }).waitFor()
  await page.context().setOffline(true)
  await dashboard.getByText('Waiting for the connection').first().waitFor({ timeout: 3000 })
})

test('a sheet asks before other rows take the place of those that were typed', async () => {
  const page = await workshop('sheet')
  await page.locator('[data-row="0"][data-column="2"]').click()
  await page.keyboard.type('Ravi\n')
  expect(await asksBeforeUnload(page)).toBe(true)
  await press(page, 'Load Application Data')
  await press(page, 'Discard')
  await page.getByRole('cell', { name: 'Asha' }).waitFor()
  expect(await asksBeforeUnload(page)).toBe(false)
})

test('what was on its way when somebody signed out stays on no shared computer', async () => {
  const page = await visit('principal')
  const line = await slowLine(page)
  await page.goto(`${school.address}/repClassIdRep`)
  const kept = () =>
    page.evaluate(
      () =>
        new Promise<number>(resolve => {
          const opening = indexedDB.open('LData', 1)
          opening.onsuccess = () => {
            const counting = opening.result.transaction('records').objectStore('records').count()
            counting.onsuccess = () => resolve(counting.result)
          }
        }),
    )
  await press(page, 'Load Data from Server')
  await page.getByText('Loaded data').waitFor()
  expect(await kept()).toBeGreaterThan(0)
  line.hold()
  await press(page, 'Load Data from Server')
  await page.getByRole('button', { name: 'Logout' }).first().click()
  await button(page, 'Load Data from Server').waitFor({ state: 'detached' })
  line.release()
  await page.waitForTimeout(1000)
  expect(await kept()).toBe(0)
})

test('the first admission options of a school, once stored, and a dummy run of reminders leave nothing unsaved', async () => {
  const operator = await visit('operator', desk, '/a/OWN')
  await open(operator, '/admissionoption')
  const closes = operator.getByLabel('Close Date')
  await closes.fill('2030-05-05')
  expect(await asksBeforeUnload(operator)).toBe(true)
  await press(operator, 'Update')
  await operator.getByText('Updated.').waitFor()
  await expect.poll(() => asksBeforeUnload(operator)).toBe(false)
  expect(await closes.inputValue()).toBe('2030-05-05')

  const page = await visit('finance', desk, '/feeRep')
  const choice = (name: string | RegExp) => page.getByRole('radio', { name })
  await press(page, 'Send notification')
  for (const name of ['Note to Defaulters', 'For Entire School', /^Dummy Run/]) await choice(name).check()
  await press(page, 'Run')
  await page.getByText('Report run.').waitFor()
  await expect.poll(() => asksBeforeUnload(page)).toBe(false)
  // The run that sends it begins with the same.
  await press(page.getByRole('dialog'), 'Close')
  await press(page, 'Send notification')
  expect(await choice('Note to Defaulters').isChecked()).toBe(true)
})
