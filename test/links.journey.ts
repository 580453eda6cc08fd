/*
 * What these tests share is the address: opened from a link, by Back, after a reload or in another
 * tab, it must lead to the same record about the same person. They also cover ids that hold a
 * slash, mistyped school codes and links in the news. Data is mostly prepared over direct
 * connections to the school, and the browser then has to find its way to it. Several checks look
 * inside one screen or region, so that a name shown elsewhere can't satisfy them.
 */
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { dateOf, today } from '../contract/days.ts'
import { sampleYear } from '../server/sample/year.ts'
import { connectTo } from './client.ts'
import { press, sees } from './hands.ts'
import { desk, journey, open, phone } from './school.ts'

const { school, visit } = journey()
const { year } = sampleYear()

const screen = (page: Page, name: string) => page.locator(`[data-screen=${name}]`)

test('a family finds its pages when the ids of child and class hold a slash', async () => {
  const office = await connectTo(school, 'principal')
  // The slash would split the path in two if it went into an address as it is. The name of the
  // class below holds one too.
  const studentID = '2024/002'
  const student = {
    schoolID: 'GRN',
    studentID,
    admissionNo: studentID,
    studentName: 'Nila Slash',
    status: true,
    doj: dateOf(today()),
  }
  // The calls run one after another in the order written. The student and the class therefore
  // exist before the one is put into the other and the parent is tied to the child.
  for (const [method, given] of Object.entries({
    insStudent: student,
    insClass: { schoolID: 'GRN', year: `${year}`, class1: 'LKG/UKG', typeOfClass: 'Main', status: true },
    stdAddGroup: { idSelected: `GRN-${studentID}`, groupsName: `GRN-${year}-LKG/UKG` },
    'users.roleUpdate': {
      userId: 'user-parent2',
      schoolId: 'GRN',
      parent: true,
      parentOf: [studentID],
      oDate: new Date(),
    },
  }))
    expect((await office.call(method, given)).error).toBeUndefined()
  office.close()

  const page = await visit('parent2', phone)
  await page.getByRole('link', { name: 'Student Menu' }).first().click()
  await sees(screen(page, 'stdHome'), 'Nila Slash')
  // After the reload only the address is left to say which child is meant, so the slash has to
  // survive being written into it and read back.
  await page.reload()
  await sees(screen(page, 'stdHome'), 'Nila Slash')
  await page.goBack()
  await page
    .getByRole('article', { name: /LKG\/UKG/ })
    .getByRole('link', { name: 'More options' })
    .click()
  await sees(screen(page, 'clsHome'), /LKG\/UKG/)
})

// Each row names who looks, the home to start from, the list, what to press there and whose name
// must show. In the last, the dot stands for exactly one character: "5-A" matches and "5 - A"
// doesn't.
test.each([
  ['parent', '/stdHome/GRN-S1001', '/stdResults', 'a[href^="/stdShowresults/"]', 'Ishaan Krishnan'],
  ['parent', '/stdHome/GRN-S1001', '/stdFeeInfo', 'a[href^="/stdFeeInfoOne/"]', 'Ishaan Krishnan'],
  ['teacher', '/stdHome/GRN-S1001', '/stdInternal', 'a[href^="/stdInternalOne/"]', 'Ishaan Krishnan'],
  ['teacher', `/clsHome/GRN-${year}-5-A`, '/clsWorklistTeach', 'article button', /5.A/],
])('the %s opens a record in a new tab, from %s and %s', async (person, home, list, way, whose) => {
  const page = await visit(person, desk, home)
  await page.locator('.region-right').waitFor()
  await open(page, list)
  await page.locator(`.region-right ${way}`).first().click()
  // The address must have left the list before it is copied, or the other tab would open the list
  // and not the record.
  await page.waitForURL(({ pathname }) => pathname !== list)
  // The new tab has the same sign-in, but none of what the first page holds in memory. The record
  // and the person beside it must come from the address.
  const other = await page.context().newPage()
  await other.goto(page.url())
  await sees(other.locator('.region-left'), whose)
  expect(other.url()).toBe(page.url())
})

