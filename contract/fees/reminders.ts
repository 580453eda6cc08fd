import { choice, hidden, list, record, required, text } from '../fields.ts'

const radio = { input: 'radio' } as const

export const FeeNotifyOpt = record({
  optTypenotify: required(
    choice(
      'Type of Notification',
      [
        { value: 'opt1', label: 'Fee Window Open Note' },
        { value: 'opt2', label: 'Note to Defaulters' },
      ],
      radio,
    ),
  ),
  optYear: text('Academic Year', { input: 'select' }),
  sendToAll: required(
    choice(
      'Whom to send to',
      [
        { value: 'opt1', label: 'For Entire School' },
        { value: 'opt2', label: 'For Select Classes' },
      ],
      radio,
    ),
  ),
  optClass: list(text(), 'Class', { input: 'search', when: { sendToAll: 'opt2' } }),
  runType: required(
    choice(
      'Type of run',
      [
        { value: 'run1', label: 'Dummy Run - No Notification sent' },
        { value: 'run2', label: 'Actual Run - Notifications sent' },
      ],
      radio,
    ),
  ),
  schoolID: text('', hidden),
})

export const classesMissing = ({ sendToAll, optClass }: { sendToAll: string; optClass?: string[] }) =>
  sendToAll === 'opt2' && !optClass?.length ? 'Select at least one class' : undefined
