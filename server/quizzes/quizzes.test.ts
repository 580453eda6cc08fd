/*
 * Takes assessments and shared resources through a sample school, with calls and subscriptions
 * made as people of different roles. One store serves every test, so each assessment gets an id of
 * its own, and a test that moves a student or switches a class off puts that back. The helper
 * given sets up an assessment of three questions and returns the ways to answer it, to mark it and
 * to look up the attempt. Rights are checked by what a person holds or which error a call throws,
 * while results are mostly read from the store itself, past the read rules.
 */
import { beforeAll, describe, expect, test } from 'vitest'
import { Classes } from '../../contract/classes/kinds.ts'
import { addDays, today } from '../../contract/days.ts'
import { Notices } from '../../contract/messages/kinds.ts'
import {
  Attempts,
  QuizAnswers,
  QuizEntries,
  Quizzes,
  RepositoryEntries,
  RepositoryQuizzes,
  Resources,
} from '../../contract/quizzes/kinds.ts'
import { inOrder, type QuizEntry } from '../../contract/quizzes/quiz.ts'
import { sampleSchool } from '../testing.ts'

const { store, as, student, classNamed } = sampleSchool()
type Person = Awaited<ReturnType<typeof as>>

let teacher: Person
let parent: Person
let classId: string
let studentId: string
// Ids are looked up once by name, because the tests pass them to calls and use them in queries.
// Parent and teacher stay signed in throughout, so what they hold builds up from test to test.
beforeAll(async () => {
  teacher = await as('teacher')
  parent = await as('parent')
  classId = classNamed('5')._id
  studentId = student('Ishaan Krishnan')._id
})

const refused = 'You are not authorised'
const options = { option1: 'a', option2: 'b', option3: 'c' }
/**
 * The sequences are chosen so that order as text differs from order as numbers: "10" comes before
 * "2", and both before "A". The key of several is written untidily on purpose, as "3, 1". Together
 * the three questions are worth 1 + 2 + 3 = 6 marks.
 */
const questions: Record<string, Partial<QuizEntry>> = {
  one: { answerType: '2', ...options, answer: '2', answerMarks: '1', sequence: '2', answerDescription: 'Because' },
  several: { answerType: '4', ...options, answer: '3, 1', answerMarks: '2', sequence: '10' },
  open: { answerType: '3', answerMarks: '3', sequence: 'A' },
}
/**
 * Both days are counted from today: -2 and -1 give an assessment that ended yesterday, 0 and 0 one
 * that is open today only.
 */
const dates = (id: string, from: number, to: number) =>
  teacher.call('chgdtquizmainid', id, addDays(today(), from), addDays(today(), to))

/** An assessment that is open today, and the ways to answer and mark it. */
async function given(parentId: string) {
  await teacher.insert(Quizzes, {
    _id: parentId,
    classId,
    shortDesc: parentId,
    subId: 'SCI',
    gradeId: 'Grade5',
    longDesc: '.',
  })
  // Entry ids are made of the assessment and the question, such as order-several. The answer and
  // mark helpers build the same id, and several tests spell it out.
  for (const [name, entry] of Object.entries(questions))
    await teacher.insert(QuizEntries, {
      _id: `${parentId}-${name}`,
      parentId,
      docType: 'Question',
      question: name,
      ...entry,
    })
  await dates(parentId, 0, 0)
  // Called without a second argument this turns Show over, so it is called once here. A second
  // call would hide the assessment again.
  await teacher.call('showquizmain', parentId)
  const to = (name: string) => ({ parentId, questionId: `${parentId}-${name}`, studentId })
  return {
    answer: (name: string, ans: string, who = parent) => who.call('clsUpdAnsNew', { ...to(name), ans }, 0, 0, 0),
    mark: (marks: string, name = 'open') => teacher.call('clsUpdMarksOpenEnded', marks, 0, to(name)),
    // Read from the store and not from what a person holds, so it shows totals that a family may
    // not see yet.
    attempt: () => store.first(Attempts, { parentId, studentId }),
  }
}

