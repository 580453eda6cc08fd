/*
 * Follows the school's records from the office's forms to the pages of teachers and families:
 * students and employees who come and leave, addresses, photos, leave, attendance and
 * announcements. Often two pages are open at once, and what is entered in one has to show in the
 * other without a reload. Clients without a page set the starting point or ask the service what it
 * has stored. The tests share one school, so the records they create get ids and names of their
 * own.
 */
import { readFileSync } from 'node:fs'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { addDays, dateOf, formatDay, today } from '../contract/days.ts'
import type { Student } from '../contract/people/student.ts'
import { connectTo } from './client.ts'
import { card, choose, fill, press, sees, updateApplication } from './hands.ts'
import { desk, journey, pasteRows, phone } from './school.ts'

const { school, visit } = journey()

/** Sends the dialog's form, waits for what the service says, and closes it. */
async function submit(page: Page, button: string, said: string) {
  // The answer is awaited before closing, so that the dialog isn't taken away while the service is
  // still at work. The text may stand anywhere on the page, the closing button only in the dialog.
  await press(page.getByRole('dialog'), button)
  await page.getByText(said).waitFor()
  await page.getByRole('dialog').getByRole('button', { name: 'Close' }).last().click()
}

async function openClass(teacher: Page, tile: string) {
  // Starts from a page that shows the card of the class and goes over the home of the class to the
  // tile. Despite the parameter's name it also serves a parent's page.
  await card(teacher, 'Class 5 A').getByRole('link', { name: 'More options' }).click()
  await teacher.locator('[data-screen=clsHome]').getByRole('link', { name: tile }).click()
}

test('the office admits a student, the teacher sees the card, and after the last day the student is gone', async () => {
  const [office, teacher] = await Promise.all([visit('principal', desk, '/studentupdate'), visit('teacher', phone)])
  // The teacher's page stays on this list while the office works, so the card has to come and go
  // by itself.
  await openClass(teacher, 'Group Info')
  // A locator is looked up at each use, so this one serves all dialogs that open in turn.
  const dialog = office.getByRole('dialog')
  await press(office, 'Add Student')
  // S1001 is taken already. The refusal must leave the form filled, since only the id is typed
  // anew afterwards.
  await fill(dialog, { 'Admission No': 'N/1', 'Student ID': 'S1001', 'Student Name': 'Nila Varma' })
  await fill(dialog, { 'Date of Joining': addDays(today(), -7), 'Mobile No(Mandatory)': '5550012345' })
  await press(dialog, 'Insert')
  await dialog.getByText('ID already exists!').first().waitFor()
  // A slash is allowed in an id, but it would split a path. In the address of the student's page
  // it must therefore appear as `%2F`, which is checked below.
  await fill(dialog, { 'Student ID': '12/34' })
  await press(dialog, 'Insert')
  await office.getByText('Basic Student record has been inserted').waitFor()

  await choose(office, 'Select Student', 'Nila Varma')
  await press(office, 'Add to a Group')
  await choose(dialog, 'Select Group/Class', '5 - A')
  await press(dialog, 'Insert')
  // The question about the fees lies over the dialog that led to it, hence `last()`. Only the form
  // of the sentence is checked, as the amount depends on the day.
  await sees(dialog.last(), /^Nila Varma owes [\d,]+ more/)
  await press(office, 'Store')
  await sees(office, 'Nila Varma has been added to 5-A from')
  await press(office, 'Close')
  await office.getByLabel('House').selectOption('Tiger House')
  await press(office, 'Update')
  await office.getByText('Student has been updated').waitFor()

  const nila = card(teacher, 'Nila Varma')
  await nila.getByRole('img', { name: 'Tiger House' }).waitFor()
  await press(nila, 'Nila Varma')
  await teacher.waitForURL('**/stdHome/GRN-12%2F34*')
  // Back to the list of the class, where the card is to disappear later.
  await teacher.goBack()

  await press(office, 'Left School')
  // 366 days make twelve full months even across a leap day: from 1 March 2024 they lead to 1
  // March 2023, whereas 365 would stop a day short.
  await fill(dialog, { 'Last day at School': addDays(today(), -366) })
  await sees(dialog, /^\d+ \w+ \d{4} was 12 months ago/)
  await fill(dialog, { 'Last day at School': addDays(today(), -1) })
  // A day so near needs no warning, and the one for the first date must not stay.
  await dialog.getByText(/months ago/).waitFor({ state: 'detached' })
  await press(dialog, 'Update')
  // The fees are asked about again on leaving, this time as an amount that is no longer owed.
  await sees(dialog.last(), /^Nila Varma owes [\d,]+ less/)
  await submit(office, 'Store', 'Nila Varma has left the school')
  // Put into the class only today, the child has had no day there.
  await nila.waitFor({ state: 'detached' })

  await office.goto(`${school.address}/schlStudentlist`)
  await office.getByRole('searchbox').fill('5550012345')
  // Whoever has left is out of the usual search, but the record is kept and comes back with the
  // inactive ones.
  await office.getByText('No Data available').waitFor()
  await press(office, 'Include Inactive')
  await press(card(office, 'Nila Varma'), 'Info')
  await office.getByRole('link', { name: 'Call 5550012345' }).waitFor()
})

