/*
 * Defines the form for running fee notes, and a check across two of its fields that the record's
 * optional class list doesn't express.
 */
import { type Choice, choice, hidden, list, record, required, text } from '../fields.ts'

const oneOf = <const T extends readonly Choice[]>(label: string, choices: T) =>
  required(choice(label, choices, { input: 'radio' }))

/**
 * 'opt1' and 'opt2' mean different things in `optTypenotify` and `sendToAll`, so read them only
 * with their field.
 */
export const FeeNotifyOpt = record({
  optTypenotify: oneOf('Type of Notification', [
    { value: 'opt1', label: 'Fee Window Open Note' },
    { value: 'opt2', label: 'Note to Defaulters' },
  ]),
  optYear: text('Academic Year', { input: 'select' }),
  sendToAll: oneOf('Whom to send to', [
    { value: 'opt1', label: 'For Entire School' },
    { value: 'opt2', label: 'For Select Classes' },
  ]),
  optClass: list(text(), 'Class', { input: 'search', when: { sendToAll: 'opt2' } }),
  runType: oneOf('Type of run', [
    { value: 'run1', label: 'Dummy Run - No Notification sent' },
    { value: 'run2', label: 'Actual Run - Notifications sent' },
  ]),
  schoolID: text('', hidden),
})

/**
 * With 'opt2', an absent or empty list gives the message; with 'opt1', `optClass` is ignored.
 */
export const classesMissing = ({ sendToAll, optClass }: { sendToAll: string; optClass?: string[] }) =>
  sendToAll === 'opt2' && !optClass?.length ? 'Select at least one class' : undefined
