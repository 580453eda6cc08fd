/*
 * Plays homework, class work and the repository through the calls of signed-in people, and checks
 * what the store holds and what each person receives. One sample school serves the whole file, so
 * records, notices and moved students stay for the tests that follow, and the order of the tests
 * matters. Most homework tests set out a task with given, let a family respond with answer, and
 * then shift the dates to reach the next state without waiting. Where a state can't be reached by
 * a call, the test writes to the store itself through store.change.
 */
import { beforeAll, describe, expect, test } from 'vitest'
import { Classes } from '../../contract/classes/kinds.ts'
import { addDays, dateOf, formatDay, today } from '../../contract/days.ts'
import { isAfterSolution } from '../../contract/homework/homework.ts'
import { ClassworkItems, HomeWorkAnswers, HomeWorks, RepositoryHomeWorks } from '../../contract/homework/kinds.ts'
import { Notices } from '../../contract/messages/kinds.ts'
import { Students } from '../../contract/people/kinds.ts'
import { Quizzes } from '../../contract/quizzes/kinds.ts'
import { sampleSchool } from '../testing.ts'

const { store, as, classNamed, listsOf } = sampleSchool()
/**
 * Derived from as, so that it follows whatever a signed-in person can do.
 */
type Person = Awaited<ReturnType<typeof as>>

let teacher: Person
let parent: Person
let classId: string
/**
 * Looked up when called, not when the file loads; a name that is not in the school fails at once
 * on reading _id.
 */
const student = (studentName: string) => store.first(Students, { studentName })!._id
const ishaan = () => student('Ishaan Krishnan')
// Signing in is asynchronous, so these variables have no value until this has run; code directly
// inside a describe must not read them.
beforeAll(async () => {
  teacher = await as('teacher')
  parent = await as('parent')
  classId = classNamed('5')._id
})

/**
 * Offsets count from today: days(-2, -1) is a period that ended yesterday. The as const makes it a
 * pair, which can be spread into the two date arguments of a call.
 */
const days = (from: number, to: number) => [addDays(today(), from), addDays(today(), to)] as const
const refused = 'You are not authorised'
/**
 * The word Ganga stands in the solution and nowhere else in the task, so finding it in what a
 * family received means that the solution got out.
 */
const task = {
  shortDesc: 'Rivers',
  subId: 'SOC',
  docType: 'Essay',
  gradeId: 'Grade5',
  evaluated: false,
  reuse: true,
  longDesc: '<p>Name three.</p>',
  ansDesc: '<p>Ganga</p>',
}

/**
 * Dates come before showing, because homework without dates can't be shown. By default the period
 * is today alone, which is still open while the test runs.
 */
async function given(_id: string, from = 0, to = 0) {
  await teacher.insert(HomeWorks, { _id, classId, ...task })
  await teacher.call('chgdtclshomeworkid', _id, ...days(from, to))
  await teacher.call('showclshomeworkid', _id)
}
/**
 * Gives back the stored answer, whose _id the tests need for marking.
 */
const answer = (who: Person, parentId: string, studentId: string, ansDesc = 'Mine') =>
  who.call('insStdHomeWork', { parentId, studentId, ansDesc })

