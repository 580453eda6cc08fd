/*
 * Collects a request for access and sends it to accessOne, stamped with the school, the asker and
 * the time. The prop withCodes decides whether the code fields are shown too. The signal
 * awaitsCode links one sending to the next: after a request with optionType 'opt2' the form stays
 * and gets withCode as its start, otherwise after is called.
 */
import { useSignal } from '@preact/signals'
import { accessProblem } from '../../../contract/accounts/requests.ts'
import { accessReqS } from '../../../contract/accounts/workflow.ts'
import { displayName } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { account, call } from '../../core/service/connection.ts'
import { tell } from '../../core/work/notices.ts'
import { RecordForm } from '../../kit/form/RecordForm.tsx'

const words = {
  '': ['pchk', 'tchk', 'schk'],
  Student: [
    'preqStudentName',
    'preqStudentClass',
    'preqStudentReg',
    'preqStudentParent',
    'preqStudentContact',
    'preq',
    'sreq',
  ],
  Employee: ['treqTeacherName', 'treqTeacherId', 'treqTeacherContact', 'treq'],
} as const
/**
 * Put before the three flags of the '' group when withCodes is set, which makes nine fields there.
 */
const codes = ['optionType', 'accessCode', 'accessType', 'emailCheck', 'mobileCheck', 'rdesc'] as const

const blank = { pchk: false, tchk: false, schk: false, accessType: 'opt1' } as const
const withCode = { ...blank, optionType: 'opt1' } as const
/**
 * Without codes optionType is not among the fields, so its value has to come from the start
 * values.
 */
const inWords = { ...blank, optionType: 'opt3' } as const

interface Props {
  /** The one in context, if it is no other. */
  school?: string
  withCodes?: boolean
  after: () => void
}

/** Asks a school for access: in words, or also with a code. */
export function AccessForm({ school = state.school, withCodes, after }: Props) {
  // Whoever has asked for a code enters it next.
  const awaitsCode = useSignal(false)
  return (
    <RecordForm
      schema={accessReqS}
      fields={withCodes ? { ...words, '': [...codes, ...words['']] } : words}
      start={awaitsCode.value ? withCode : withCodes ? blank : inWords}
      stamp={() => ({
        schoolID: school,
        creationId: account.value,
        creationBy: displayName(),
        creationDate: new Date(),
      })}
      refuse={accessProblem}
      save={async request => {
        // The call is awaited before tell runs, so a failed request shows no success and leaves
        // awaitsCode as it was.
        void tell('Success!', await call('accessOne', request))
        // Read by after below: 'opt2' gives true and keeps the form, while the 'opt1' sent next
        // gives false and lets after run.
        awaitsCode.value = request.optionType === 'opt2'
      }}
      after={() => awaitsCode.value || after()}
      submit="Send Request"
      reset="Reset"
      done=""
      failed="Problem "
    />
  )
}
