/*
 * Takes campaigns of a sample school through preparation, launch, answers, reminders, closing and
 * cloning, and checks after such steps who is asked, who counts as done and what has been sent.
 * The helpers build on each other: `prepared` makes a draft with one question, `launched` sets it
 * going, `answer` responds as some account, and `targets`, `responded`, `listed` and `asked` read
 * the outcome from different sides. The tests share one store and run in order, so a change to
 * roles, classes or the clock reaches the later ones unless it is undone. Campaigns stay apart
 * because a counter gives them their ids.
 */
import { expect, test, vi } from 'vitest'
import { Accounts, RoleRecords } from '../../../contract/accounts/kinds.ts'
import { Classes } from '../../../contract/classes/kinds.ts'
import { addDays, dateOf, momentOn, today } from '../../../contract/days.ts'
import { Notices } from '../../../contract/messages/kinds.ts'
import { Students } from '../../../contract/people/kinds.ts'
import { compare } from '../../../contract/query.ts'
import type { CampaignForm } from '../../../contract/wellbeing/campaign.ts'
import { CampaignAnswers, CampaignQuestions, Campaigns } from '../../../contract/wellbeing/kinds.ts'
import type { QuestionForm } from '../../../contract/wellbeing/question.ts'
import { assignRoles } from '../../accounts/roleLists.ts'
import { changeMembership } from '../../classes/members/membership.ts'
import type { Rolls } from '../../classes/members/rolls.ts'
import { sampleSchool } from '../../testing.ts'
import { targetsOf } from './audience.ts'

const { store, as, sentTo, classNamed } = sampleSchool()
/**
 * The account `user-parent` answers for both of them. These are full ids with the school in front,
 * while `parentOf` in a role takes the bare number: 'S1005' there is 'GRN-S1005' in an answer.
 */
const [child, sibling] = ['GRN-S1001', 'GRN-S1002']
/**
 * Noon of a day counted from today, so `on(-1)` is yesterday and `on(1)` tomorrow.
 */
const on = (offset: number) => momentOn(addDays(today(), offset), '12:00')
let made = 0
/**
 * Reads the campaign anew on each call, because `targetsOf` goes by its present status: a running
 * one is worked out from classes and answers, a closed one gives the list stored at its closing.
 */
const targets = (id: string) => targetsOf(store, store.need(Campaigns, id))

/**
 * The default question is of type '1', for which '1' is reported as Yes and '2' as No. Its code is
 * stored in capitals, so 'q1' turns up as 'Q1' in later expectations.
 */
const question = (parentId: string, own: Partial<QuestionForm> = {}) => ({
  schoolId: 'GRN',
  parentId,
  questionCode: 'q1',
  question: 'Well?',
  sequence: 1,
  answerType: '1' as const,
  ...own,
})

/** A consent of one question for the parents of 5-A and 2-A, in preparation. */
async function prepared(own: Partial<CampaignForm> = {}) {
  const principal = await as('principal')
  const id = `campaign${++made}`
  await principal.call('addCamp', {
    _id: id,
    schoolId: 'GRN',
    campaignDesc: id,
    campaignType: 'consent',
    target: 'parent',
    ansOnce: true,
    inviteMailBody: 'Cover',
    firstMailBody: 'Request',
    reminderMailBody: 'Remember',
    msgClass: store.need(Campaigns, 'GRN-campaign-trip').msgClass,
    ...own,
  })
  // The id of the question follows from that of the campaign, and `answer` relies on this when it
  // isn’t told which question to answer.
  await principal.insert(CampaignQuestions, { _id: `${id}q`, ...question(id) })
  return { principal, id }
}

type Launched = Awaited<ReturnType<typeof launched>>
/**
 * The launch comes after the question is in, since a consent without any question is refused, and
 * a launched one no longer lets its questions be removed.
 */
async function launched(own?: Partial<CampaignForm>) {
  const { principal, id } = await prepared(own)
  await principal.call('campLaunch', id, 'progress')
  return { principal, id }
}

/**
 * Responds to one question about one student, as the account `by`. A memo is acknowledged by
 * giving the campaign’s own id as `id` and leaving out `ans`.
 */