test('a child of a name that is here already is added once the office has said that it is another', async () => {
  const page = await visit('principal', desk, '/studentupdate')
  const dialog = page.getByRole('dialog')
  await press(page, 'Add Student')
  // The id is new, so the name alone can stop this entry. Written with the surname first and a
  // comma, it must still be recognised as Ishaan Krishnan.
  await fill(dialog, { 'Admission No': 'N/7', 'Student ID': 'N7', 'Student Name': 'Krishnan, Ishaan' })
  await fill(dialog, { 'Date of Joining': today(), 'Mobile No(Mandatory)': '5550012346' })
  await press(dialog, 'Insert')
  await page.getByText(/Ishaan Krishnan \(S1001\), 5-A.*: the same name is here already/).waitFor()
  // The warning is no refusal: once confirmed, the entry goes in without being typed again.
  await press(page, 'Yes, it is another child')
  await page.getByText('Basic Student record has been inserted').waitFor()
})

test('the office engages an employee, and lets her go from the list of her class', async () => {
  const office = await visit('principal', desk, '/teacher')
  const dialog = office.getByRole('dialog')
  await press(office, 'Add Employee')
  await fill(dialog, { 'Employee ID': 'E900', 'Alternate Id': 'GV900', 'Employee Name': 'Uma Bhat' })
  await fill(dialog, { 'Date of Joining': today() })
  // This browser writes the month first.
  expect(await dialog.locator('[data-day]').getAttribute('data-day')).toBe(formatDay(today()))
  await press(dialog, 'Insert')
  await choose(office, 'Select Employee', 'Uma Bhat')
  await press(office, 'Add to a Group')
  await choose(dialog, 'Select Group/Class', '5 - A')
  await dialog.getByLabel('Role in the Group/Class').selectOption('Assistant')
  await submit(office, 'Add', 'Uma Bhat has been added to 5-A.')
  // The department is entered apart from the class; one does not bring the other along.
  await office.getByRole('tab', { name: 'Department/Location' }).click()
  await press(office, 'Add Location and Department')
  await dialog.getByLabel('Department').selectOption('LIB')
  await fill(dialog, { 'Date Valid From': today() })
  await press(dialog, 'Insert')
  await office.getByRole('row', { name: /Uma Bhat.*LIB/ }).waitFor()

  await office.goto(`${school.address}/clsList`)
  await office.getByRole('searchbox').fill('5-A')
  await office.getByRole('link', { name: /^5 - A/ }).click()
  await office.getByRole('link', { name: 'Group Info' }).click()
  await office.getByRole('tab', { name: 'Staff/Teachers' }).click()
  // There are two ways off the list: a change of status for one employee and “Remove” for the
  // other. After either one the card has to go.
  await press(card(office, 'Uma Bhat'), 'Status')
  await press(office, 'Yes, Change status!')
  await card(office, 'Uma Bhat').waitFor({ state: 'detached' })
  await press(office, 'OK')
  await press(card(office, 'Tarun Bose'), 'Remove')
  await press(office, 'Yes, remove!')
  await card(office, 'Tarun Bose').waitFor({ state: 'detached' })
})