describe('homework', () => {
  test('begins hidden, in the name of its writer, and reaches families without its solution', async () => {
    // The sent show and creationBy must both lose: the server decides that new homework is hidden
    // and who wrote it. The subject is filled in from subId.
    await teacher.insert(HomeWorks, { _id: 'new', classId, ...task, show: true, creationBy: 'Somebody' })
    expect(store.get(HomeWorks, 'new')).toMatchObject({
      show: false,
      creationBy: 'Asha Sundaram',
      subject: 'Social Studies',
    })
    // Subscribing while the homework is hidden brings nothing, and the same subscription must
    // deliver it once it is shown, without a second call.
    parent.subscribe('classHomeWorkOne', 'GRN', 'new')
    expect(parent.holds(HomeWorks)).toEqual([])
    await expect(teacher.call('showclshomeworkid', 'new')).rejects.toThrow('Set Dates first')
    // From the day after tomorrow until tomorrow: the last day lies before the first.
    await expect(teacher.call('chgdtclshomeworkid', 'new', ...days(2, 1))).rejects.toThrow('before the release')
    await teacher.call('chgdtclshomeworkid', 'new', ...days(0, 1))
    await teacher.call('showclshomeworkid', 'new')
    expect(parent.holds(HomeWorks)).toMatchObject([{ longDesc: task.longDesc }])
    // Searches what was sent and not just what is held now, so a solution that was delivered and
    // then withdrawn would be found too.
    expect(JSON.stringify(parent.deliveries)).not.toContain('Ganga')
  })

  // Each row replaces or adds one field of a task that is otherwise accepted, so the refusal can
  // be put down to that field.
  test.each([
    [{ evaluated: true }, 'Specify credits'],
    [{ subId: 'LAT' }, 'no such subject'],
    [{ attachURL1: 'javascript:alert(1)' }, 'must begin with'],
  ])('is refused with %j', (wrong, why) =>
    expect(teacher.insert(HomeWorks, { classId, ...task, ...wrong })).rejects.toThrow(why),
  )

  test('takes one answer for each student until the end of its last day, and then tells marks and solution', async () => {
    await given('road')
    await answer(parent, 'road', ishaan(), 'First')
    // The second answer takes the place of the first: the expected list below has one element, and
    // matching a list also compares its length.
    const { _id, creationBy } = await answer(parent, 'road', ishaan(), 'Second')
    expect(creationBy).toBe('Parent of Ishaan Krishnan')
    expect(store.find(HomeWorkAnswers, { parentId: 'road' })).toMatchObject([{ ansDesc: 'Second' }])
    // Marked while the last day is still running, so the next checks can show that the mark stays
    // back until then.
    await teacher.call('insTeachHomeWork', { parentId: _id, tcomment: 'Good', tmark: 'A' })

    // Asks for status, solution and report line together. The date in 2999 plays a device whose
    // clock is far ahead; the outcome must depend on the day of the server, or the solution could
    // be fetched early.
    const known = async () => ({
      status: await parent.call('chkstdansclshomework', 'road', ishaan(), new Date(2999, 0)),
      solution: await parent.call('getansclshomework', 'road', new Date(2999, 0)),
      line: (await parent.call('reportstdansclshomework', false, classId, ishaan())).find(line => line._id === 'road'),
    })
    expect(await known()).toMatchObject({ status: { open: true, eval: false }, solution: null })
    // A third answer is accepted although the teacher has marked, and neither its reply nor the
    // report may give away the comment.
    expect(JSON.stringify([await known(), await answer(parent, 'road', ishaan(), 'Third')])).not.toContain('Good')

    // Moving the period into the past ends it at once. Now the mark, which outlived the third
    // answer, and the solution come out together.
    await teacher.call('chgdtclshomeworkid', 'road', ...days(-2, -1))
    expect(await known()).toMatchObject({
      status: { open: false, eval: true, ansdet: { tmark: 'A' } },
      solution: { ansDesc: task.ansDesc },
      line: { stdScore: 'A', stdAns: 'Yes' },
    })
    await expect(answer(parent, 'road', ishaan())).rejects.toThrow('Date over')

    // A longer period lets answers in again after the solution was to be seen. This one repeats
    // the solution word for word, and isAfterSolution must tell from the homework and the answer
    // that it came too late to count as the child's own.
    await teacher.call('chgdtclshomeworkid', 'road', ...days(-2, 2))
    const again = await answer(parent, 'road', ishaan(), task.ansDesc)
    expect(isAfterSolution(store.need(HomeWorks, 'road'), again)).toBe(true)
    // The createdDt says which answer the teacher had on the screen. A date in 1970 doesn't fit
    // the stored answer, so the mark is refused instead of landing on words the teacher hasn't
    // read.
    await expect(
      teacher.call('insTeachHomeWork', { parentId: _id, tcomment: 'Good', tmark: 'A' }, { createdDt: new Date(0) }),
    ).rejects.toThrow('Somebody else')
  })

  test('keeps a child’s answer from classmates, and a class’s homework from other children', async () => {
    await given('private')
    await answer(parent, 'private', ishaan())
    // This student is in the same class, so the homework itself is open to them; what is tested is
    // the line between them and Ishaan's answer.
    const classmate = await as('student')
    classmate.subscribe('classHomeWorkOne', 'GRN', 'private')
    expect(classmate.holds(HomeWorkAnswers)).toEqual([])
    // Asking with the id of another child isn't an error here, but the status comes without the
    // answer.
    expect((await classmate.call('chkstdansclshomework', 'private', ishaan(), 0)).ansdet).toBeUndefined()
    await expect(answer(classmate, 'private', ishaan())).rejects.toThrow('Not able to find')
    // The true asks for the report of the whole class, which is not for students.
    await expect(classmate.call('reportstdansclshomework', true, classId, '')).rejects.toThrow(refused)
    await expect(classmate.call('getClslRepo', 'GRN', classId, ishaan(), false)).rejects.toThrow(refused)
    // The parent may answer for Ishaan, as above, but not for any student they care to name.
    await expect(answer(parent, 'private', student('Diya Krishnan'))).rejects.toThrow(refused)
  })

  test('reminds only those who have not answered', async () => {
    await given('remind')
    await answer(parent, 'remind', ishaan())
    // Type '2' is the reminder; type '1', used further down, announces new homework.
    await teacher.call('notifyclshomeworkid', { _id: 'remind', type: '2' })
    const told = store.find(Notices, { 'data.post.msg': { $regex: /Please complete.*Rivers/ } })
    // Ishaan has answered, so his parent is missing from the list. Sorting makes the comparison
    // independent of the order in which notices were written.
    expect(told.map(notice => notice.userId).sort()).toEqual(['user-parent2', 'user-student'])
  })

  test('is told anew when its name or its dates change, in place of the old words', async () => {
    await given('moved', 0, 5)
    // Reads the notices about this homework that the parent holds at the moment, so a replaced
    // notice shows up as one text and not two.
    const news = () => parent.holds(Notices).flatMap(each => (each.about?.id === 'moved' ? each.data.post!.msg : []))
    // Nobody has been told about the homework yet, so there is no notice to correct and a change
    // of dates stays silent.
    await teacher.call('chgdtclshomeworkid', 'moved', ...days(0, 4))
    expect(news()).toEqual([])
    await teacher.call('notifyclshomeworkid', { _id: 'moved', type: '1' })
    // A new description alone leaves the notice as it was: it still says New, not Changed.
    await teacher.update(HomeWorks, 'moved', { set: { longDesc: 'Name four.' } })
    expect(news()).toEqual([expect.stringMatching(/New assignment in .*Rivers/)])
    await teacher.call('chgdtclshomeworkid', 'moved', ...days(0, 2))
    // The new text must name the new last day, two days from now, and be the single one left.
    expect(news()).toEqual([expect.stringMatching(`Changed assignment in .*Rivers, .*${formatDay(days(0, 2)[1])}`)])
    // This call switches between shown and hidden. The homework was shown by given, so here it
    // becomes hidden and its notice goes; the rename that follows is told to nobody.
    await teacher.call('showclshomeworkid', 'moved')
    await teacher.update(HomeWorks, 'moved', { set: { shortDesc: 'Lakes' } })
    expect(news()).toEqual([])
    // Shown again, it returns with the new name and as a change, since the families had heard of
    // it before.
    await teacher.call('showclshomeworkid', 'moved')
    const [said] = news()
    expect(said).toMatch(/Changed assignment in .*Lakes/)
    // Hiding and showing once more ends where it began, and must leave one notice with the same
    // words.
    for (let times = 0; times < 2; times++) await teacher.call('showclshomeworkid', 'moved')
    expect(news()).toEqual([said])
    await teacher.call('delclshomeworkid', 'moved')
    // Looks through all notices of the parent, because news would find just those still tied to
    // the homework by about.
    expect(parent.holds(Notices).map(each => each.data.post!.msg)).toContainEqual(
      expect.stringMatching(/Taken back: assignment in .*Lakes/),
    )
  })

  test('takes back an answer that was given for the wrong child, while nobody has marked it', async () => {
    await given('mixed', 0, 4)
    await answer(parent, 'mixed', ishaan())
    const { _id } = store.first(HomeWorkAnswers, { parentId: 'mixed' })!
    // Another parent of the school may not remove it, even knowing its id.
    await expect((await as('parent2')).remove(HomeWorkAnswers, _id)).rejects.toThrow(refused)
    await teacher.call('insTeachHomeWork', { parentId: _id, tcomment: 'Good', tmark: '3' })
    await expect(parent.remove(HomeWorkAnswers, _id)).rejects.toThrow('The teacher has evaluated this answer already')
    // Taking away tDt alone is enough to make the answer count as unmarked, though the mark is
    // still there. From here each step lifts one obstacle and meets the next: first the mark, then
    // the closed homework, then nothing.
    await store.change(() => store.update(HomeWorkAnswers, _id, { unset: ['tDt'] }))
    await store.change(() => store.update(HomeWorks, 'mixed', { set: { closed: true } }))
    await expect(parent.remove(HomeWorkAnswers, _id)).rejects.toThrow('Answers are no longer taken')
    await store.change(() => store.update(HomeWorks, 'mixed', { unset: ['closed'] }))
    await parent.remove(HomeWorkAnswers, _id)
    expect(store.get(HomeWorkAnswers, _id)).toBeUndefined()
  })

  test('shows in skyline and folders to those who may see it, with its title as text', async () => {
    // The title is written as an image tag to show that it arrives as text. The homework is left
    // without dates and hidden, so its lesson must not reach a family.
    await teacher.insert(HomeWorks, { classId, ...task, shortDesc: '<img src=x>', lesson: 'Secret' })
    const forTeacher = await teacher.call('getClslRepo', 'GRN', classId, 'DUMMY', false)
    // The teacher sees hidden homework too, with the angle brackets of the title escaped.
    expect(JSON.stringify(forTeacher.f)).toContain('&lt;img src=x&gt;')
    // The parent asks once with the placeholder and once for the child; neither way may uncover
    // the lesson.
    for (const audience of ['DUMMY', ishaan()])
      expect(JSON.stringify(await parent.call('getClslRepo', 'GRN', classId, audience, false))).not.toContain('Secret')
    // These counts come from the Mathematics homework of the sample school. The tests here write
    // Social Studies, which keeps them steady: two set, one answered.
    const { n } = await parent.call('getClslRepo', 'GRN', classId, ishaan(), false)
    expect(n.find(group => group.subject === 'Mathematics')!.lessons[0]).toMatchObject({ totcnt: 2, anscnt: 1 })
  })

  test('is kept once in the repository, and its copy begins anew', async () => {
    await given('source')
    await answer(parent, 'source', ishaan())
    await teacher.call('moveclshomeworkid', 'source')
    // The name changes between the two times it is kept, so the single entry that is left must
    // carry the newer one.
    await teacher.update(HomeWorks, 'source', { set: { shortDesc: 'Great rivers' } })
    // A field that contentOf doesn't list, standing for one nobody has decided about. It must stay
    // behind on each of the ways tested below.
    const undecided = { writtenFor: ishaan() }
    await store.change(() => store.update(HomeWorks, 'source', { set: undecided }))
    await teacher.call('moveclshomeworkid', 'source')
    const [kept, ...more] = store.find(RepositoryHomeWorks, { sourceId: 'source' })
    expect([kept!.shortDesc, more]).toEqual(['Great rivers', []])

    const colleague = await as('staffparent')
    // Class ids contain the name of the class, so swapping that part gives the id of 1-A, where
    // this colleague is on the staff.
    const other = classId.replace('5-A', '1-A')
    // Reading the repository doesn't open other people's classes: the colleague may not copy into
    // this one, nor delete an entry written by somebody else.
    await expect(colleague.call('moveSchlHomeWork', 'GRN', classId, kept!._id, 0)).rejects.toThrow(refused)
    await expect(colleague.call('delschlhomeworkid', kept!._id)).rejects.toThrow('Only its author')
    await colleague.call('moveSchlHomeWork', 'GRN', other, kept!._id, 0)
    const copy = store.first(HomeWorks, { classId: other, shortDesc: 'Great rivers' })!
    // The copy is hidden, has no last day and bears the name of the one who copied it, not of the
    // author.
    expect([copy.show, copy.submitDt, copy.creationBy]).toEqual([false, undefined, 'Nandini Reddy'])
    const principal = await as('principal')
    // A function, because the same call is made twice: refused first, accepted later.
    const copied = () => principal.call('moveclshwcls', 'GRN', other, 'source', 0)
    // The colleague's copy came through the repository and this one would come directly, yet both
    // carry 'source' as their sourceId, and so the second is recognised.
    await expect(copied()).rejects.toThrow('The class has it already: Nandini Reddy copied it')
    // Once the earlier copy is past its last day, the class may be given the same homework again.
    await store.change(() => store.update(HomeWorks, copy._id, { set: { submitDt: addDays(today(), -1) } }))
    await copied()
    const copies = [kept, ...store.find(HomeWorks, { classId: other, sourceId: 'source' })]
    // Three records are compared: the entry, the colleague's copy and the principal's. Each has
    // the original text and none has the undecided field.
    expect(copies.map(each => [each!.longDesc, 'writtenFor' in each!])).toEqual(Array(3).fill([task.longDesc, false]))
    expect(parent.subscribe('schlHomeWork', 'GRN', 'All')).toBe(false)

    // The answers go with their homework, so none are left pointing at a record that no longer
    // exists.
    await teacher.call('delclshomeworkid', 'source')
    expect(store.count(HomeWorkAnswers, { parentId: 'source' })).toBe(0)
  })

  test('becomes class work with the files of its solution, and class work comes back with its way of evaluation', async () => {
    // Finds the entry by its source, turns it into class work and returns the result, which
    // remembers the entry in parentrepoId.
    const fromRepository = async (source: string) => {
      const { _id } = store.first(RepositoryHomeWorks, { sourceId: source })!
      await teacher.call('movetoClsWork', 'GRN', classId, _id, 0)
      return store.first(ClassworkItems, { parentrepoId: _id })!
    }
    // The third attachment belongs to the solution. Class work has no such field for its summary,
    // so the file must turn up as a link in the text.
    await teacher.insert(HomeWorks, { _id: 'solved', classId, ...task, attachURL3: '/files/solution.pdf' })
    await teacher.call('moveclshomeworkid', 'solved')
    expect((await fromRepository('solved')).workSummDesc).toContain('/files/solution.pdf')

    // Responses and comments are stored in the same collection with a parentId, so null picks
    // class work itself.
    const work = store.first(ClassworkItems, { classID: classId, workType: 'EvalY', parentId: null })!
    await teacher.call('moveclswork', work._id)
    // The entry in between says evaluated: false, so this passes only if the workType travelled
    // along with it.
    expect((await fromRepository(work._id)).workType).toBe('EvalY')
  })

  test('is reported from a day on, for every student', async () => {
    // The true and the empty student ask for the whole class, and the date leaves out homework
    // that ended before that day.
    const lines = (from: number) =>
      teacher.call('reportstdansclshomework', true, classId, '', dateOf(addDays(today(), from)))
    // As many lines as the class has students, so those who haven't answered are listed too. Two
    // days further on no homework is left to report.
    expect((await lines(5)).length).toBe(store.need(Classes, classId).studentList!.length)
    expect(await lines(7)).toEqual([])
  })
})