const answer = async (masterId: string, about: string, ans?: string, { id = `${masterId}q`, by = 'parent' } = {}) =>
  (await as(by)).call(
    'updAnsNew',
    { masterId, keys: { id: about, type: 'Guardian', name: '' }, qlist: [{ id, ans }] },
    new Date(),
  )

/**
 * Gives the children whom the server counts as done, which isn’t the same as those with a stored
 * answer: a lone remark is stored without making a response whole.
 */
async function responded(id: string) {
  const { idlist } = await (await as('parent')).call('chkIfAns', id)
  return idlist.flatMap(each => (each.done ? each._id : []))
}

/**
 * The campaign’s entry in the profile of the parent’s own account, or undefined once the campaign
 * is removed.
 */
const listed = async (id: string) =>
  (await as('parent')).holds(Accounts)[0]!.profile?.camp?.clist?.find(each => each.id === id)

test('a parent answers once for each child, and is done when all are', async () => {
  const { principal, id } = await launched()
  await answer(id, child, '1')
  await expect(answer(id, child, '2')).rejects.toThrow('already')
  // One of two children is answered for, so the account as a whole is still in progress.
  expect((await listed(id))?.status).toBe('In Progress')
  await answer(id, sibling, '2')
  expect((await listed(id))?.status).toBe('Completed')

  const report = await principal.call('creport', { school: 'GRN', mid: id })
  // One Yes and one No were given, so Yes stands at 1 of 2, which is 50%.
  expect(report).toMatch(/Yes<\/td><td[^>]*>1<\/td><td[^>]*>50%/)
  expect(targets(id).filter(each => each.done)).toHaveLength(2)
})

test('the answer of an account that was tied to a wrong child goes with the tie, and the own family is asked', async () => {
  const { id } = await launched()
  const role = store.first(RoleRecords, { userId: 'user-parent' })!
  // Ties the account to a third student for a while, so that it can answer for somebody else’s
  // child.
  await store.change(() => assignRoles(store, { ...role, parentOf: [...role.parentOf!, 'S1005'] }))
  await answer(id, 'GRN-S1005', '1')
  await answer(id, child, '1')
  // What remains is the role with its first `parentOf`, so assigning it takes away the tie to
  // S1005 and leaves those to the own children.
  const { alist: _lists, ...given } = role
  await store.change(() => assignRoles(store, given))
  await answer(id, 'GRN-S1005', '2', { by: 'parent2' })
  const aids = () =>
    store
      .find(CampaignAnswers, { parentId: id })
      .map(each => each.aid)
      .sort()
  // The answer about S1005 went with the tie. What is left of `user-parent` is the one about its
  // own child, next to that of `user-parent2` about S1005.
  expect(aids()).toEqual(['user-parent', 'user-parent2'])
  await store.change(() => assignRoles(store, { ...given, parentOf: [] }))
  expect(aids()).toEqual(['user-parent2'])
  // The answer of `user-parent` comes back with the tie, without being given again: losing a tie
  // puts an answer aside and doesn’t destroy it.
  await store.change(() => assignRoles(store, given))
  expect(aids()).toEqual(['user-parent', 'user-parent2'])
})

test('a survey that is over keeps what was said by an account that is deleted later', async () => {
  const { id } = await launched()
  await store.change(() =>
    assignRoles(store, {
      userId: 'user-newcomer',
      schoolId: 'GRN',
      parent: true,
      parentOf: ['S1005'],
      oDate: new Date(),
    }),
  )
  await answer(id, 'GRN-S1005', '1', { by: 'newcomer' })
  // Moves the last day to yesterday straight in the store. This has to come before the tie is
  // changed, since in a running campaign the answer would go with the tie.
  await store.change(() => store.update(Campaigns, id, { set: { enDate: dateOf(addDays(today(), -1)) as never } }))
  // Assigning the role again with S1006 takes the tie to S1005 away, about whom the answer was
  // given. As the campaign is over, the answer stays.
  await store.change(() =>
    assignRoles(store, {
      userId: 'user-newcomer',
      schoolId: 'GRN',
      parent: true,
      parentOf: ['S1006'],
      oDate: new Date(),
    }),
  )
  expect(store.find(CampaignAnswers, { parentId: id })).toHaveLength(1)
})