describe('an assessment', () => {
  test('counts as answered once all its questions are, and not with the first', async () => {
    const { answer } = await given('progress')
    // Asks as the parent would, and digs the assessment out of its group, lesson and topic. The
    // flag comes from completedBy, which counts this student's filled answers against the number
    // of questions.
    const isAnswered = async () => {
      const { n } = await parent.call('getClsQuiz', 'GRN', classId, studentId, false)
      return n.flatMap(({ lessons }) => lessons.flatMap(each => each.topics)).find(each => each._id === 'progress')!.ans
    }
    // With one answer and then two, 1 and 2 are both less than 3, so it isn't done. The open
    // question brings the count to 3.
    for (const [name, ans] of [
      ['one', '2'],
      ['several', '1,3'],
    ] as const) {
      await answer(name, ans)
      expect(await isAnswered()).toBe(false)
    }
    await answer('open', '<p>So it is.</p>')
    expect(await isAnswered()).toBe(true)
  })

  test('lists its entries by their sequence as text, and refuses a key that is no option', async () => {
    await given('order')
    teacher.subscribe('classQuizMainOne', classId, 'order')
    // As text "10" < "2" < "A", so several comes first although 10 is the larger number.
    expect(teacher.holds(Quizzes).find(each => each._id === 'order')).toMatchObject({
      qlist: ['order-several', 'order-one', 'order-open'],
      qno: 3,
    })
    // Three ways for a key to be wrong: x is no position, 4 lies beyond the three options, and
    // type 2 doesn't go with the two positions that several has as its key.
    for (const set of [{ answer: '2,x' }, { answer: '4' }, { answerType: '2' as const }])
      await expect(teacher.update(QuizEntries, 'order-several', { set })).rejects.toThrow('position of the option')
    await expect(teacher.update(QuizEntries, 'order-one', { set: { answerMarks: 'many' } })).rejects.toThrow('number')
  })

  test('that is opened again takes answers to what was open, and none in place of those whose key was shown', async () => {
    const { answer } = await given('again')
    await answer('one', '1')
    // The first call ends the assessment yesterday, the second opens it again until tomorrow. On
    // the way back the answers given so far are sealed by the follow step of the Quizzes rule.
    await dates('again', -2, -1)
    await dates('again', -2, 1)
    await expect(answer('one', '2')).rejects.toThrow('yours stays')
    // Nothing had been answered here before the assessment was over, so there was nothing to seal.
    // The answer can be given and also changed.
    await answer('several', '1,3')
    await answer('several', '1')
  })

  test('is known with its score to a family that has changed the class, and takes no more answers', async () => {
    const { answer } = await given('farewell')
    await answer('one', '2')
    // The same grade has a second class, B, and S1001 is the number of the student whose answers
    // are used throughout.
    const [principal, next] = [await as('principal'), classNamed('5', 'B')._id]
    const move = (idSelected: string, toClass: string) =>
      principal.call('stdMoveGroup', { schoolID: 'GRN', idSelected, toClass, studentName: ['S1001'] })
    await move(classId, next)
    await expect(answer('one', '1')).rejects.toThrow(refused)
    // Evaluated after the move, so the attempt must still be scored although its student is no
    // longer in the class. The right answer to one gives 1 mark.
    await teacher.call('clsquizevaluate', 'farewell')
    await dates('farewell', -2, -1)
    // Asked for under the new class, yet the line of the assessment from the old one has to be in
    // the report.
    const lines = await parent.call('reportstdansclsquiz', false, next, studentId)
    expect(lines.find(line => line._id === 'farewell')).toMatchObject({ marks: 1 })
    const asked = { parentId: 'farewell', studentId }
    expect((await parent.call('getStdQuizDets', asked)).std).toEqual({
      studentName: 'Ishaan Krishnan',
      studentId: 'S1001',
    })
    // Later tests answer for this student in the first class and would be refused if the move
    // stayed.
    await move(next, classId)
  })

  test('scores choices as a set, and keeps marks given by hand when it is evaluated again', async () => {
    const { answer, mark, attempt } = await given('scores')
    await answer('one', '1')
    await answer('several', '3,1')
    await answer('open', '<p>Sunlight</p>')
    // Answers alone show no marks. They appear once the assessment is evaluated.
    expect(attempt()!.marks).toBeUndefined()
    await teacher.call('clsquizevaluate', 'scores')
    // The wrong choice gives 0 and "3,1" matches the key as a set for 2. The open answer waits for
    // a person, so 2 questions are assessed and 1 is not, out of 6 marks.
    expect(attempt()).toMatchObject({ tQuestions: 3, maxmark: 6, answered: 3, marks: 2, qAssessed: 2, qNotAssessed: 1 })
    // The open question is worth 3, so text, more than 3, less than 0 and an empty mark are all
    // refused.
    for (const marks of ['good', '4', '-1', '']) await expect(mark(marks)).rejects.toThrow('from 0 to 3')
    await expect(mark('1', 'one')).rejects.toThrow('by its key')
    // Gives a mark and reads back whether the answer now counts as correct. Only the full 3 does;
    // 2.5 is a partial mark. It is the last one given, so it is what the following totals use.
    const isCorrectWith = async (marks: string) => {
      await mark(marks)
      return store.first(QuizAnswers, { questionId: 'scores-open' })!.ecorrect
    }
    expect([await isCorrectWith('3'), await isCorrectWith('0'), await isCorrectWith('2.5')]).toEqual([
      true,
      false,
      false,
    ])
    // Neither evaluating again nor sending the same text again may drop the mark given by hand: 2
    // + 2.5 = 4.5, with nothing left to assess.
    await teacher.call('clsquizevaluate', 'scores')
    await answer('open', '<p>Sunlight</p>')
    expect(attempt()).toMatchObject({ marks: 4.5, qNotAssessed: 0 })
    // Lowering the worth to 1 caps the 2.5 at 1, so the total is 2 + 1 = 3. Raising it to 3 brings
    // 4.5 back, which shows that the cap doesn't overwrite the mark that was given.
    for (const [answerMarks, marks] of [
      ['1', 3],
      ['3', 4.5],
    ] as const) {
      await teacher.update(QuizEntries, 'scores-open', { set: { answerMarks } })
      expect(attempt()).toMatchObject({ marks })
    }

    // Half of the right set earns nothing, and a new text makes the old mark void: the total falls
    // to 0 and the open answer waits to be assessed again.
    await answer('several', '1')
    await answer('open', '<p>Rain</p>')
    expect(attempt()).toMatchObject({ marks: 0, qNotAssessed: 1 })
    // Without the open question, 1 + 2 = 3 marks and two answers remain, and the attempt follows
    // at once without a new evaluation.
    await teacher.remove(QuizEntries, 'scores-open')
    expect(attempt()).toMatchObject({ maxmark: 3, answered: 2 })
  })

  test('tells families keys and scores only when it is evaluated and closed', async () => {
    const { answer } = await given('keys')
    const family = await as('parent')
    family.subscribe('classQuizMainOneStd', classId, 'keys', studentId)
    await answer('one', '2')
    // Puts everything a family can get at into one text: the records it holds, the details and the
    // report. One pattern can then search all three ways for a leak.
    const known = async () =>
      JSON.stringify([
        [family.holds(QuizEntries), family.holds(QuizAnswers), family.holds(Attempts)],
        await family.call('getStdQuizDets', { parentId: 'keys', studentId }),
        (await family.call('reportstdansclsquiz', false, classId, studentId)).filter(line => line._id === 'keys'),
      ])
    const secrets = /"answer"|Because|ecorrect|emark|"marks"/
    // Goes through the states by turning Close over: closed but not evaluated, then open and
    // evaluated, and at last closed and evaluated. Only the last may show the key.
    await teacher.call('showquizmainClose', 'keys')
    expect(await known()).not.toMatch(secrets)
    await expect(answer('one', '1')).rejects.toThrow('closed')
    await teacher.call('showquizmainClose', 'keys')
    await teacher.call('clsquizevaluate', 'keys')
    expect(await known()).not.toMatch(secrets)
    await teacher.call('showquizmainClose', 'keys')
    expect(await known()).toContain('Because')
    expect(family.holds(Attempts)).toMatchObject([{ marks: 1, maxmark: 6 }])
  })

  test('takes answers on its days only, from the own family and among the options', async () => {
    const { answer } = await given('days')
    const classmate = await as('student')
    await answer('one', '2')
    await expect(answer('one', '1,2')).rejects.toThrow('none of the options')
    await expect(answer('one', '1', classmate)).rejects.toThrow(refused)
    await expect(classmate.call('getStdQuizDets', { parentId: 'days', studentId })).rejects.toThrow(refused)
    classmate.subscribe('classQuizMainOneStd', classId, 'days', studentId)
    // A classmate may read the questions, because the assessment is given to the class, but gets
    // none of the answers of the student named in the subscription.
    expect([classmate.holds(QuizEntries).length, classmate.holds(QuizAnswers)]).toEqual([3, []])
    // The subscription stays open while the first day moves to tomorrow, so the entries already
    // held have to disappear as well.
    await dates('days', 1, 2)
    expect(classmate.holds(QuizEntries)).toEqual([])
    await expect(answer('one', '1')).rejects.toThrow(refused)
    await dates('days', -2, -1)
    await expect(answer('one', '1')).rejects.toThrow('Date over')
  })

  test('stays shown and closed when two see to it at once', async () => {
    await given('both')
    // Both say that they saw it not shown and not closed, so both ask for the same end. Turning
    // the stored value over each time would have undone the first person's step.
    for (const person of [teacher, await as('principal')]) {
      await person.call('showquizmain', 'both', false)
      await person.call('showquizmainClose', 'both', false)
    }
    expect(store.get(Quizzes, 'both')).toMatchObject({ show: true, close: true })
  })

  test('is announced with the day it opens, and nobody is reminded of what they can’t answer', async () => {
    await given('notices')
    const notify = (type: '1' | '2') => teacher.call('notifyclsquiz', { _id: 'notices', type })
    await dates('notices', 1, 2)
    // Type 1 announces and may go out ahead of the first day, naming that day. Type 2 reminds, and
    // is refused both before the first day and after the last.
    await notify('1')
    expect(store.first(Notices, { 'data.post.msg': { $regex: /notices, open from/ } })).toBeDefined()
    await expect(notify('2')).rejects.toThrow('nobody was reminded')
    await dates('notices', -2, -1)
    await expect(notify('2')).rejects.toThrow('nobody was reminded')

    await dates('notices', 0, 1)
    // Hidden and then shown again. In spite of all these changes the parent must hold exactly one
    // notice that opens this assessment.
    await teacher.call('showquizmain', 'notices')
    await teacher.call('showquizmain', 'notices')
    const news = parent.holds(Notices).filter(each => each.data.post?.opens?.record === 'notices')
    expect(news.map(each => each.data.post!.msg)).toEqual([
      expect.stringMatching(/^Ishaan.*Changed .*: notices, to be/),
    ])
    // One answer out of three leaves it incomplete, so the family is still reminded, and just
    // once.
    await (await given('half')).answer('one', '2')
    await teacher.call('notifyclsquiz', { _id: 'half', type: '2' })
    const reminded = { userId: 'user-parent', 'data.post.msg': { $regex: /complete.*half/ } }
    expect(store.count(Notices, reminded)).toBe(1)

    const setActive = (status: boolean) => store.change(() => store.update(Classes, classId, { set: { status } }))
    await setActive(false)
    const reminding = (await as('principal')).call('notifyclsquiz', { _id: 'notices', type: '2' })
    // The class is switched on again whether the call fails or not, since the other tests use it.
    await expect(reminding.finally(() => setActive(true))).rejects.toThrow('nobody was reminded')
  })

  test.each(['driver', 'nurse', 'staffparent'])('of a class that isn’t theirs is closed to %s', async username => {
    const id = `for-${username}`
    await (await given(id)).answer('one', '2')
    const other = await as(username)
    other.subscribe('classQuizMainOne', classId, id)
    other.subscribe('classQuizMainOneStd', classId, id, studentId)
    expect([other.holds(QuizEntries), other.holds(QuizAnswers), other.holds(Attempts)].flat()).toEqual([])
    // Kept as functions so that each call starts only when its turn comes, and no rejection is
    // left waiting without a handler.
    for (const attack of [
      () => other.call('clsquizevaluate', id),
      () => other.call('moveclsquiztoschlrepo', id),
      () => other.call('reportstdansclsquiz', true, classId, ''),
      () => other.update(QuizEntries, `${id}-one`, { set: { answer: '1' } }),
      () => other.insert(QuizEntries, { parentId: id, docType: 'Placeholder', question: '.' }),
    ])
      await expect(attack()).rejects.toThrow(refused)
  })

  test('is copied with new entries and no answers, and leaves nothing behind when it is deleted', async () => {
    await (await given('source')).answer('one', '2')
    // Keeping the same assessment twice must leave a single one in the repository, with three
    // entries and not six.
    for (const _ of [1, 2]) await teacher.call('moveclsquiztoschlrepo', 'source')
    const [kept, ...more] = store.find(RepositoryQuizzes, { sourceId: 'source' })
    expect([more, store.count(RepositoryEntries, { parentId: kept!._id })]).toEqual([[], 3])
    await teacher.call('delquizmainid', 'source')
    expect([QuizEntries.cache, Attempts.cache].flatMap(cache => store.find(cache, { parentId: 'source' }))).toEqual([])

    await teacher.call('moveSchlQuizWork', 'GRN', classId, kept!._id, 0)
    const copy = store.first(Quizzes, { shortDesc: 'source' })!
    // The copy comes without Show and without a last day, so it is not given to the class until a
    // teacher sets both.
    expect([copy.show, copy.submitDt]).toEqual([undefined, undefined])
    const again = (await as('principal')).call('moveSchlQuizWork', 'GRN', classId, kept!._id, 0)
    await expect(again).rejects.toThrow('The class has it already')
    // The entries have new ids, but their sequence comes along: several, one, open, as in the
    // source.
    const entries = inOrder(store.find(QuizEntries, { parentId: copy._id }))
    expect(entries.map(each => each.question)).toEqual(['several', 'one', 'open'])
    await teacher.call('delSchlQuiz', 'GRN', kept!._id)
    expect(store.count(RepositoryEntries, { parentId: kept!._id })).toBe(0)
  })
})