describe('class work', () => {
  const work = { workTitle: 'Clouds', workDesc: 'Look up.', workType: 'EvalY', submissionDate: new Date() } as const
  // The status '2' asked for here is not granted: new class work begins as a draft, and tests that
  // need it active set the status by a later update.
  const begin = (_id: string) => teacher.insert(ClassworkItems, { _id, classID: classId, ...work, status: '2' })

  test('is its author’s alone while it is a draft', async () => {
    await begin('draft')
    const principal = await as('principal')
    // Even the principal doesn't see the draft of a teacher, nor may they publish it or a parent
    // comment on it.
    for (const person of [principal, parent]) {
      person.subscribe('classworkone', 'draft')
      expect(person.holds(ClassworkItems)).toEqual([])
    }
    await expect(principal.update(ClassworkItems, 'draft', { set: { status: '2' } })).rejects.toThrow(refused)
    await expect(parent.call('addClassworkComm', { parentId: 'draft', workDesc: 'Hi' })).rejects.toThrow(refused)
  })

  test('is closed to a substitute who wrote it as soon as the class is', async () => {
    // The teacher isn't on the staff of class 8 at first, so the office enters them before they
    // can write for it.
    const [office, { _id: classID }] = [await as('principal'), classNamed('8')]
    const { empIdf } = listsOf('teacher')
    const serving = { schoolID: 'GRN', class: classID, teacherID: empIdf!, role: 'Teacher' }
    await office.call('insertTeachersToClass', serving)
    await teacher.insert(ClassworkItems, { _id: 'substitute', classID, ...work, status: '2' })
    await teacher.update(ClassworkItems, 'substitute', { set: { status: '2' } })
    // Reads what the teacher holds each time it is called, so the two expectations show the same
    // subscription before and after the removal.
    const open = () => teacher.holds(ClassworkItems).find(each => each._id === 'substitute')
    teacher.subscribe('classworkone', 'substitute')
    expect(open()).toMatchObject({ status: '2', creationId: 'user-teacher' })
    // The call wants the number without the prefix of the school, which slice cuts off. Having
    // written the class work doesn't keep it open to the teacher afterwards.
    await office.call('removeTeacher', empIdf!.slice('GRN-'.length), classID, 'GRN', 'remove')
    expect(open()).toBeUndefined()
  })

  test('that is only to be read is no answer that a family owes', async () => {
    // Two pieces of class work in one lesson that differ in their type alone. The lesson is new,
    // so no sample data is counted with them.
    const set = { classID: classId, ...work, lesson: 'Weather', subId: 'SCI', status: '1' } as const
    await teacher.insert(ClassworkItems, { _id: 'asked', ...set })
    await teacher.insert(ClassworkItems, { _id: 'only-read', ...set, workType: 'Read' })
    for (const id of ['asked', 'only-read']) await teacher.update(ClassworkItems, id, { set: { status: '2' } })
    await parent.call('addClassworkRes', { parentId: 'asked', workDesc: 'White' })
    const { n } = await parent.call('getFlipRepo', 'GRN', classId, ishaan(), false)
    const lesson = n.flatMap(group => group.lessons).find(each => each.lesson === 'Weather')
    // Both topics are listed, but the total is 1 and not 2: what is only to be read adds nothing
    // to the work a family still has to do.
    expect(lesson).toMatchObject({ totcnt: 1, anscnt: 1, topics: [{ ans: true }, { ans: false }] })
    // Taken away again, because later tests use the same class.
    for (const id of ['asked', 'only-read']) await teacher.remove(ClassworkItems, id)
  })

  test('keeps the last response of each student for the family and the teacher, who rates and sums up', async () => {
    await begin('work')
    await teacher.update(ClassworkItems, 'work', { set: { status: '2', workSummDesc: 'All is water.' } })
    const classmate = await as('student')
    // The classmate listens to the work and to what hangs below it before anything is written, so
    // whatever gets through is recorded in their deliveries.
    classmate.subscribe('classworkone', 'work')
    classmate.subscribe('classworkchild', 'work')
    for (const workDesc of ['Grey', 'White']) await parent.call('addClassworkRes', { parentId: 'work', workDesc })
    await parent.call('addClassworkComm', { parentId: 'work', workDesc: 'At what time?' }, ishaan())
    // By these queries a response is marked with noResponse: true and a comment with noComments:
    // true, against what the names suggest. Of the two responses the last one is left.
    const [response, ...more] = store.find(ClassworkItems, { parentId: 'work', noResponse: true })
    expect([response!.workDesc, response!.studentName, more]).toEqual(['White', 'Ishaan Krishnan', []])

    const rating = { set: { rating: 5 } }
    // Rating is for the teacher; the family that wrote the response can't rate it.
    await expect(parent.update(ClassworkItems, response!._id, rating)).rejects.toThrow(refused)
    await teacher.update(ClassworkItems, response!._id, rating)
    // The classmate receives that a response exists, but without its text, while the comment is
    // there for the whole class to read.
    expect(classmate.holds(ClassworkItems).map(each => each.workDesc)).toEqual(['Look up.', undefined, 'At what time?'])
    // Covers everything sent so far: neither response, nor the rating, nor the summary, which is
    // held back until the work is closed.
    expect(JSON.stringify(classmate.deliveries)).not.toMatch(/Grey|White|rating|All is water/)

    const rated = () => store.need(ClassworkItems, response!._id)
    await parent.call('addClassworkRes', { parentId: 'work', workDesc: 'Black' })
    // A new response keeps the old rating but flags it as given for earlier words, so nobody takes
    // the 5 for a verdict on 'Black'. Rating again clears the flag, even with the same number.
    expect(rated()).toMatchObject({ workDesc: 'Black', rating: 5, ratedEarlier: true })
    await teacher.update(ClassworkItems, response!._id, rating)
    expect(rated().ratedEarlier).toBeUndefined()

    const [comment] = store.find(ClassworkItems, { parentId: 'work', noComments: true })
    // A comment can be read by the classmate but removed by its writer.
    await expect(classmate.remove(ClassworkItems, comment!._id)).rejects.toThrow(refused)
    await parent.remove(ClassworkItems, comment!._id)

    // Its writer may be gone by then.
    const principal = await as('principal')
    // Unlike a draft, active class work may be rated and summed up by the principal in place of
    // the author.
    await principal.update(ClassworkItems, response!._id, { set: { rating: 4 } })
    await principal.update(ClassworkItems, 'work', { set: { workSummDesc: 'All is steam.' } })
    // Status '3' closes the work: the summary now reaches the students and further responses are
    // refused.
    await teacher.update(ClassworkItems, 'work', { set: { status: '3' } })
    expect(classmate.holds(ClassworkItems)[0]!.workSummDesc).toBe('All is steam.')
    await expect(parent.call('addClassworkRes', { parentId: 'work', workDesc: 'Late' })).rejects.toThrow('closed')
    await teacher.remove(ClassworkItems, 'work')
    // Comments and responses are removed together with the work they belong to.
    expect(store.count(ClassworkItems, { parentId: 'work' })).toBe(0)
  })
})

