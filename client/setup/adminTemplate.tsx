/*
 * Draws the operator's page: a button to create a school, a dialog for one school's switches,
 * plain links, and a list of server jobs started by hand. The links and jobs are data tables that
 * the component maps over, so a new one needs only a new row. The school picked in the dialog
 * lives in a signal owned by the page: the picker writes it, the page reads it and hands it to the
 * switches as their code.
 */
import { type Signal, useSignal } from '@preact/signals'
import { ShieldCheck } from 'lucide-preact'
import { useAnswer } from '../core/service/answers.ts'
import { call } from '../core/service/connection.ts'
import { ActionButton } from '../kit/ActionButton.tsx'
import { Button } from '../kit/Button.tsx'
import { Choice } from '../kit/Choice.tsx'
import { useOpen } from '../kit/DialogButton.tsx'
import { Card, Page } from '../kit/Page.tsx'
import { Shown } from '../kit/states.tsx'
import { CreateSchool } from './CreateSchool.tsx'
import { SchoolSwitches } from './SchoolSwitches.tsx'

/**
 * The label is the property name and also the key of the drawn link. The address could not be the
 * key, because two labels lead to '/updUserl'.
 */
const links = {
  'Create Admin User Ids': '/updUserl',
  'Reset Passwords': '/updUserl',
  'Authorize UserIds': '/adminAuth',
  'signin test': '/sign-intest',
}

/**
 * Each method is at once the name sent to the server, the button's name and the list key, so it
 * must be unique here. The jobs are called without arguments. The closing `as const` keeps every
 * method a literal type, which lets `call(method)` be checked against particular names instead of
 * any string.
 */
const jobs = [
  {
    method: 'createNotificationList',
    label: 'Create Notification List',
    does: 'Gathers anew the numbers that get the short messages of every school.',
    done: 'Submitted creation of notification list!',
  },
  {
    method: 'cleanAccessCode',
    label: 'Clean Access Code',
    does: 'Forgets the access codes that have run out.',
    done: 'Submitted cleanAccessCode job!',
  },
  {
    method: 'pushMsg',
    label: 'Push Notification',
    does: 'Sends a push to everybody who has unread messages.',
    done: 'Submitted Push Notification job!',
  },
  {
    method: 'pushForApproval',
    label: 'Push Notification Approval',
    does: 'Reminds every approver of the messages that wait.',
    done: 'Submitted Push Notification  Approval job!',
  },
  {
    method: 'migOnce',
    label: 'Migrate profile',
    does: 'Works out anew the school, roles and classes of every account.',
    done: 'Submitted Migrating job!',
  },
] as const

/** The operator's console: schools, their switches, and the jobs that concern them all. */
export default function AdminTemplate() {
  // The dialog is mounted only while this is shown, so the school list inside it is not asked for
  // until the dialog is opened.
  const switching = useOpen()
  // Undefined until a school is picked. It is held here and not in the dialog, so the choice
  // outlives closing: pick a school, close, open again, and the same school is still chosen.
  const code = useSignal<string | undefined>(undefined)
  return (
    <Page title="Administration Panel" icon={ShieldCheck}>
      <div class="flex flex-wrap gap-2">
        <CreateSchool label="Create School" />
        <Button onClick={switching.open}>Options School</Button>
      </div>
      <div class="flex flex-wrap gap-2">
        {Object.entries(links).map(([label, address]) => (
          <a key={label} class="btn btn-soft" href={address}>
            {label}
          </a>
        ))}
      </div>
      <Card title="Adhoc submission of Batch Jobs">
        <ul class="grid gap-4">
          {jobs.map(({ method, label, does, done }) => (
            <li key={method} class="grid items-center gap-x-4 gap-y-1 sm:grid-cols-[15rem_1fr]">
              <ActionButton label={label} look="soft" name={method} run={() => call(method)} done={done} toast />
              <p class="text-base-content/70 text-sm">{does}</p>
            </li>
          ))}
        </ul>
      </Card>
      {switching.shown && (
        <SchoolSwitches title="School Options" code={code.value} onClose={switching.close}>
          <SchoolChoice code={code} />
        </SchoolSwitches>
      )}
    </Page>
  )
}

/**
 * Takes the signal itself, not its value, because it must write the choice back to the page that
 * owns it.
 */
function SchoolChoice({ code }: { code: Signal<string | undefined> }) {
  return (
    <Shown of={useAnswer('schlListNew')}>
      {({ schllist }) => (
        <Choice label="Select School" options={schllist} value={code.value} onValue={chosen => (code.value = chosen)} />
      )}
    </Shown>
  )
}