// The rows give the path, the chooser, the name and the label of the tick, so both forms go
// through the same steps. `%s` in the title takes the path.
test.each([
  ['/studentupdate', 'Select Student', 'Zoya Sheikh', /^Student Status/],
  ['/teacher', 'Select Employee', 'Tarun Bose', /^Status\(Active/],
])('on %s, the tick of the status asks before somebody leaves', async (path, chooser, name, tick) => {
  const office = await visit('principal', desk, path)
  await choose(office, chooser, name)
  await office.getByLabel(tick).uncheck()
  await press(office, 'Update')
  // The dialog is picked by its text, so that “Cancel” is surely the answer to this question.
  await press(office.getByRole('dialog').filter({ hasText: 'has left School' }), 'Cancel')
  expect(await office.getByText('Not Active').count()).toBe(0)
  // The tick is not touched again: cancelling has to leave the form as it was, so that the same
  // press asks once more.
  await press(office, 'Update')
  await press(office, /^Yes, Change status/)
  await office.getByText('Not Active').waitFor()
})

test('a parent corrects the record and marks the home, which the school’s map then has', async () => {
  const principal = await connectTo(school, 'principal')
  // Takes away any place stored before. Otherwise the child could be on the map from the start,
  // and the last check would prove nothing.
  await principal.write('student', { update: 'GRN-S1001', change: { unset: ['loc'] } })
  // Asks the service anew each time, so it can be polled until the mark has arrived.
  const placed = async () => (await principal.call('mapcoordB', 'GRN')).result as { m1locname: string[] }
  expect((await placed()).m1locname).not.toContain('Ishaan Krishnan')

  const parent = await visit('parent', desk, '/stdHome/GRN-S1001')
  await parent.getByRole('link', { name: 'Edit Student Details' }).click()
  await parent.getByLabel('Address', { exact: true }).fill('4 Mango Lane')
  await press(parent, 'Update')
  // The address has changed for this child; the tick lets it change for the other record named in
  // the question as well.
  await parent.getByLabel('It has changed, and changes there too.').check()
  await press(parent.getByRole('dialog'), 'OK')
  await parent.locator('[data-screen=stdInfo]').getByText('4 Mango Lane').waitFor()
  await parent.getByRole('link', { name: 'Location Update' }).click()
  const map = parent.locator('[data-screen=student2map] .leaflet-container')
  // A click without a position hits the middle of the map, and the marker must be there before the
  // update is sent.
  await map.click()
  await map.locator('.leaflet-marker-icon').waitFor()
  await press(parent, 'Update')
  await expect.poll(async () => (await placed()).m1locname).toContain('Ishaan Krishnan')
  principal.close()
})

test('photos loaded in bulk and a new gallery reach the family', async () => {
  const [office, parent] = await Promise.all([visit('principal', desk, '/photoloader'), visit('parent', phone)])
  // The path is relative, so the tests have to be started from the project's root.
  const buffer = readFileSync('server/sample/files/Sports day.jpg')
  // The name given here, not the one on the disk, is what the last column of the pasted rows
  // refers to.
  await office.locator('input[type=file]').setInputFiles({ name: 'ishaan.jpg', mimeType: 'image/jpeg', buffer })
  // The rows go through the real clipboard, which a browser opens to a page only with these
  // permissions.
  await office.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  // Two rows with tabs between the cells, as a spreadsheet copies them. `s1001` must be found in
  // spite of its small letter, and `S0` belongs to nobody.
  const lines = ['s1001', 'S0'].map(id => `Update\t${id}\tStudent\tphotos\tishaan.jpg`).join('\n')
  await office.evaluate(text => navigator.clipboard.writeText(text), lines)
  await office.getByRole('textbox', { name: /, row 1$/ }).focus()
  await office.keyboard.press('Control+v')
  // The height of the content that doesn't fit into the box; 0 means that the sheet has grown with
  // its rows and needs no scrolling of its own.
  const hidden = () => office.locator('.sheet-box').evaluate(box => box.scrollHeight - box.clientHeight)
  // Measured only after the last pasted row is there, as an empty sheet would fit in any case.
  await office.getByRole('cell', { name: 'S0', exact: true }).waitFor()
  expect(await hidden()).toBe(0)
  await updateApplication(office)
  await office.getByText('Line 1: Loaded for Student s1001').waitFor()
  // The lines stand for themselves: the failure of the second does not undo the first, whose photo
  // reaches the parent's open page.
  await office.getByText(/Line 2: Error uploading.*nobody with this id/).waitFor()
  await parent.locator('img[src*="ishaan.jpg"]').first().waitFor()

  await office.goto(`${school.address}/imggalins`)
  await office.getByLabel(/^Type/).selectOption('Class')
  await choose(office, /^Select/, '5-A')
  await fill(office, { 'Gallery Description': 'The trip', Caption: 'On the bus', 'Copy url': '/bus.png' })
  await press(office, 'Add to Video-Image List')
  // The button has added another entry with the same labels, so `last()` is the new one; the first
  // already holds the bus.
  await office.getByLabel('Caption').last().fill('At the zoo')
  await office.getByLabel('Copy url').last().fill('/class.png')
  await press(office, 'Send')
  await office.getByText('Updated').waitFor()

  await parent.getByRole('tab', { name: 'Ishaan Krishnan' }).click()
  await openClass(parent, 'Photos News')
  const picture = parent.getByRole('button', { name: 'On the bus' })
  // Has to be seen before the office takes the gallery back, because waiting for `detached` also
  // ends at once if the picture was never there.
  await picture.waitFor()
  await parent.getByRole('button', { name: 'At the zoo' }).waitFor()
  await office.goto(`${school.address}/imggalupdt`)
  await card(office, 'The trip').getByRole('link', { name: 'Select' }).click()
  await office.getByRole('radio', { name: 'No' }).check()
  await press(office, 'Update')
  // The parent hasn't reloaded: withdrawing the gallery must empty a page that is already open.
  await picture.waitFor({ state: 'detached' })
})

test('a photo that only some browsers show is loaded as one that all do, and what can’t be read leaves the old one', async () => {
  const ids = ['GRN-S1011', 'GRN-S1012']
  // Connects anew for each reading, so the result is what the service has stored. The documents
  // received stay readable after the client is closed.
  const photos = async () => {
    const client = await connectTo(school, 'principal')
    for (const id of ids) await client.subscribe('studentone', id)
    client.close()
    return ids.map(id => client.documents.get(`student ${id}`)!.picture)
  }
  // Only the second child's photo is kept for comparison, because that is the one which must not
  // change.
  const [, before] = await photos()
  const office = await visit('principal', desk, '/photoloader')
  // One pixel, in a format whose file the service only saves.
  const bitmap = `424d3a0000000000000036000000280000000100000001000000010018${'00'.repeat(25)}ffffff00`
  // The first file is a real picture; the second is a few letters under the name of one, so
  // nothing can turn it into an image.
  await office.locator('input[type=file]').setInputFiles([
    { name: 'scan.bmp', mimeType: 'image/bmp', buffer: Buffer.from(bitmap, 'hex') },
    { name: 'phone.heic', mimeType: 'image/heic', buffer: Buffer.from('ftypheic') },
  ])
  await pasteRows(office, 'Update|S1011|Student|photos|scan.bmp', 'Update|S1012|Student|photos|phone.heic')
  await updateApplication(office)
  await office.getByText('Line 1: Loaded for Student S1011').waitFor()
  await office.getByText(/Line 2: Error uploading.*phone.heic is no picture that can be read here/).waitFor()
  const [first] = await photos()
  // The loaded photo ends in `.jpg` although a `.bmp` was chosen, so it has been converted on the
  // way. The failed line leaves the second child's photo exactly as it was.
  expect(await photos()).toEqual([expect.stringMatching(/scan\.jpg$/), before])

  // Taken again, it has the same name, and the kept list brings it in.
  await press(office, 'Load Saved Data')
  await press(office.getByRole('dialog'), 'Discard')
  // Rows and columns count from 0, so this is the first cell of the second line. Without its
  // `Update` the line for the unreadable file is not tried again.
  await office.locator('[data-row="1"][data-column="0"]').click()
  await office.keyboard.press('Delete')
  await updateApplication(office)
  // The file has the same name as before, yet the stored address must differ; with an equal one a
  // browser could go on showing its cached picture.
  await expect.poll(async () => (await photos())[0] !== first).toBe(true)
})

test('leave, attendance and a homework note of today are on the dashboard of the class', async () => {
  const [parent, teacher, principal] = await Promise.all([
    connectTo(school, 'parent'),
    connectTo(school, 'teacher'),
    connectTo(school, 'principal'),
  ])
  // The child's document is there only after subscribing, and the class id is read from it.
  await parent.subscribe('studentone', 'GRN-S1001')
  const { currClasses } = parent.documents.get('student GRN-S1001') as unknown as Student
  // The leave, the attendance and the note all go to this class, which has to be the 5 A whose
  // dashboard is opened at the end.
  const cls = currClasses![0]!.classId!
  // Start and end are the same day, so the leave is in force just today.
  const days = { leaveStartDate: dateOf(today()), leaveEndDate: dateOf(today()) }
  await parent.call('leaveStudentApply', {
    studentID: 'GRN-S1001',
    selectClass: [cls],
    leaveNote: 'Toothache',
    ...days,
  })
  // `place > 0` is false for the first child and true for the second. The two marks differ, so
  // exactly one of them can count as absent.
  const marks = ['GRN-S1001', 'GRN-S1004'].map((_id, place) => ({
    _id,
    checked: place > 0,
    checkedN: false,
    checkedN1: '',
    checkedN2: false,
  }))
  // The answer may carry other content, so only the absence of an error is checked.
  expect(await teacher.call('absRecord', 'GRN', cls, today(), marks, 'All Day', 'Regular')).not.toHaveProperty('error')
  const from = { msgRole: 'Teacher', msgFrom: 'from Teacher of Class 5 A', school: 'GRN', appr: cls }
  const note = { msgFor: 'Class', msgClass: [cls], msgType: 'HomeWork', msgSubject: 'Fractions', message: 'Page 12' }
  // Sending takes two steps: the message is first put down under an id of its own, then
  // `addMessages` sends the one with that id.
  expect(await teacher.write('msgstemp', { insert: { _id: 'fractions', ...from, ...note } })).toEqual({})
  await principal.call('addMessages', 'fractions', new Date())
  for (const client of [parent, teacher, principal]) client.close()

  // The page is opened after everything is stored, so this checks what the dashboard gathers when
  // it loads, not what arrives later.
  const page = await visit('teacher', phone)
  await openClass(page, 'Group Dashboard')
  for (const text of ['Toothache', 'Home Work: Fractions', 'Absent: 1']) await page.getByText(text).waitFor()
})

test('“Load more..” fetches the older announcements', async () => {
  const principal = await connectTo(school, 'principal')
  const from = { school: 'GRN', appr: 'GRN', msgRole: 'SchoolAdmin', msgFrom: 'from Green Valley' }
  const to = { msgFor: 'Admin', msgSchool: 'GRN', stdTeachMsg: ['Students'], msgType: 'WebApp' }
  const announce = async (_id: string) => {
    // The id is also the text and differs for each notice, so none replaces another.
    expect(await principal.write('msgstemp', { insert: { _id, ...from, ...to, message: _id } })).toEqual({})
    await principal.call('addMessages', _id, new Date())
  }
  // Sends `notice-0` to `notice-60` at once. There must be more of them than the page fetches at
  // first, or nothing older would be left to load.
  await Promise.all(Array.from({ length: 61 }, (_, count) => announce(`notice-${count}`)))
  // Closed only after all have been sent, since the calls run over this connection.
  principal.close()

  const parent = await visit('parent', desk, '/schlAnnounce')
  await parent.getByText('Page 1 of 2').waitFor()
  await press(parent, 'Next')
  await press(parent, 'Load more..')
  // The older ones are added behind those already there: the total grows from 2 to 3 while the
  // reader stays on page 2.
  await parent.getByText('Page 2 of 3').waitFor()
})