test('class work becomes active and its families are told by one request', async () => {
  const teacher = await as('teacher')
  // Takes a draft of the sample school written by this teacher, since a draft is open to its
  // author alone.
  const { _id } = store.first(ClassworkItems, {
    classID: classNamed('5')._id,
    status: '1',
    creationId: 'user-teacher',
  })!
  // Searches the whole notice for the id, wherever it stands, so the zero that follows means that
  // nobody has been told in any form.
  const notices = () => store.find(Notices).filter(notice => JSON.stringify(notice).includes(_id)).length
  expect(notices()).toBe(0)
  // One call both sets the status and writes the notices.
  await teacher.call('clsWorkNotify', '2', _id)
  expect(store.need(ClassworkItems, _id).status).toBe('2')
  const told = notices()
  expect(told).toBeGreaterThan(0)
  await parent.call('addClassworkComm', { parentId: _id, workDesc: 'At what time?' }, ishaan())
  await teacher.update(ClassworkItems, _id, { set: { workTitle: 'Kites' } })
  const comments = store.find(Notices, { userId: 'user-teacher', 'data.post.opens.record': _id })
  // The rename doesn't touch the notice about the comment: the teacher still has it once, with the
  // words of the parent.
  expect(comments.map(each => each.data.post!.msg)).toEqual([expect.stringContaining('At what time?')])
  const news = store.find(Notices, { 'about.id': _id }).map(notice => notice.data.post!.msg)
  // As many notices as before and each with the new title, so the old ones were rewritten and no
  // second round was sent.
  expect(news).toEqual(Array(told).fill(expect.stringMatching('Changed class work: Kites')))

  await teacher.update(ClassworkItems, _id, { set: { submissionDate: new Date() } })
  await teacher.remove(ClassworkItems, _id)
  const gone = store.find(Notices).filter(notice => notice.data.post!.msg.includes('Taken back: class work: Kites'))
  // After the removal, everybody who had been told holds a notice that it was taken back, still
  // the same number.
  expect(gone.length).toBe(told)
})

