/*
 * Checks which questions the check-in asks, how they are worded, and which answers are sent. The
 * cases go from a person and the answers so far to the resulting questions, names or refusal,
 * without rendering anything.
 */
import { expect, test } from 'vitest'
import type { CheckIn } from '../../contract/wellbeing/checkIn.ts'
import { answersOf, type Person, peopleIn, questionsFor, textsFor } from './questions.ts'

/**
 * A child for whom a parent answers; the cases spread it and override `health` or `whom`.
 */
const child: Person = { whom: '2', name: 'Diya', isSelf: false, health: false }

// A reason left over from before does not bring back the story once `share` is 'No', and 'None'
// skips the reason and goes straight to the story.
test.each([
  [{}, false, 'mood'],
  [{}, true, 'mood unwell'],
  [{ mood: 'Happy' }, false, 'mood share'],
  [{ mood: 'Sad' }, false, 'mood share help'],
  [{ mood: 'Sad', share: 'Yes' }, false, 'mood share reason help'],
  [{ mood: 'Sad', share: 'Yes', reason: 'Friend' }, false, 'mood share reason story help'],
  [{ mood: 'Sad', share: 'No', reason: 'Friend' }, false, 'mood share help'],
  [{ mood: 'None', share: 'Yes' }, false, 'mood share story'],
  [{ unwell: 'Yes' }, true, 'mood unwell temperature symptoms'],
  [{ unwell: 'Yes' }, false, 'mood'],
] as const)('after %o, with health %s, it asks for %s', (feeling, health, questions) => {
  // Joining makes the order count as well as the selection.
  expect(questionsFor({ ...child, health }, feeling).join(' ')).toBe(questions)
})

test('only answers on display are sent, under the names that tell whom they are about', () => {
  const story = ' They quarrelled. '
  expect(answersOf(child, { mood: 'Sad', share: 'Yes', reason: 'Friend', story, help: 'Yes1' }).answers).toEqual({
    happy2: 'Sad',
    happyChk2: 'Yes',
    happyChkR2: 'Friend',
    happyChkMsg2: 'They quarrelled.',
    happyChk2Help: 'Yes1',
  })
  // 'Happy' asks for no help and 'No' for no reason or story, so those three leftovers are
  // dropped.
  expect(answersOf(child, { mood: 'Happy', share: 'No', reason: 'Friend', story, help: 'Yes1' }).answers).toEqual({
    happy2: 'Happy',
    happyChk2: 'No',
  })
})

test.each([
  ['S', 95.9, true],
  ['S', 106, false],
  ['2', 110, false],
  ['2', 'warm', true],
] as const)('about %s a temperature of %s is refused: %s', (whom, temperature, refused) => {
  // Health and `unwell` must both be set, or the temperature would not be on display and would be
  // left out before the check. The cast lets the text 'warm' through the compiler.
  const answered = answersOf({ ...child, whom, health: true }, { unwell: 'Yes', temperature } as object)
  expect(!!answered.problems).toBe(refused)
})

const asked = { student1: true, studentName1: 'Kabir', gdfFlgType: 'Pre', stdCovidChk: true } as CheckIn

test('speaks to a student and about a child', () => {
  const [kabir] = peopleIn({ ...asked, type1: 'Student' })
  expect(textsFor(kabir!, {}).mood).toBe('How are you feeling Kabir ..')
  // The staff member comes first, then the child. With `type1` 'StaffParent' Kabir does not answer
  // for himself, so he is spoken of by name.
  const [asha, his] = peopleIn({ ...asked, type1: 'StaffParent', staff: true, staffName: 'Asha' })
  expect(textsFor(asha!, { mood: 'Ok' }).share).toBe('Asha - Do you want to share why Ok')
  expect(textsFor(his!, { mood: 'None' }).share).toBe('Does Kabir wants to share why None of the above')
})

test('asks about health before the lessons only', () => {
  expect(peopleIn(asked)[0]!.health).toBe(true)
  expect(peopleIn({ ...asked, gdfFlgType: 'Post' })[0]!.health).toBe(false)
})
