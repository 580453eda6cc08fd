/*
 * Checks what stays and what goes when people move between the homes of person, class and child.
 * Going back, reloading and opening a page beside the home must keep the selected child, the role
 * and the scroll position. The last test holds back the server's messages on a new connection and
 * lets them go after a logout, to see that they do not sign the person in again.
 */
import { expect, test } from 'vitest'
import { desk, journey, phone } from './school.ts'

const { visit } = journey()

test('a parent of three goes to the second child’s class and comes back as before', async () => {
  const page = await visit('parent', phone)
  await page.getByRole('tab', { name: 'Diya Krishnan' }).click()
  await page.getByRole('article', { name: 'Class 2 A' }).getByRole('link', { name: 'More options' }).click()
  const home = page.locator('[data-screen=clsHome]')
  await home.getByText('Class 2 A').waitFor()
  // Counting does not wait, so the class home is awaited first; otherwise a page still loading
  // would pass.
  expect(await page.getByText('Teacher Options').count()).toBe(0)
  await page.getByRole('button', { name: 'Menu', exact: true }).click()
  await page.getByText('Parent of Diya Krishnan in Class 2 A').waitFor()
  await page.keyboard.press('Escape')

  await page.goBack()
  await page.getByRole('tab', { name: 'Diya Krishnan', selected: true }).waitFor()
})

test('a teacher who is a parent too acts as the one in the own class, as the other in the child’s', async () => {
  const page = await visit('staffparent')
  const teaches = page.getByText('Teacher Options')
  // Class 1 A stands under both headings, so the heading decides whether the person enters as
  // teacher or as parent.
  const choose = async (heading: string, group: string) => {
    await page.getByRole('button', { name: 'Groups/class' }).click()
    await page.getByRole('region', { name: heading }).getByRole('button', { name: group }).click()
    await page.locator('[data-screen=clsHome]').getByText(group).waitFor()
  }
  await choose('Groups/Classes of Nandini Reddy', 'Class 1 A')
  await teaches.waitFor()
  await page.getByRole('link', { name: 'Home' }).first().click()
  await choose('Groups/Classes of Student Trisha Reddy', 'Class 1 A')
  await teaches.waitFor({ state: 'detached' })
  // The same address, loaded anew, is still about the child.
  await page.reload()
  await page.locator('[data-screen=clsHome]').getByText('Class 1 A').waitFor()
  expect(await teaches.count()).toBe(0)
})

test('the home on the left stays where it is while the page beside it changes', async () => {
  const page = await visit('teacher', desk)
  await page.getByRole('article', { name: 'Class 5 A' }).getByRole('link', { name: 'More options' }).click()
  const home = page.locator('[data-screen=clsHome]')
  const tile = home.getByRole('link', { name: 'Take Attendance' })
  await tile.scrollIntoViewIfNeeded()
  const before = await home.evaluate(element => element.scrollTop)
  // A position of 0 would prove nothing, as a page that was drawn anew would also begin there.
  expect(before).toBeGreaterThan(0)
  await tile.click()
  await page.locator('[data-screen=clsAbsence]').waitFor()
  expect(await home.evaluate(element => element.scrollTop)).toBe(before)
})

test('the panel goes with its page, and whoever signs out while the connection comes back stays out', async () => {
  const page = await visit('parent', phone)
  /** What the server says on a new connection, while it is held up. */
  let late: (() => void)[] | undefined
  // A route touches only sockets opened after it is set, hence the reload below.
  await page.routeWebSocket(/live/, socket => {
    socket.connectToServer().onMessage(message => {
      const tell = () => socket.send(message)
      // Only binary messages are held, and only while late is a list; text passes at once, and so
      // does everything when late is undefined.
      if (late && typeof message !== 'string') late.push(tell)
      else tell()
    })
  })
  await page.reload()
  const panel = page.locator('[data-screen=userProfile]')
  const openPanel = async () => {
    await page.getByRole('button', { name: 'User', exact: true }).click()
    await page.getByRole('button', { name: 'Update User' }).click()
    await panel.waitFor()
  }
  for (const next of ['Home', 'Support']) {
    await openPanel()
    await page.getByRole('link', { name: next }).click()
    await panel.waitFor({ state: 'detached' })
  }
  await openPanel()

  // Set before the connection is renewed, so that its first binary message is already held.
  late = []
  await page.evaluate(() => {
    dispatchEvent(new Event('offline'))
    dispatchEvent(new Event('online'))
  })
  await expect.poll(() => late!.length).toBeGreaterThan(0)
  await page.getByRole('button', { name: 'Quick Menu' }).click()
  await page.getByRole('button', { name: 'Logout' }).click()
  // Delivered only after Logout was pressed, as on a slow line. The page must still end at the
  // login.
  for (const tell of late) tell()
  late = undefined
  await page.waitForURL('**/a/GRN')
  const login = page.getByRole('banner').getByRole('link', { name: 'Login' })
  await login.waitFor()
  await panel.waitFor({ state: 'detached' })
  // A fresh load shows that the session itself has ended, and not just the view of it.
  await page.reload()
  await login.waitFor()
})
