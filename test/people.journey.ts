/*
 * Plays users of one school through browser pages and through direct client connections, to check
 * what they may see and change about children and employees. `visit` opens a page as a user, while
 * `connectTo` gives a client that writes, calls and subscribes without a page. A client prepares a
 * setting before the page that depends on it is opened or reloaded. Where something is forbidden,
 * the client asks for it directly, so the refusal has to come from the service and not from a
 * missing button.
 */
import { expect, test } from 'vitest'
import { dayAt } from '../contract/days.ts'
import { connectTo } from './client.ts'
import { desk, journey, phone } from './school.ts'

const { school, visit } = journey()

const diya = 'GRN-S1002'
/**
 * Other fields of the error may vary, but `refused: true` must be among them, so a failure of
 * another kind does not pass as a refusal.
 */
const refused = { error: expect.objectContaining({ refused: true }) }

test('a parent says how two of the children are, and is not asked again', async () => {
  const principal = await connectTo(school, 'principal')
  const opening = (optSklHappyParm2: string) =>
    principal.write('school', { update: 'GRN', change: { set: { optSklHappyParm2 } } })
  await opening('man')

  const page = await visit('parent', phone)
  // `setHours` returns milliseconds, so hours can be added to it further down: 10:00 plus 6 ×
  // 3,600,000 ms is 16:00.
  const morning = new Date().setHours(10, 0, 0, 0)
  // Only the page's date stands still; its timers run on, so waiting still works. The reload then
  // starts the page at that hour.
  await page.clock.setFixedTime(morning)
  await page.reload()
  // It opens by itself.
  const feeling = (name: string) => page.getByRole('group', { name: `How is ${name} feeling` })
  await feeling('Ishaan Krishnan').getByRole('radio', { name: 'Happy' }).check()
  await feeling('Diya Krishnan').getByRole('radio', { name: 'Sad' }).check()
  const about = page.getByRole('region', { name: 'Diya Krishnan' })
  await about.getByRole('radio', { name: 'Would you like help from School' }).check()
  // A name given as a string matches a part of the label, so the label may go on after “Does
  // Diya”.
  await about.getByRole('group', { name: 'Does Diya' }).getByRole('radio', { name: 'No' }).check()
  // Rohan has been left out on purpose: submitting must first ask about him, and the answer “that
  // is all” must be enough.
  await page.getByRole('button', { name: 'Submit' }).click()
  await page.getByText('You haven’t said how Rohan Krishnan is feeling.').waitFor()
  await page.getByRole('button', { name: 'Yes, that is all' }).click()
  await page.getByText('Noted.').waitFor()

  const bar = page.getByRole('navigation', { name: 'Shortcuts' })
  await bar.getByRole('link', { name: 'Dashboard' }).waitFor()
  await page.reload()
  await bar.getByRole('link', { name: 'Dashboard' }).waitFor()
  // `count()` does not wait, and a page that isn't drawn yet would give 0 too. That is why the
  // link in the bar is awaited after the reload.
  expect(await page.getByText('Can we have a moment?').count()).toBe(0)

  // After the lessons the school asks once more; the bar leads there from any page.
  await page.clock.setFixedTime(morning + 6 * 3_600_000)
  await page.reload()
  await feeling('Ishaan Krishnan').waitFor()
  await page.getByRole('button', { name: 'Close' }).click()
  await bar.getByRole('button', { name: 'Help' }).click()
  await feeling('Ishaan Krishnan').waitFor()
  // The setting belongs to the whole school, which the following tests share, so 'man' must not
  // stay behind for their pages.
  await opening('opt')
  principal.close()
})