test('what is set in an elective is for those who take it, and for who has chosen nothing yet', async () => {
  const [principal, { _id, studentList = [] }] = [await as('principal'), classNamed('8')]
  const rohan = student('Rohan Krishnan')
  // Replaces the electives in Rohan's line and passes the other lines on unchanged, because the
  // update sets the whole list.
  const choose = (electives: string[]) => {
    const lines = studentList.map(line => (line._id === rohan ? { ...line, electives } : line))
    return principal.update(Classes, _id, { set: { studentList: lines } }, undefined, 'slip')
  }
  // French is an elective in this class. Homework, a quiz and class work are all set in it, as
  // each has its own way of finding the families.
  const set = { subId: 'FRE', gradeId: 'Grade8' }
  const work = { workDesc: 'Read', workType: 'EvalY', submissionDate: new Date(), status: '1' } as const
  await principal.insert(HomeWorks, { ...task, ...set, _id: 'verbs', classId: _id, shortDesc: 'Verbs' })
  await principal.insert(Quizzes, { ...set, _id: 'nouns', classId: _id, shortDesc: 'Nouns', longDesc: 'Nouns' })
  await principal.insert(ClassworkItems, { ...work, ...set, _id: 'poem', classID: _id, workTitle: 'Poem' })
  await principal.call('chgdtclshomeworkid', 'verbs', ...days(0, 1))
  await principal.call('showclshomeworkid', 'verbs')
  await principal.call('chgdtquizmainid', 'nouns', ...days(0, 1))
  await principal.call('showquizmain', 'nouns')
  const reached = async () => {
    // The notices of the round before are cleared, so each call counts from zero.
    await store.change(() => {
      for (const notice of store.find(Notices)) store.remove(Notices, notice._id)
    })
    // Homework and quiz are each announced and then reminded of, which makes four notices; the
    // class work adds a fifth.
    for (const type of ['1', '2'] as const) {
      await principal.call('notifyclshomeworkid', { _id: 'verbs', type })
      await principal.call('notifyclsquiz', { _id: 'nouns', type })
    }
    await principal.call('clsWorkNotify', '2', 'poem')
    // Counts how often the three titles occur in the views for Rohan, so 0 means that none of them
    // shows any of the work.
    const views = await Promise.all(
      (['getClslRepo', 'getClsQuiz', 'getFlipRepo'] as const).map(view => parent.call(view, 'GRN', _id, rohan, false)),
    )
    const reports = [
      ...(await principal.call('reportstdansclshomework', true, _id, '')),
      ...(await principal.call('reportstdansclsquiz', true, _id, '')),
    ]
    return {
      notices: store.count(Notices, { userId: 'user-parent' }),
      seen: JSON.stringify(views).match(/Verbs|Nouns|Poem/g)?.length ?? 0,
      owed: reports.filter(line => ['verbs', 'nouns'].includes(line._id) && line.studentId === 'S1003').length,
    }
  }
  // With Sanskrit chosen, French is not for him: no notice, no title in a view and no line in a
  // report.
  await choose(['SAN-Sanskrit'])
  expect(await reached()).toEqual({ notices: 0, seen: 0, owed: 0 })
  // An empty list means not chosen yet, and such a student counts as taking part. Hence 2 × 2 + 1
  // = 5 notices, and one line each for homework and quiz.
  await choose([])
  expect(await reached()).toEqual({ notices: 5, seen: 6, owed: 2 })
})