test('nobody who is only admitted for next year is asked', async () => {
  const office = await as('principal')
  const coming = { schoolID: 'GRN', studentID: 'N1', admissionNo: 'N1', studentName: 'Tara', status: true }
  // The student has status true already but joins in 120 days, so status alone would not keep the
  // newcomer out.
  await office.call('insStudent', { ...coming, doj: dateOf(addDays(today(), 120)) })
  // An empty list of classes makes `targetsOf` go through the students of the school instead of
  // the rolls of classes, and the date of joining has to be heeded there too.
  const { id } = await launched({ msgClass: [] })
  expect(targets(id).map(each => each._id)).not.toContain('GRN-N1')
  // Leaves the store as it was. A later test expects as many targets as there are students with
  // status true, and this one would be counted there without being asked.
  await store.change(() => store.withoutRules.remove(Students, 'GRN-N1'))
})

test('a response shows at once and outlasts the closing, but rewrites no list of targets', async () => {
  const { principal, id } = await launched()
  const parent = await as('parent')
  principal.subscribe('campone', id)
  parent.subscribe('camplistopen')
  // Undefined means that the reader doesn’t hold the campaign at all, while an empty list means
  // that nobody in it has responded yet.
  const doneFor = (reader: typeof parent) =>
    reader
      .holds(Campaigns)
      .find(each => each._id === id)
      ?.targetList?.flatMap(each => (each.done ? each._id : []))
  const stored = store.need(Campaigns, id)

  await answer(id, child, '1')
  expect([doneFor(principal), doneFor(parent)]).toEqual([[child], [child]])
  await answer(id, sibling, '1')
  // With both children answered for, the campaign leaves the parent’s list of open ones, so there
  // is no target list left to read.
  expect(doneFor(parent)).toBeUndefined()
  // Compares by identity: the very same record is still in the store, so the answers were not
  // written into it. `targetsOf` adds who is done on reading.
  expect(store.need(Campaigns, id)).toBe(stored)

  await principal.call('campLaunch', id, 'complete')
  // From here on the list comes from the closed campaign itself, so this shows that closing has
  // written down both responses.
  expect(doneFor(principal)?.sort()).toEqual([child, sibling])
  expect((await listed(id))?.status).toBe('Completed')
})

test('a corrected answer replaces the first', async () => {
  const { id } = await launched({ ansOnce: false })
  await answer(id, child, '1')
  await answer(id, child, '2')
  // The array has to match in length as well, so a second record beside the first would fail here.
  expect(store.find(CampaignAnswers, { parentId: id })).toMatchObject([{ qlist: [{ ans: '2' }] }])
})

test('a consent tells that one parent refuses, whoever answers later', async () => {
  const { principal, id } = await launched({ ansOnce: false })
  // A second account gets the same children, so two parents can answer for one child.
  const { parentOf } = store.first(RoleRecords, { userId: 'user-parent' })!
  const mother = { userId: 'user-newcomer', schoolId: 'GRN', parent: true, parentOf, oDate: new Date() }
  await store.change(() => assignRoles(store, mother))
  const report = () => principal.call('creport', { school: 'GRN', mid: id })
  await answer(id, child, '2')
  await answer(id, child, '2', { by: 'newcomer' })
  // Both have said No, and as long as they agree the report names neither of them by account.
  expect(await report()).not.toContain('Parent of')
  await answer(id, child, '1', { by: 'newcomer' })
  // Now one says Yes and the other No about the same child, so the report gives both answers with
  // whose they are, and the later Yes doesn’t hide the refusal.
  expect((await report()).match(/(Yes|No) \([^)]+\)/g)).toEqual([
    'No (Deepa Krishnan)',
    'Yes (Parent of Ishaan Krishnan, Diya Krishnan, Rohan Krishnan)',
  ])
  // Answering once is meant for each account: the second parent may still answer after the first,
  // but not a second time.
  const once = await launched()
  await answer(once.id, child, '1')
  await answer(once.id, child, '2', { by: 'newcomer' })
  await expect(answer(once.id, child, '1', { by: 'newcomer' })).rejects.toThrow('already')
})

