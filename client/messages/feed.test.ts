// @vitest-environment jsdom
import { expect, test } from 'vitest'
import type { Message } from '../../contract/messages/message.ts'
import { select } from '../../contract/query.ts'
import { listed } from './feed.ts'

/**
 * Every message starts in school 'GRN', so a case has to override `school` to fall outside it.
 */
const message = (_id: string, more: Partial<Message> = {}): Message => ({ _id, school: 'GRN', appr: 'GRN', ...more })
/**
 * The last two must stay out of every list below: one has a parent and so is a comment, the other
 * belongs to another school.
 */
const messages = [
  message('school', { msgSchool: 'GRN', sms: 'Buses are late (again)' }),
  message('class', { msgClass: ['5-A'], msgRole: 'Parent' }),
  message('other class', { msgClass: ['4-A'] }),
  message('mine', { creationId: 'me', msgStudent: ['S1'] }),
  message('comment', { parent: 'school' }),
  message('elsewhere', { school: 'OTHER' }),
]

// The unclosed bracket in 'late (' would make an invalid regular expression, so that case passes
// only if the text is matched literally. Two letters are too few to search by, and the list then
// stays unfiltered.
test.each<[string, Partial<Parameters<typeof listed>[0]>, string[]]>([
  ['all of the school', {}, ['school', 'class', 'other class', 'mine']],
  ['one class', { ofClass: true }, ['class']],
  ['one class, from parents', { ofClass: true, filter: { mtype: 'Parent' } }, ['class']],
  ['one class, from students', { ofClass: true, filter: { mtype: 'SMsg' } }, []],
  ['one class, a text', { ofClass: true, filter: { mtype: 'SStr', mstr: 'late' } }, []],
  ['one class, to single students', { ofClass: true, filter: { mtype: 'Student' } }, []],
  ['one class, my own', { ofClass: true, filter: { mtype: 'Mine' } }, []],
  ['chosen classes', { filter: { mtype: 'Class', mcls: ['4-A', '5-A'] } }, ['class', 'other class']],
  ['no class chosen yet', { filter: { mtype: 'Class' } }, []],
  ['a text that is no expression', { filter: { mtype: 'SStr', mstr: 'late (' } }, ['school']],
  [
    'a text too short to tell anything',
    { filter: { mtype: 'SStr', mstr: 'la' } },
    ['school', 'class', 'other class', 'mine'],
  ],
  [
    'the opened one too: it stands above the others and is counted with them',
    { opened: 'mine' },
    ['school', 'class', 'other class', 'mine'],
  ],
])('lists %s', (_, feed, found) => {
  // Each case overrides just what it is about; the rest is an unfiltered feed of the whole school,
  // read by 'me' with class '5-A' in context.
  const selector = listed({ ofClass: false, filter: { mtype: 'Clear' }, ...feed }, 'GRN', '5-A', 'me')
  // The comparison minds order, so the expected ids stand in the order of `messages`, not in that
  // of the chosen classes.
  expect(select(messages, selector).map(each => each._id)).toEqual(found)
})