test('a parent opens the second child’s home and all that the school knows of the child', async () => {
  const page = await visit('parent', phone)
  await page.getByRole('tab', { name: 'Diya Krishnan' }).click()
  await page.getByRole('tabpanel').getByRole('link', { name: 'More options' }).first().click()
  const home = page.locator('[data-screen=stdHome]')
  await home.getByRole('heading', { name: 'Diya Krishnan' }).waitFor()
  expect(await home.getByRole('link', { name: 'Internal' }).count()).toBe(0)
  await home.getByRole('link', { name: 'Student Info' }).click()
  const info = page.locator('[data-screen=stdInfo]')
  await info.getByRole('button', { name: 'View More' }).click()
  await info.getByText(/\/0002$/).waitFor()
  await info.getByRole('link', { name: /^Call/ }).first().waitFor()
  expect(await info.getByRole('button', { name: 'Change Status' }).count()).toBe(0)

  // The field has something to say once it is left: the sheet grows, and its cross moves up.
  await info.getByRole('button', { name: 'Add Sibling' }).click()
  const sheet = page.getByRole('dialog', { name: 'Add Sibling Information' })
  await sheet.getByRole('combobox').fill('A child whom nobody knows')
  // The click itself takes the focus from the field, so the sheet can change between press and
  // release. It has to close all the same.
  await sheet.getByRole('button', { name: 'Close' }).click()
  await sheet.waitFor({ state: 'detached' })
})

test('another parent gets nothing of it', async () => {
  const other = await connectTo(school, 'parent2')
  expect(await other.subscribe('studentone', diya)).toBe(false)
  expect(await other.subscribe('imagesgallery', diya)).toBe(false)
  expect(await other.subscribe('teacherSingle', 'GRN-E104')).toBe(false)
  // A refused subscription must leave no document behind either. Keys are a kind and an id, as in
  // `student GRN-S1001`, so the start of the key tells what has arrived.
  expect([...other.documents.keys()].filter(key => /^(student|happy|teacher)/.test(key))).toEqual([])

  const today = dayAt(new Date())
  const sparm = { student1: true, studentId1: diya, gdfDt: today, gdfFlgType: 'Pre' }
  expect(await other.call('gdfUpdate', { happy1: 'Sad', sparm, schoolID: 'GRN' })).toEqual(refused)
  expect(await other.call('addSibling', { studentId: 'GRN-S1005', sibling: ['S1002'] })).toEqual(refused)
  other.close()
})

test('a student who leaves a class is off its roll, and the family sees it at once', async () => {
  const [teacher, parent] = [await connectTo(school, 'teacher'), await connectTo(school, 'parent')]
  // Reads the documents anew at each call, so that the poll below sees the list change.
  const classes = () => (parent.documents.get('usrrole role-parent') as any).alist.addInfo.classlistKey as string[]
  // Taken before the removal, since afterwards the list no longer has the class to be found.
  const [of] = classes().filter(id => id.endsWith('-5-A'))
  await parent.subscribe('studentone', 'GRN-S1001')
  // Has the same arguments as the teacher's call, so the refusal depends on who asks. It goes
  // first, while the child is still in the class.
  expect(await parent.call('changeStd', 'GRN-S1001', 'S1001', of, 'GRN', 'remove', new Date())).toEqual(refused)
  expect(await teacher.call('changeStd', 'GRN-S1001', 'S1001', of, 'GRN', 'remove', new Date())).toEqual({})
  await expect.poll(classes).not.toContain(of)
  // An array in `toMatchObject` is compared in full length: `oldClasses` must hold exactly one
  // entry, while `currClasses` may still hold other classes.
  await expect
    .poll(() => parent.documents.get('student GRN-S1001'))
    .toMatchObject({
      currClasses: expect.not.arrayContaining([expect.objectContaining({ classId: of })]),
      oldClasses: [expect.objectContaining({ classId: of, status: false })],
    })
  teacher.close()
  parent.close()
})

test('employees keep their own record up to date, and nobody else’s', async () => {
  const page = await visit('teacher', desk)
  await page.getByRole('link', { name: 'Staff Info' }).click()
  await page.getByRole('button', { name: 'Edit' }).click()
  await page.getByLabel('Hobbies and Interest').fill('Kites')
  await page.getByRole('button', { name: 'Update' }).click()
  await page.locator('[data-screen=teacherInfo]').getByText('Kites').waitFor()

  const teacher = await connectTo(school, 'teacher')
  const write = (id: string, set: object) => teacher.write('teacher', { update: id, change: { set } })
  // One write tries the field `points`, the other a different record; the service has to refuse
  // both, as no form stands in between.
  expect(await write('GRN-E104', { points: 500 })).toEqual(refused)
  expect(await write('GRN-E105', { yourInterests: 'Kites' })).toEqual(refused)
  teacher.close()
})