test('a response is whole without its remark, and an empty answer is none', async () => {
  const { principal, id } = await prepared({ ansOnce: false })
  // The remark is a second question that takes free text, while the first one wants Yes or No.
  const remark = { id: `${id}r` }
  await principal.insert(CampaignQuestions, {
    _id: remark.id,
    ...question(id, { questionCode: 'why', sequence: 2, answerType: '3' }),
  })
  await principal.call('campLaunch', id, 'progress')
  await answer(id, child, '1')
  await answer(id, sibling, 'Let me think', remark)
  // The child has the Yes or No without a remark, and is done. The sibling has a remark without
  // the Yes or No, and isn’t.
  expect(await responded(id)).toEqual([child])

  const open = await prepared({ ansOnce: false })
  // Here the free text is the one question there is, so it has to count for a response after all.
  await principal.update(CampaignQuestions, `${open.id}q`, { set: { answerType: '3' } })
  await principal.call('campLaunch', open.id, 'progress')
  const after = (ans: string) => answer(open.id, child, ans).then(() => responded(open.id))
  // The three run one after another on the same answer: a blank is no response, 'Agreed' is one,
  // and emptying it afterwards takes the response back.
  expect([await after(' '), await after('Agreed'), await after('')]).toEqual([[], [child], []])
})

test('the nameless answers of a survey never get names', async () => {
  const { principal, id } = await launched({ campaignType: 'survey' })
  await answer(id, child, '1')
  // The report of a consent can name who answered, so a change of type would expose those who
  // answered a survey.
  await expect(principal.update(Campaigns, id, { set: { campaignType: 'consent' } })).rejects.toThrow(
    "can't be changed",
  )
})

test.each([
  ['consent', { inviteMailBody: 'Something else' }],
  ['consent', { firstMailBody: 'Something else' }],
  ['consent', { campaignDesc: 'Something else' }],
  ['memo', { inviteMailBody: 'Something else' }],
] as const)('a %s takes %o only until somebody has agreed to it', async (campaignType, set) => {
  // Two campaigns of the same kind get the same change, so that the answer is the one difference
  // between the refusal and the success.
  const [answered, unanswered] = [await launched({ campaignType }), await launched({ campaignType })]
  const { principal, id } = answered
  await (campaignType === 'memo' ? answer(id, child, undefined, { id }) : answer(id, child, '1'))
  await expect(principal.update(Campaigns, id, { set })).rejects.toThrow("can't be changed")
  // When it ends and how it reminds is no part of what was agreed to, so both can still be changed
  // after an answer.
  await principal.update(Campaigns, id, { set: { enDate: on(9), reminderMailBody: 'Soon' } })
  await principal.update(Campaigns, unanswered.id, { set })
})

test('a note goes out only while it can be followed, and tells no family of another', async () => {
  const { principal, id } = await launched({ stDate: on(1) })
  const note = () => principal.call('campaignReminder', 'GRN', id, 'First')
  await expect(note()).rejects.toThrow('not begun')
  // Both dates move, which puts the whole run into the past: the refusal changes from not begun to
  // has passed.
  await principal.update(Campaigns, id, { set: { stDate: on(-3), enDate: on(-1) } })
  await expect(note()).rejects.toThrow('has passed')
  await principal.update(Campaigns, id, { set: { enDate: on(1) } })
  await note()
  const [mail] = sentTo(store.need(Accounts, 'user-parent').emails![0]!.address)
  // The recipients don’t stand in the header, so no family sees the address of another.
  expect([mail!.subject, mail!.header('To')]).toEqual([`Please respond: ${id}`, 'undisclosed-recipients:;'])
  expect(mail!.body).toMatch(new RegExp(`Green Valley: http.*/campaignlaunch/${id}`))
})

test('a memo is acknowledged for each child, even after its last day', async () => {
  // A memo is exempt from the last day, so it is answered here although it ended yesterday. A
  // consent with such an end refuses, as the next test shows.
  const { id } = await launched({ campaignType: 'memo', enDate: on(-1) })
  for (const each of [child, sibling]) await answer(id, each, undefined, { id })
  expect((await listed(id))?.status).toBe('Completed')
})