describe('a resource', () => {
  test('given to three students reaches those three, and tells none of the others', async () => {
    const three = ['Ishaan Krishnan', 'Kabir Anand', 'Rohan Krishnan'].map(name => student(name).studentID)
    await teacher.insert(Resources, { _id: 'three', rType: 'student', typeIdStudent: three, descs: 'Extra' })
    // Signs in afresh, subscribes for one student and returns the part of the audience that this
    // person gets to see.
    const heldBy = async (username: string, name: string) => {
      const person = await as(username)
      person.subscribe('resList', 'student', student(name)._id)
      return person.holds(Resources).find(each => each._id === 'three')?.typeIdStudent
    }
    expect(await heldBy('student', 'Kabir Anand')).toEqual([three[1]])
    // Both children of this family are named, so both numbers are shown, though only one was asked
    // about. Kabir's number is left out.
    expect(await heldBy('parent', 'Rohan Krishnan')).toEqual([three[0], three[2]])
    expect(await heldBy('parent', 'Diya Krishnan')).toBeUndefined()
    expect(await heldBy('parent2', 'Zoya Sheikh')).toBeUndefined()
    // Kabir has the same resource, but asking by way of another child gets nothing, or he would
    // learn that the two share it.
    expect(await heldBy('student', 'Ishaan Krishnan')).toBeUndefined()
  })

  test('of the staff reaches no family, and only those give who are in charge', async () => {
    parent.subscribe('resList', 'schoolStaff', 'GRN')
    parent.subscribe('resList', 'allSchool', 'GRN')
    expect(new Set(parent.holds(Resources).map(each => each.rType))).toEqual(new Set(['allSchool']))
    await expect(teacher.insert(Resources, { rType: 'allSchool', descs: 'All' })).rejects.toThrow(refused)
    await expect(parent.insert(Resources, { rType: 'class', typeIdClass: [classId], descs: 'Ours' })).rejects.toThrow(
      refused,
    )
  })

  test('opens its link, also a changed one, and takes no script for one', async () => {
    const principal = await as('principal')
    const shared = { _id: 'link', rType: 'allSchool', descs: 'Link' } as const
    await expect(principal.insert(Resources, { ...shared, lurl: 'javascript:alert(1)' })).rejects.toThrow('must begin')
    await principal.insert(Resources, { ...shared, lurl: 'https://example.org/a' })
    await principal.update(Resources, 'link', { set: { lurl: 'https://example.org/b' } })
    // The card had opened the link itself, not a file, so attachURL follows the changed link. The
    // audience of a resource for the whole school is the school.
    expect(store.get(Resources, 'link')).toMatchObject({ attachURL: 'https://example.org/b', typeId: ['GRN'] })
  })
})
