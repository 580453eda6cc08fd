/*
 * Checks what a notice calls a message or a comment, with records that hold just the fields that
 * matter to each case.
 */
import { expect, test } from 'vitest'
import { titleOf } from './wording.ts'

// The long text is cut at 80 characters, six times "Please help " and then "Please h"; the broken
// word goes, which leaves "Please…". Angle brackets in `sms` stay because only `message` is read
// as markup.
test.each([
  [{ msgSubject: 'Eye tests', message: '<p>Next week?</p>' }, 'Eye tests'],
  [{ msgType: 'HomeWork', msgSubject: 'Mathematics', message: '<p>Page 12</p>' }, 'Homework: Mathematics'],
  [{ message: '<p>Chalk &amp; <b>pa</b>per</p><p>for 5&nbsp;A</p>' }, 'Chalk & paper for 5 A'],
  [
    { sms: 'Buses are late: see <https://bus.example/a> or write "<b>" to us' },
    'Buses are late: see <https://bus.example/a> or write "<b>" to us',
  ],
  [{ message: 'See <https://bus.example/a>' }, 'See <https://bus.example/a>'],
  [{ message: '<p>See &lt;b&gt;</p>' }, 'See <b>'],
  [{ message: `<p>${'Please help '.repeat(20)}</p>` }, `${'Please help '.repeat(6)}Please…`],
  [{ message: '<p><img src="/files/roof.jpg"></p>' }, 'A message without text'],
  [
    { comment: 'Can she come later?', msgSubject: 'Eye tests', message: '<p>Next week?</p>' },
    'comment “Can she come later?” on Eye tests',
  ],
])('a notice of %j says %s', (message, title) => expect(titleOf(message)).toBe(title))
