/*
 * The tests lose the answer to a request that the server has already carried out, and check that
 * the page asks again without the work being done twice. A page is reloaded behind a relay for its
 * live socket, which can let requests through while dropping replies. Whether the work is done is
 * learnt over a separate connection, since the page itself can't know. Only then is the line cut,
 * and later restored.
 */
import type { Page, WebSocketRoute } from 'playwright-core'
import { expect, test } from 'vitest'
import { today } from '../contract/days.ts'
import type { StudentFee } from '../contract/fees/records.ts'
import { sampleYear } from '../server/sample/year.ts'
import { connectTo } from './client.ts'
import { choose, fill, press, sees, told, way } from './hands.ts'
import { desk, journey } from './school.ts'

const { school, visit } = journey()

const { year } = sampleYear()
const sixA = `GRN-${year}-6-A`

/** Opens a page again, on a line that can be broken: what the page says arrives, and the answer is lost. */
async function onBadLine(page: Page) {
  const sockets: WebSocketRoute[] = []
  let isDeaf = false
  // The relay only catches sockets opened after it is set, hence the reload below. Messages from
  // the page have no handler and pass to the server by themselves; those from the server pass only
  // while the line isn't deaf.
  await page.routeWebSocket(/live/, socket => {
    const service = socket.connectToServer()
    sockets.push(socket, service)
    service.onMessage(message => !isDeaf && socket.send(message))
  })
  await page.reload()
  return {
    async breaksAfter(act: () => Promise<unknown>, isDone: () => Promise<boolean>, meanwhile?: () => Promise<void>) {
      // Replies must be dropped before the act, or the answer could slip through. The cut waits
      // until the work is known to be done, and hearing returns before the connection does, so the
      // repeated request can be answered.
      isDeaf = true
      await act()
      await expect.poll(isDone).toBe(true)
      await page.context().setOffline(true)
      // Emptying the list while closing leaves it free for the sockets of the next connection,
      // which add themselves as they open.
      for (const socket of sockets.splice(0)) await socket.close()
      await sees(page, 'goes on by itself')
      await meanwhile?.()
      isDeaf = false
      await page.context().setOffline(false)
    },
  }
}

/** What the office holds of a collection, by a publication. */
async function held(collection: string, publication: string, ...args: unknown[]) {
  const office = await connectTo(school, 'principal')
  await office.subscribe(publication, ...args)
  office.close()
  // Documents are keyed by collection, a space and an id. The space in the test ends the name, so
  // a collection whose name merely begins the same isn't taken in.
  return [...office.documents].flatMap(([key, each]) => (key.startsWith(`${collection} `) ? [each] : []))
}

test('a fee whose answer is lost is asked for again by itself, and owed once; the same again is owed once that is confirmed', async () => {
  const page = await visit('finance', desk, '/feemgmt')
  const line = await onBadLine(page)
  await page.getByLabel('Select Year').selectOption(year)
  await choose(page, 'Select Student', 'Ishaan Krishnan')
  // Counts the charges by their title, so it tells one charge from two where a look at the page
  // might not.
  const owed = async () => {
    const [account] = (await held('studentfee', 'feedetails', 'GRN-S1001')) as unknown as StudentFee[]
    return account!.feePay!.filter(item => item.title === 'Broken window').length
  }
  await press(page, 'Add/Adhoc Fee')
  const add = async () => {
    await page.getByLabel('Options').selectOption('Adhoc')
    await fill(page.getByRole('dialog'), { Description: 'Broken window', 'Pay by': today(), Amount: '500' })
    await sees(page.getByRole('dialog'), 'Ishaan Krishnan owes 500 more.')
    await press(page, 'Add')
  }
  await line.breaksAfter(add, async () => (await owed()) === 1)
  await told(page, 'Fee has been updated')
  expect(await owed()).toBe(1)
  // A deliberate second charge, alike in every field, isn't swallowed as a repeat: it asks first,
  // and the count then goes from 1 to 2.
  await add()
  await press(page, 'Yes, charge it again')
  await expect.poll(owed).toBe(2)
})

test('a message whose answer is lost goes once, though the school’s server has started anew', async () => {
  const page = await visit('teacher')
  const line = await onBadLine(page)
  await press(page, 'Write Message')
  await page.getByRole('button', { name: 'Class 5 A' }).first().click()
  await page.getByLabel('Message for').selectOption('Class')
  await page.getByLabel('Subject').fill('Only once')
  await page.getByRole('textbox', { name: 'Message' }).fill('Bring a hat.')
  const waiting = async () =>
    (await held('msgstemp', 'messagesApproveNew')).filter(each => each.msgSubject === 'Only once').length
  await line.breaksAfter(
    () => press(page, 'Send'),
    async () => (await waiting()) === 1,
    async () => {
      // The server goes down after it has taken the message and before the page can ask again.
      // Whatever keeps the message from being entered twice must therefore outlast the server's
      // process.
      await school.kill()
      await school.start()
    },
  )
  await sees(page, 'Message has been posted')
  expect(await waiting()).toBe(1)
})

test('the passwords of new accounts are shown, though the line broke when they were made', async () => {
  const page = await visit('principal', desk, `/clsHome/${sixA}`)
  const line = await onBadLine(page)
  await way(page, '/useridcls').click()
  await press(page, 'Create IDs')
  await page.getByRole('radio', { name: 'Student' }).check()
  const office = await connectTo(school, 'principal')
  const accounts = () => office.call('getclsuserlist', sixA, 'GRN').then(({ result }) => JSON.stringify(result))
  // The list has to be read before the button is pressed, because a difference from this text is
  // the only sign that the accounts were made.
  const before = await accounts()
  await line.breaksAfter(
    () => press(page, 'Create Ids'),
    async () => (await accounts()) !== before,
  )
  office.close()
  const row = page.getByRole('dialog').locator('tbody tr').first()
  await row.waitFor()
  // The first cell is passed over; the next two are tried in a real sign-in, which shows that the
  // passwords on screen are those in force.
  const [, username, password] = await row.locator('th, td').allTextContents()
  const student = await connectTo(school)
  expect(await student.call('signIn', username, password)).not.toHaveProperty('error')
  student.close()
})
