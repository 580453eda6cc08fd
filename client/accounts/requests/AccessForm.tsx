import { accessProblem } from '../../../contract/accounts/requests.ts'
import { accessReqS } from '../../../contract/accounts/workflow.ts'
import { displayName } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { account, call } from '../../core/service/connection.ts'
import { asking } from '../../core/work/actions.ts'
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
const codes = ['optionType', 'accessCode', 'accessType', 'emailCheck', 'mobileCheck', 'rdesc'] as const

const blank = { pchk: false, tchk: false, schk: false, accessType: 'opt1' } as const
const inWords = { ...blank, optionType: 'opt3' } as const

/** The code may have gone to an address that several people share. */
async function sayWho() {
  for (const { student, studentName, contacts } of await call('whoAmI')) {
    const who = await asking.radio(`Who are you, of ${studentName}’s family?`, contacts, {
      missing: 'Please choose.',
    })()
    if (who) await call('sayWho', [[student, who]])
  }
}

interface Props {
  /** The one in context, if it is no other. */
  school?: string
  withCodes?: boolean
  after: () => void
}

/** Asks a school for access: in words, or also with a code. */
export const AccessForm = ({ school = state.school, withCodes, after }: Props) => (
  <RecordForm
    schema={accessReqS}
    fields={withCodes ? { ...words, '': [...codes, ...words['']] } : words}
    start={withCodes ? blank : inWords}
    stamp={() => ({
      schoolID: school,
      creationId: account.value,
      creationBy: displayName(),
      creationDate: new Date(),
    })}
    refuse={accessProblem}
    save={async request => {
      const said = await call('accessOne', request)
      if (request.optionType === 'opt1') await sayWho()
      void tell('Success!', said)
    }}
    after={after}
    submit="Send Request"
    reset="Reset"
    failed="Problem "
  />
)
