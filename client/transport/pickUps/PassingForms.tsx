/*
 * Provides the dialogs that record a child being picked up or handed over, at the bus or in class.
 * Four small forms gather the way and any remarks, and pass them to one shared form, which checks
 * them, sends them and closes the dialog. All four end in the same method, pickChg, and differ in
 * the action they name. A record is handed over as a deed that can wait for a connection, so
 * success on screen may mean noted here and sent later.
 */
import { useSignal } from '@preact/signals'
import type { ComponentChildren } from 'preact'
import type { Classyear, RollLine } from '../../../contract/classes/classyear.ts'
import { today } from '../../../contract/days.ts'
import type { Methods } from '../../../contract/index.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import {
  type HandOver,
  type HealthCheck,
  healthProblem,
  nameMissing,
  needsName,
  type Passing,
  ways,
  whoMayTake,
} from '../../../contract/transport/pickUps.ts'
import { state } from '../../core/person/state.ts'
import { Student } from '../../core/service/caches.ts'
import { _ } from '../../core/texts/index.ts'
import { keepDeed } from '../../core/work/deeds.ts'
import { type Kept, useKept } from '../../core/work/entry.ts'
import { toast } from '../../core/work/notices.ts'
import { useTask } from '../../core/work/tasks.ts'
import { Button } from '../../kit/Button.tsx'
import { Choice } from '../../kit/Choice.tsx'
import { useAskFirst } from '../../kit/discarding.ts'
import { QuestionInput } from '../../kit/Notices.tsx'
import { TextField } from '../../kit/TextField.tsx'
import { personsOf, usePersonsFor } from './Person.tsx'

export interface About {
  student: RollLine
  /** The route or class whose list it is. */
  of: Classyear
}
type InDialog = About & { close: () => void }

/** Four ways to say that a child comes or goes: at the bus, or in class. */

interface Recording extends InDialog {
  /**
   * Actions that begin with 'pick' are shown as a child coming, the others as one leaving.
   */
  action: Passing
  /**
   * Undefined until something is chosen; recording is refused until then.
   */
  way: string | undefined
  /**
   * The type of the seventh argument of pickChg, so it follows the method's signature: remarks for
   * some actions, the health check for boarding.
   */
  more: Parameters<Methods['pickChg']>[6]
  /** Where it waits with the child until it is recorded. */
  kept?: Kept<Check>
  /** Why it can't be sent as it is. */
  problem?: string | false | undefined
  submit: string
  children: ComponentChildren
}

function Register({ student, of, close, action, way, more, kept, problem, submit, children }: Recording) {
  const name = studentCalled(student)
  async function record() {
    // A missing choice is reported before any other problem. Either one stops the record here,
    // with the entry left as it was.
    const refusal = way ? problem : 'You need to select first '
    if (refusal) {
      toast.error(refusal, 'error')
      return false
    }
    // The time is fixed at the press and travels with the arguments, so a deed delivered later
    // still tells when the child passed.
    const isThere = await keepDeed({
      method: 'pickChg',
      args: [way!, state.school!, student._id!, action, new Date(), of._id, more],
      about: student._id!,
      name,
      what: action.startsWith('pick') ? _('gpsshow_25', 'Pick') : `${_('gpsshow_26', 'Drop')}, ${way}`,
    })
    // Comes after the deed has been accepted; if keepDeed throws, the entered check isn't lost.
    kept?.clear()
    // A false answer isn't a failure: the deed is waiting for a connection, and the notice says
    // so, lest it be entered twice.
    if (isThere) toast.success('Noted', 'success')
    else toast.info('It is sent by itself as soon as there is a connection.', 'Noted')
  }
  // The name joins action and student, as in 'pick' followed by the id, so tasks for different
  // children or actions are told apart.
  const send = useTask(record, {
    name: `${action} ${student._id}`,
    entry: kept,
    reads: true,
    failed: ['error', 'Problem : '],
    after: close,
  })
  return (
    <form
      class="grid gap-4"
      onSubmit={event => {
        // Keeps the browser from submitting the form itself, which would reload the page.
        event.preventDefault()
        void send()
      }}
    >
      <p class="text-base">
        {action.startsWith('pick') ? (
          <>
            {_('gpsshow_37', 'For')} <b>{name}</b>
          </>
        ) : (
          <b>{name}</b>
        )}
      </p>
      {children}
      <Button type="submit" class="btn-lg" busy={send.busy}>
        {submit}
      </Button>
    </form>
  )
}

/** What an input needs to show and change one part of what is entered. */
const part = <T, K extends keyof T>(entered: { value: T }, name: K) => ({
  value: entered.value[name],
  onValue(next: T[K]) {
    // Assigns a new object instead of changing the old one, since a signal redraws its readers
    // only when its value is replaced.
    entered.value = { ...entered.value, [name]: next }
  },
})

type Check = Required<HealthCheck>
/**
 * The usual answers are filled in beforehand, so for a healthy child the form can be sent at once.
 */
const healthy: Check = { maskChk: 'Yes', tempF: '98.2', healthChk: 'Yes', comm: '' }