// The code has two letters of GRN swapped. Both kinds of address must report it and still leave
// the parent at home and signed in.
test.each(['/a/GNR', '/sign-in/GNR'])('a parent who mistypes %s stays signed in', async address => {
  const page = await visit('parent', phone, address)
  await sees(page, 'There is no school with the code GNR.')
  await sees(screen(page, 'schlHome'), 'Ishaan')
})

test('a parent who looks at another school’s page stays signed in', async () => {
  const page = await visit('parent', desk, '/b/MINI')
  await sees(screen(page, 'sklmini'), 'Little Steps')
  await open(page, '/')
  await sees(screen(page, 'schlHome'), 'Ishaan')
})

test('a parent who signs in at another school’s address gets home', async () => {
  const page = await visit(undefined, phone, '/sign-in/MINI')
  await page.getByLabel('Username or email').fill('parent')
  await page.getByLabel('Password', { exact: true }).fill('orbilane')
  await press(page, 'Sign In')
  await sees(screen(page, 'schlHome'), 'Ishaan')
})

/** The children of whoever signs in so, by their ids. */
async function childrenOf(person: string): Promise<Record<string, string>> {
  const line = await connectTo(school, person)
  await line.subscribe('schools')
  // The children are taken from the document about the person's role, found by the start of its
  // key. An account without such a document makes this throw, so a test can't go on with an empty
  // list by mistake.
  const [, role] = [...line.documents].find(([key]) => key.startsWith('usrrole '))! as [string, any]
  line.close()
  return Object.fromEntries(
    role.alist.addInfo.stdlist.map((each: Record<string, string>) => [each.id, each.studentName]),
  )
}

// The last entry of a row gives the ids to visit with the name each must show. The principal's is
// a fixed class; the parent's is asked of the school when the test runs.
test.each([
  // Its dashboard needs more than is kept for pages that aren't on display.
  [
    'principal',
    desk,
    'dash1',
    'class',
    ['clsInfo', 'clsAbsence', 'clsDiary'],
    () => ({ [`GRN-${year}-5-A`]: '5 - A' }),
  ],
  ['parent', phone, 'schlHome', 'student', ['stdAttendence', 'stdResults'], childrenOf],
] as const)('from the home of the %s a page comes by link and by Back, about whom it was', async (...of) => {
  const [person, window, home, about, paths, subjectsOf] = of
  const page = await visit(person, window)
  // Each path is tried for each subject: three paths and one class make three rounds for the
  // principal. With more than one child, a page that comes back about the wrong one is found out.
  for (const path of paths)
    for (const [id, name] of Object.entries(await subjectsOf(person))) {
      await screen(page, home).waitFor()
      // The home must have finished loading before it is left, so that each round starts from the
      // same state.
      await expect.poll(() => page.locator('main .skeleton').count()).toBe(0)
      const isThere = () =>
        screen(page, path)
          .waitFor()
          .then(() => sees(page.locator('main'), name))
      await open(page, `/${path}?${about}=${id}`)
      await isThere()
      // Going home first puts the page one step back in the history. Back must then restore it
      // with the same subject, and the last line of the loop returns home for the next round.
      await open(page, '/')
      await screen(page, home).waitFor()
      await page.goBack()
      await isThere()
      await open(page, '/')
    }
})

/** What somebody does, as whom, so that another hears of it. */
const does = async (
  person: string,
  work: (line: Awaited<ReturnType<typeof connectTo>>) => Promise<{ error?: unknown }[]>,
) => {
  const line = await connectTo(school, person)
  // An error in the preparation fails the test here, rather than later as news that never comes.
  for (const { error } of await work(line)) expect(error).toBeUndefined()
  line.close()
}
const ishaan = { schoolID: 'GRN', classId: `GRN-${year}-5-A` }
/**
 * These four values are spread in after the record's id, so showMedicalRec gets six arguments with
 * its closing true, and infirmSendNurse gets five.
 */