test('who has changed the class still reads what the teacher says about the answer', async () => {
  const [principal, child, next] = [await as('principal'), ishaan(), classNamed('5', 'B')._id]
  // The answer is given while the child is in the old class, and the mark follows after the move.
  await given('farewell')
  const { _id } = await answer(parent, 'farewell', child)
  const move = { schoolID: 'GRN', idSelected: classId, toClass: next, studentName: ['S1001'] }
  // The child joins the new class today, so from here on the parent belongs to the old class just
  // through the answer given there.
  await principal.call('stdMoveGroup', { ...move, joinDate: dateOf(today()) })
  await teacher.call('insTeachHomeWork', { parentId: _id, tcomment: 'Well done', tmark: '9' })
  await teacher.call('chgdtclshomeworkid', 'farewell', ...days(-2, -1))
  // The report is asked for the new class and must still bring the line from the old one, with
  // mark and comment.
  const lines = await parent.call('reportstdansclshomework', false, next, child)
  expect(lines.find(line => line._id === 'farewell')).toMatchObject({ stdScore: '9', stdTeachComment: 'Well done' })
  parent.subscribe('classHomeWorkOne', 'GRN', 'farewell')
  expect(parent.holds(HomeWorks).map(item => item._id)).toContain('farewell')
  const status = await parent.call('chkstdansclshomework', 'farewell', child, new Date())
  expect(status).toMatchObject({ std: true, open: false, eval: true, ansdet: { tmark: '9' } })
  // Refused for want of the right, not with the message about the date: reading the old homework
  // doesn't bring back the right to answer it.
  await expect(answer(parent, 'farewell', child)).rejects.toThrow(refused)
})

test('whose child has left the school isn’t told that homework is taken back', async () => {
  await given('late', 0, 5)
  // Without this announcement there would be nothing to take back, and the test would prove
  // nothing.
  await teacher.call('notifyclshomeworkid', { _id: 'late', type: '1' })
  const principal = await as('principal')
  // The last day was yesterday, so the student has already left when the homework is deleted.
  await principal.call('exitStd', { idSelected: student('Kabir Anand'), lastDate: dateOf(addDays(today(), -1)) })
  await teacher.call('delclshomeworkid', 'late')
  const told = store.find(Notices, { 'data.post.msg': { $regex: /Taken back: .*Rivers/ } }).map(each => each.userId)
  // The first of the two must still be told; otherwise the test would also pass if no notice went
  // out at all.
  expect(['user-parent2', 'user-student'].map(id => told.includes(id))).toEqual([true, false])
})