export function Boarding(dialog: InDialog) {
  // The key holds the student and the day, so an unfinished check is found again the same day, but
  // tomorrow starts from the healthy answers.
  const check = useKept(['boarding', dialog.student._id, today()], healthy)
  const choices = [
    { value: 'Yes', label: _('gpsshow_39', 'Yes') },
    { value: 'No', label: _('gpsshow_40', 'No') },
  ]
  const question = { type: 'radio', choices, autofocus: false } as const
  return (
    <Register
      {...dialog}
      action="pick"
      way="Other"
      more={check.value as Recording['more']}
      kept={check}
      problem={healthProblem(check.value)}
      submit={_('gpsshow_44', 'Record Pickup')}
    >
      <div class="grid gap-3 [&_fieldset]:flex [&_fieldset]:gap-8">
        <QuestionInput {...question} label={_('gpsshow_38', 'Wearing Mask')} {...part(check, 'maskChk')} />
        <TextField type="number" step="any" label={_('gpsshow_41', 'Temperature')} {...part(check, 'tempF')} />
        <QuestionInput
          {...question}
          label={_('gpsshow_42', 'Feeling Healthy no visible sign of illness')}
          {...part(check, 'healthChk')}
        />
        <TextField label={_('gpsshow_43', 'Comments')} {...part(check, 'comm')} />
      </div>
    </Register>
  )
}

/** How the child comes or goes, and a word on it. Who takes a child is said anew each time, so it goes with its dialog. */
function useSaid() {
  const said = useSignal<{ way?: string | undefined; text: string }>({ text: '' })
  // Closing asks first once a way is chosen or something is typed; an untouched dialog closes
  // without a question.
  useAskFirst(() => !!said.value.way || !!said.value.text)
  return { way: part(said, 'way'), text: part(said, 'text') }
}

/**
 * The values themselves are what gets recorded; only their labels are translated. 'Van' reads
 * 'Private Van', and a value without a label here is shown as it is.
 */
function optionsOf(values: readonly string[]) {
  const labels: Record<string, string> = {
    Father: _('gpsshow_48', 'Father'),
    Mother: _('gpsshow_49', 'Mother'),
    GrandFather: _('gpsshow_50', 'GrandFather'),
    GrandMother: _('gpsshow_51', 'GrandMother'),
    Relative: _('gpsshow_52', 'Relative'),
    Other: _('gpsshow_53', 'Other'),
    Van: 'Private Van',
  }
  return values.map(value => ({ value, label: labels[value] ?? value }))
}

export function Arriving(dialog: InDialog) {
  // The way and the comment are sent apart, the comment as the last argument.
  const { way, text } = useSaid()
  return (
    <Register {...dialog} action="pick1" way={way.value} more={text.value} submit="Record">
      <Choice label="Came by or with" options={optionsOf(ways.pick1)} {...way} />
      <TextField label={_('gpsshow_43', 'Comments')} {...text} />
    </Register>
  )
}

export function Alighting(dialog: InDialog) {
  const { way, text } = useSaid()
  // Trimmed, so that spaces alone don't count as a name. 'Relative' with 'Aunt' typed is recorded
  // as the way 'Relative(Aunt)', which is why `more` stays empty here. Where the chosen way needs
  // a name and none is typed, the record is refused.
  const typed = text.value.trim()
  return (
    <Register
      {...dialog}
      action="drop"
      way={way.value && typed ? `${way.value}(${typed})` : way.value}
      more={{}}
      problem={needsName(way.value ?? '') && !typed && nameMissing}
      submit={_('gpsshow_55', 'Record Drop')}
    >
      <Taker {...dialog} at="drop" placeholder={_('gpsshow_47', 'Select person who picked')} {...way} />
      <TextField label={_('gpsshow_54', 'Person who Picked if Other or Relative')} {...text} />
    </Register>
  )
}

/**
 * Unlike at the bus, the text is a plain comment and isn't merged into the way, and no name is
 * demanded.
 */
export function Leaving(dialog: InDialog) {
  const { way, text } = useSaid()
  return (
    <Register {...dialog} action="drop1" way={way.value} more={text.value} submit="Record">
      <Taker {...dialog} at="drop1" {...way} />
      <TextField label={_('gpsshow_43', 'Comments')} {...text} />
    </Register>
  )
}

type Taking = About & { at: HandOver } & Pick<Parameters<typeof Choice>[0], 'value' | 'onValue' | 'placeholder'>

/**
 * Offers those who may take this child at the given hand-over, worked out from the student's
 * record and the persons loaded for the route or class. While these are loading, or if the student
 * isn't in the cache, the list is empty, so nothing can be chosen and recorded too early.
 */
function Taker({ student, of, at, value, onValue, placeholder }: Taking) {
  const asked = usePersonsFor(of._id)
  // Until then a list may have brought the child without its contacts, and nobody knows whose access has ended.
  const child = asked.ready ? Student.findOne(student._id) : undefined
  return (
    <Choice
      label={_('gpsshow_46', 'Picked Up By')}
      options={child ? optionsOf(whoMayTake(child, personsOf(child._id), at)) : []}
      value={value}
      onValue={onValue}
      placeholder={placeholder}
    />
  )
}