test('answers are taken only from the asked, to its questions, while it runs', async () => {
  const { principal, id } = await prepared()
  // Still in preparation, so even a parent who will be asked can’t answer yet.
  await expect(answer(id, child, '1')).rejects.toThrow()
  await principal.call('campLaunch', id, 'progress')
  // This account is no parent of the child, so it is refused although the campaign is running.
  await expect(answer(id, child, '1', { by: 'parent2' })).rejects.toThrow()
  await expect(answer(id, child, '3')).rejects.toThrow('no answer')
  // The question exists, but it belongs to another campaign.
  await expect(answer(id, child, '1', { id: 'GRN-campaign-trip-AGREE' })).rejects.toThrow('no such question')
  await principal.update(Campaigns, id, { set: { stDate: on(1) } })
  await expect(answer(id, child, '1')).rejects.toThrow('not begun')
  await principal.update(Campaigns, id, { set: { stDate: on(-3), enDate: on(-1) } })
  await expect(answer(id, child, '1')).rejects.toThrow('has passed')
  // The last day itself still counts: a campaign that ends today takes answers, while one that
  // ended yesterday didn’t.
  await principal.update(Campaigns, id, { set: { enDate: momentOn(today()) } })
  await answer(id, child, '1')
  await expect(principal.update(Campaigns, id, { set: { target: 'staff' } })).rejects.toThrow("can't be changed")
  await principal.call('campLaunch', id, 'complete')
  await expect(answer(id, sibling, '1')).rejects.toThrow('takes no answers')
  await expect(principal.call('campLaunch', id, 'progress')).rejects.toThrow()
})

test('a family gets its own targets and answers, and nothing before the launch', async () => {
  const parent = await as('parent')
  for (const code of ['photos', 'clubs', 'safety']) parent.subscribe('camponeu', `GRN-campaign-${code}`)
  // Three campaigns were subscribed to, but one list comes back, and it has just the family’s own
  // two children in it.
  expect(parent.holds(Campaigns).map(each => each.targetList?.map(target => target._id))).toEqual([[child, sibling]])
  expect(parent.holds(CampaignQuestions)).toHaveLength(1)
  expect(
    parent
      .holds(CampaignAnswers)
      .map(each => each.id)
      .sort(),
  ).toEqual([child, sibling])
  // `campone` is the view that the principal subscribes to elsewhere in these tests, and a parent
  // is refused it.
  expect(parent.subscribe('campone', 'GRN-campaign-photos')).toBe(false)
})

// Each row breaks one rule against the question already there, which has code q1 and sequence 1.
// 'Q1' clashes although its case differs, 'SEVEN77' has seven characters, the third row keeps the
// default sequence 1, and the last is of a type that needs options but brings none.
test.each([
  [{ questionCode: 'Q1', sequence: 2 }, 'Question code already exists!'],
  [{ questionCode: 'SEVEN77', sequence: 2 }, 'longer than 6'],
  [{ questionCode: 'Q2' }, 'Sequence number used!'],
  [{ questionCode: 'Q2', sequence: 2, answerType: '2' }, 'no option'],
] as const)('a second question %o is refused', async (own, why) => {
  const { principal, id } = await prepared()
  await expect(principal.insert(CampaignQuestions, question(id, own))).rejects.toThrow(why)
})

test('questions keep their order and only the options that count, and are fixed by the launch', async () => {
  const { principal, id } = await prepared()
  const options = { answerType: '2', numberOfOpt: '3', option1: 'a', option2: 'b', option3: 'c' } as const
  await principal.insert(CampaignQuestions, {
    _id: 'first',
    ...question(id, { questionCode: 'q0', sequence: 0, ...options }),
  })
  await principal.update(CampaignQuestions, 'first', { set: { numberOfOpt: '2' } })
  // Going down from three options to two drops the third from the record, so nothing is left over
  // that could no longer be chosen.
  expect(store.need(CampaignQuestions, 'first').option3).toBeUndefined()
  principal.subscribe('campone', id)
  // The question inserted last comes first, because its sequence 0 is below the 1 of the other.
  expect(principal.holds(Campaigns).find(each => each._id === id)?.surveyQ).toEqual([{ id: 'first' }, { id: `${id}q` }])
  await principal.call('campLaunch', id, 'progress')
  await expect(principal.remove(CampaignQuestions, 'first')).rejects.toThrow()
})