const claimed = ['', '', '', new Date()]

// Each row holds who gets the news, the words of its link, what must show behind it, and the work
// by somebody else that causes it. The work is a function, so it runs within its own test and not
// while the table is built.
test.each([
  [
    'parent',
    'new medical record for Ishaan',
    'Chipped tooth',
    () =>
      does('nurse', async ({ write, call }) => [
        await write('studentother', {
          insert: {
            ...ishaan,
            _id: 'tooth',
            msgType: 'MedicalDiary',
            studentID: 'GRN-S1001',
            observationDate: dateOf(today()),
            dental: 'Chipped tooth',
          },
        }),
        await call('showMedicalRec', 'tooth', ...claimed, true),
      ]),
  ],
  [
    'nurse',
    'A medical event of Ishaan Krishnan waits for you',
    'Release',
    () =>
      does('teacher', async ({ write, call }) => [
        await write('studentmed', {
          insert: { ...ishaan, _id: 'nose', studentId: 'GRN-S1001', shortDesc: 'Nosebleed', needToSeeDr: true },
        }),
        await call('infirmSendNurse', 'nose', ...claimed),
      ]),
  ],
  [
    'parent',
    'is ready to be fetched',
    'Ready to Deliver',
    () =>
      does('tailor', async ({ subscribe, documents, write }) => {
        // The documents arrive through the subscription, so it has to be awaited before they are
        // searched.
        await subscribe('schoolsother', 'GRN', 'uniformId')
        const { code, sizes } = [...documents.values()].find(each => each.type === 'uniformId') as Record<
          string,
          string
        >
        const order = { schoolID: 'GRN', type: 'orderUniform', studentKey: 'GRN-S1001', code, nosReq: '1' }
        // The entries of the array are awaited in turn, so the order exists before its status is
        // changed. The size is the first in the comma-separated list.
        return [
          await write('studentextra', { insert: { ...order, _id: 'skirt', sizes: sizes!.split(',')[0] } }),
          await write('studentextra', {
            update: 'skirt',
            change: { set: { status: 'Ready to Deliver', delvDt: dateOf(today()) } },
          }),
        ]
      }),
  ],
  [
    'student',
    'has come back',
    /^Reserve$/,
    () =>
      does('librarian', async ({ subscribe, documents, call }) => {
        await subscribe('libBookList', 'GRN')
        // Takes whichever book is free, so the test isn't tied to one title. It does need at least
        // one to be available.
        const book = [...documents.values()].find(each => each.bookAvailable === 'Available')!
        const issue = { schoolID: 'GRN', bookInternalId: book._id, personType: 'Student', studentID: 'S1001' }
        const lent = await call('libAssignUpd', { ...issue, returnDate: dateOf(today()) })
        // The request falls between the loan and the return, since the news is about a book that
        // was out when it was asked for. The inner call checks its own result; the loan and the
        // return are checked by the outer one, after both are done.
        await does('student', async ({ call }) => [
          await call('requestlibBook', 'GRN', book._id, '', '', new Date(), `S${await ownId()}`),
        ])
        return [lent, await call('returnlibBook', 'GRN', book._id, '', new Date())]
      }),
  ],
])('the news of the %s “%s” lead to it', async (person, news, seen, happens) => {
  // Everything has happened before the page is opened, so the news must be there on arrival and
  // not only for those who were watching.
  await happens()
  const page = await visit(person, phone, '/dash1')
  await page.getByRole('link', { name: news }).first().click()
  await sees(page.locator('main'), seen)
})

/**
 * Standing below its use does no harm: the table only mentions it inside a function, which runs
 * after the whole module has been evaluated.
 */
const ownId = async () => Object.keys(await childrenOf('student'))[0]