test('a campaign that names no class asks all families, and what asks nobody or nothing is not launched', async () => {
  const { principal, id } = await prepared({ msgClass: [] })
  expect(targets(id)).toHaveLength(store.count(Students, { schoolID: 'GRN', status: true }))
  // This class has no list of students at all, which `targetsOf` takes as an empty one.
  await store.change(() => store.put(Classes, { _id: 'GRN-empty', schoolID: 'GRN', class1: 'New', status: true }))
  await principal.update(Campaigns, id, { set: { msgClass: ['GRN-empty'] } })
  await expect(principal.call('campLaunch', id, 'progress')).rejects.toThrow('asks nobody')
  // With the staff as target there is somebody to ask again, so the refusal that follows can only
  // be for want of a question.
  await principal.update(Campaigns, id, { set: { target: 'staff', msgClass: [] } })
  await principal.remove(CampaignQuestions, `${id}q`)
  await expect(principal.call('campLaunch', id, 'progress')).rejects.toThrow('no question')
})

test('the report and the closing wait for nobody who has left the class', async () => {
  const aClass = classNamed('7')
  const { principal, id } = await launched({ msgClass: [aClass._id] })
  // Taken before anybody leaves, as the number that the later counts are measured against.
  const size = aClass.studentList!.length
  const leave = (place: number) =>
    store.change(() => changeMembership(store, rolls => rolls.leave(aClass._id, aClass.studentList![place]!._id!)))
  await leave(0)
  expect(await principal.call('creport', { school: 'GRN', mid: id })).toMatch(new RegExp(`Asked.*\\b${size - 1}\\b`))
  await leave(1)
  await principal.call('campLaunch', id, 'complete')
  // Two have left by now. Were there 30 at first, the report would show 29 and the closed campaign
  // would list 28.
  expect(targets(id)).toHaveLength(size - 2)
})

/** Whether each note on a campaign that a person has got stands among the news. */
async function asked(id: string, by = 'parent') {
  // A note stays in the store when it is no longer shown. So [true] is one note that still asks,
  // [false] one that has gone quiet, and an empty array would mean that none was ever made.
  const shown = (await as(by)).holds(Notices)
  return store
    .find(Notices, { userId: `user-${by}`, 'about.id': id })
    .map(({ _id }) => shown.some(each => each._id === _id))
}

test.each([
  ['First', 'Please respond'],
  ['Remind', 'Reminder'],
] as const)('the note %s asks nobody who has responded', async (type, lead) => {
  const { principal, id } = await launched()
  const msg = `${lead}: ${id}`
  await principal.call('campaignReminder', 'GRN', id, type)
  // The message may arrive after the call has returned, so this waits for it instead of looking
  // once.
  await expect.poll(() => sentTo('user-parent').filter(letter => letter.body.includes(msg))).toHaveLength(1)
  await answer(id, child, '1')
  expect(await asked(id)).toEqual([true])
  await answer(id, sibling, '1')
  await principal.call('campaignReminder', 'GRN', id, type)
  // One entry, and a hidden one: the second call has put no further note beside the first for a
  // family that has responded for both children.
  expect(await asked(id)).toEqual([false])
})

test('an administrator who is asked as a parent isn’t asked anew for each change of another student', async () => {
  const role = store.first(RoleRecords, { userId: 'user-principal' })!
  // Makes the administrator a parent of the child as well. The student changed below is the
  // sibling, who is none of theirs.
  await store.change(() => assignRoles(store, { ...role, parent: true, parentOf: ['S1001'] }))
  const { principal, id } = await launched({ msgClass: [] })
  await principal.call('campaignReminder', 'GRN', id, 'First')
  expect(await asked(id, 'principal')).toEqual([true])
  // Reads once before the change, so that the reading watched below is a repeated one.
  principal.holds(Notices)
  await store.change(() => store.update(Students, sibling, { set: { aboutYou: 'Tall' } }))
  const reading = vi.spyOn(store, 'matching')
  principal.holds(Notices)
  // The changed student doesn’t concern this account, so reading its notices again must not look
  // through the students.
  expect(reading.mock.calls.filter(([cache]) => cache === Students.cache)).toEqual([])
  reading.mockRestore()
  await principal.call('campLaunch', id, 'complete')
  // The role is given back, since the tests below go on with the same principal.
  await store.change(() => assignRoles(store, role))
})

const dates = (stDate: number, enDate: number) => (of: Launched) =>
  of.principal.update(Campaigns, of.id, { set: { stDate: on(stDate), enDate: on(enDate) } })
/**
 * Moves the date alone and leaves timers real, so that waiting still works. Whoever calls this has
 * to put the real clock back.
 */
const passDays = (count: number) => () =>
  vi.useFakeTimers({ toFake: ['Date'], now: momentOn(addDays(today(), count), '10:00') })

// The campaign runs from yesterday until seven days from now. Each row gives what silences it and,
// if there is a way back, what wakes it: eight days on is the first day after the end, and a later
// end makes it ask again.
test.each<[string, (of: Launched) => unknown, ((of: Launched) => unknown)?]>([
  ['is closed', ({ principal, id }) => principal.call('campLaunch', id, 'complete')],
  ['ended earlier, until its end is put off', dates(-3, -1), dates(-3, 5)],
  ['begins tomorrow, until then', dates(1, 5), passDays(1)],
  ['is over since midnight, until its end is put off', passDays(8), dates(0, 20)],
])('a campaign asks nobody while it %s', async (_, end, resume) => {
  const campaign = await launched({ stDate: on(-1), enDate: on(7) })
  await campaign.principal.call('campaignReminder', 'GRN', campaign.id, 'First')
  try {
    expect(await asked(campaign.id)).toEqual([true])
    await end(campaign)
    expect(await asked(campaign.id)).toEqual([false])
    await resume?.(campaign)
    // Closing has no way back and thus no `resume`, so the note must stay silent in that row.
    expect(await asked(campaign.id)).toEqual([!!resume])
  } finally {
    // Also runs when an expectation fails, as the tests below would otherwise go on with a moved
    // date.
    vi.useRealTimers()
  }
})

test('a campaign lists the classes of the school in their order', async () => {
  const { id } = await launched({ msgClass: [] })
  // A set keeps the order in which values first appear, so this is the order of the classes as the
  // targets run through them.
  const classes = [...new Set(targets(id).map(each => each.classDescription!))]
  expect(classes.length).toBeGreaterThan(9)
  expect(classes).toEqual([...classes].sort(compare))
})

test('a note goes to those who are in the class by then', async () => {
  const aClass = classNamed('2')
  const { principal, id } = await launched({ msgClass: [aClass._id] })
  // The sibling gets today as the day of leaving and counts as gone from the class, the only one
  // that the campaign asks.
  const studentList = aClass.studentList!.map(line => (line._id === sibling ? { ...line, dol: dateOf(today()) } : line))
  const reminders = async (studentList: typeof aClass.studentList) => {
    await principal.update('Classyear', aClass._id, { set: { studentList } })
    // Whether the call is refused doesn’t matter here, as the count of notes that follows decides.
    await principal.call('campaignReminder', 'GRN', id, 'Remind').catch(() => {})
    return store.count(Notices, { userId: 'user-parent', 'data.post.msg': `Reminder: ${id}` })
  }
  // The array is worked out from left to right: no reminder while the sibling has left, then one
  // after the first list is back. This also restores the class for later tests.
  expect([await reminders(studentList), await reminders(aClass.studentList)]).toEqual([0, 1])
})

test('a family comes and goes with the classes, without anybody asking for it', async () => {
  const { id } = await launched()
  const parent = await as('parent')
  parent.subscribe('camponeu', id)
  // Reads through the one subscription made above, so a change must reach the parent without
  // subscribing again.
  const asked = () => parent.holds(Campaigns).some(each => each.targetList?.some(target => target._id === child))
  const fiveA = classNamed('5')._id
  const change = (work: (rolls: Rolls) => unknown) => store.change(() => changeMembership(store, work))
  expect(asked()).toBe(true)
  await change(rolls => rolls.strike(store.need(Students, child)))
  expect(asked()).toBe(false)
  // Puts the child back into the class, from where a later test moves it on.
  await change(rolls => rolls.join(fiveA, store.need(Students, child)))
  expect(asked()).toBe(true)
})

test('a clone has the questions and no answers, and outlives what it was cloned from', async () => {
  const { principal, id } = await launched()
  await answer(id, child, '1')
  await principal.call('cloneCampaign', { school: 'GRN', mid: id })
  // The first campaign goes before its copy is looked at, so whatever the copy shows has to be its
  // own.
  await principal.remove(Campaigns, id)
  expect(store.find('Campaign', { parentId: id })).toEqual([])
  expect(await listed(id)).toBeUndefined()

  const copy = store.first(Campaigns, { campaignDesc: `Copy of ${id}` })!
  expect(copy.status).toBe('preparation')
  expect(targets(copy._id).some(each => each.done)).toBe(false)
  // The question is found under the id of the copy, so it was copied along and not shared.
  expect(store.find(CampaignQuestions, { parentId: copy._id })).toMatchObject([{ questionCode: 'Q1' }])
})

test('a clone whose class has been closed since is launched only for others', async () => {
  const [closed, running] = [classNamed('4'), classNamed('3')]
  const { principal, id } = await prepared({ msgClass: [closed._id] })
  // The class closes after the campaign has named it, so the clone takes over a class that is no
  // longer running. The launch refuses and says which one.
  await principal.update(Classes, closed._id, { set: { status: false } })
  await principal.call('cloneCampaign', { school: 'GRN', mid: id })
  const copy = store.first(Campaigns, { campaignDesc: `Copy of ${id}` })!
  await expect(principal.call('campLaunch', copy._id, 'progress')).rejects.toThrow('4 A')
  await principal.update(Campaigns, copy._id, { set: { msgClass: [running._id] } })
  await principal.call('campLaunch', copy._id, 'progress')
  expect(targets(copy._id)).toHaveLength(running.studentList!.length)
})

test.each(['abandon', 'delete', 'edit', 'close'])(
  'whoever was told of a memo hears of it by notice and mail after %s',
  async how => {
    const { principal, id } = await launched({ campaignType: 'memo' })
    await principal.call('campaignReminder', 'GRN', id, 'First')
    if (how === 'abandon' || how === 'close') await principal.call('campLaunch', id, how === 'close' ? 'complete' : how)
    if (how === 'delete') await principal.remove(Campaigns, id, 'slip')
    if (how === 'edit') await principal.update(Campaigns, id, { set: { campaignDesc: `${id}, on Tuesday` } })
    const notices = store.find(Notices, { userId: 'user-parent' }).flatMap(each => each.data.post!.msg)
    const [mail] = sentTo(store.need(Accounts, 'user-parent').emails![0]!.address)
    const known = `Please respond: ${id}`
    // What the family is left with. Giving up and deleting turn the notice into a retraction and
    // send a mail, an edit rewrites the notice without a mail of that subject, and a regular
    // closing leaves both as they were.
    const [notice, subject] = {
      abandon: [`Taken back: ${id}`, `Taken back: ${id}`],
      delete: [`Taken back: ${id}`, `Taken back: ${id}`],
      edit: [`${known}, on Tuesday`, known],
      close: [known, known],
    }[how]!
    // Exactly one notice is expected, so a change has to replace the first notice and not add
    // another.
    expect([notices.filter(each => each.includes(id)), mail!.subject]).toEqual([[notice], subject])
  },
)

test('who has responded counts in the class of that day and in the present one, and stays after leaving', async () => {
  const [two, three, five] = ['2', '3', '5'].map(name => classNamed(name)._id) as [string, string, string]
  const { id } = await launched({ msgClass: [two, three, five] })
  const groupsOf = (student: string) => targets(id).find(each => each._id === student)?.classes
  const change = (work: (rolls: Rolls) => unknown) => store.change(() => changeMembership(store, work))
  const move = (student: string, from: string, to: string) =>
    change(rolls => {
      // Joins the new class before moving on from the old one, within one change of the rolls.
      rolls.join(to, store.need(Students, student))
      rolls.moveOn(from, store.need(Students, student), to)
    })

  await move(sibling, two, three)
  await answer(id, sibling, '1')
  // The move came before the answer, so the sibling was in 3-A alone both on the day of answering
  // and now.
  expect(groupsOf(sibling)).toEqual(['3-A'])
  await answer(id, child, '1')
  try {
    passDays(1)()
    await move(child, five, three)
    // The child answered while in 5-A and is in 3-A a day later. Both count, the one for the day
    // of the answer and the other for the present.
    expect(groupsOf(child)).toEqual(['3-A', '5-A'])
  } finally {
    vi.useRealTimers()
  }
  // Back in real time, this is the day on which the sibling answered. Having left, it counts in no
  // class, and it is the response that keeps it among the targets.
  await change(rolls => rolls.leave(three, sibling))
  expect(groupsOf(sibling)).toBeDefined()
})
