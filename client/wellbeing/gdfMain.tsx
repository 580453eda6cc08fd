/*
 * Asks how each person named in `asked` is today and sends all the answers in one call. The
 * answers live in `said`, a kept entry keyed by `whom`; each `About` gets its person's share and
 * passes changes back through `onSay`, so the sections hold no answers themselves. Which questions
 * show follows from the answers so far. On submit, values that can't be read stop it first, then
 * missing answers are pointed out, and only after that is anything sent.
 */
import { useSignal } from '@preact/signals'
import { Check, Circle } from 'lucide-preact'
import { useId, useRef } from 'preact/hooks'
import { lookOf } from '../../contract/fields.ts'
import type { CheckIn, Whom } from '../../contract/wellbeing/checkIn.ts'
import { type Feeling, StudentFeeling } from '../../contract/wellbeing/records.ts'
import { slidePanel } from '../core/navigation/slidePanel.ts'
import { state } from '../core/person/state.ts'
import { call } from '../core/service/connection.ts'
import { useKept } from '../core/work/entry.ts'
import { ask, pending } from '../core/work/notices.ts'
import { useTask } from '../core/work/tasks.ts'
import { Button } from '../kit/Button.tsx'
import { choiceLabel, choiceValue, type Option } from '../kit/Choice.tsx'
import { saving } from '../kit/form/saving.ts'
import { Page } from '../kit/Page.tsx'
import { TextField } from '../kit/TextField.tsx'
import { keepAnswered } from './dailyCheckIn.ts'
import { answersOf, type Person, peopleIn, type Question, questionsFor, textsFor } from './questions.ts'

/**
 * Answers stay strings as they were typed or picked, the temperature too, until `answersOf` reads
 * them on submit.
 */
type Said = Partial<Record<Question, string>>

/**
 * With two points open the text reads “You haven’t said how Asha is feeling, nor whether B wants
 * help.”
 */
const mayLeaveOpen = (open: string[]) =>
  ask({
    title: 'Is that all?',
    text: `You haven’t said ${open.join(', nor ')}.`,
    confirm: 'Yes, that is all',
    cancel: 'Go on',
  })

/** The answers that matter and are still open: how somebody feels, and whether a sad one wants help. */
function openFor(person: Person, said: Feeling) {
  // Without a mood only the mood is reported, as wanting help is looked at after it. The empty
  // array at the end disappears in the `flatMap` of `submit`, so a complete person adds nothing to
  // the list.
  if (!said.mood) return `how ${person.name} is feeling`
  return questionsFor(person, said).includes('help') && !said.help ? `whether ${person.name} wants help` : []
}

/** The daily check-in: how the person and the person's children are today. */
export default function GdfMain(given: { asked: CheckIn }) {
  // Whom it asks about stays as it was when it was opened, whatever arrives meanwhile.
  const asked = useRef(given.asked).current
  // Day and half are part of the key, so answers begun for 'Pre' don't turn up in the 'Post'
  // check-in.
  const said = useKept<Partial<Record<Whom, Said>>>(['check-in', asked.gdfDt, asked.gdfFlgType], {})
  // Only a temperature can be wrong.
  const problems = useSignal<Partial<Record<Whom, string>>>({})
  const form = useRef<HTMLFormElement>(null)
  const people = peopleIn(asked)
  // The spread comes last, so 98.2 holds only until a temperature has been entered. A field that
  // was emptied stays empty, since '' overrides the default too. Both the fields and `submit` read
  // through here, so what is checked is what is shown.
  const saidBy = ({ whom }: Person): Said => ({ temperature: '98.2', ...said.value[whom] })

  const submit = useTask(
    async () => {
      // Taken before the first await, so that `said.stored` is later told exactly what was sent,
      // even if an answer changes while the call is under way.
      const [sent, schoolID] = [said.value, state.school!]
      const read = people.map(person => ({ person, ...answersOf(person, saidBy(person) as Feeling) }))
      // Replaced as a whole on each attempt, so the mark of a corrected value goes away. Each
      // person shows only the first problem.
      problems.value = Object.fromEntries(
        read.flatMap(each => (each.problems ? [[each.person.whom, `This ${each.problems[0]!.fault}`]] : [])),
      )
      const wrong = read.find(each => each.problems)
      if (wrong) {
        // The field is marked invalid only once the new `problems` have been rendered, so the
        // search for it has to wait. The first match in page order gets the focus.
        setTimeout(() => {
          const input = form.current?.querySelector<HTMLElement>('[aria-invalid=true]')
          input?.focus()
          input?.scrollIntoView({ block: 'center' })
        })
        throw new Error(wrong.problems![0]!.text)
      }
      const open = people.flatMap(person => openFor(person, saidBy(person) as Feeling))
      // Choosing to go on with the form ends here: nothing has been sent and the answers are still
      // in `said`.
      if (open.length && !(await mayLeaveOpen(open))) return false
      // The answers of all people are merged into one flat object, so their names must differ from
      // person to person or the later one would win. `regDate` is the day the check-in was for,
      // while `creationDate` is the moment of sending; the two can differ after midnight.
      await call('gdfUpdate', {
        ...Object.assign({}, ...read.map(each => each.answers)),
        sparm: asked,
        schoolID,
        creationDate: new Date(),
        regDate: asked.gdfDt,
      })
      // Reached only when the call has succeeded. The form doesn't wait for the device to keep the
      // note, and clearing `pending` withdraws the reminder that the check-in is still due.
      void keepAnswered(asked)
      said.stored(sent)
      pending.value = undefined
    },
    { entry: said, after: () => slidePanel.closePanel(), done: 'Noted. ', failed: saving.failed },
  )

  return (
    <Page title="Can we have a moment?">
      <p class="-mt-3 text-base-content/70 text-sm">Please take time and respond, it is important</p>
      <form
        ref={form}
        class="grid gap-4"
        noValidate
        onSubmit={event => {
          event.preventDefault()
          void submit()
        }}
      >
        {people.map(person => (
          <About
            key={person.whom}
            person={person}
            said={saidBy(person)}
            problem={problems.value[person.whom]}
            onSay={change => {
              // Copies on both levels, because a signal only notices a new object, and because the
              // other people's answers and this person's earlier ones must survive.
              said.value = { ...said.value, [person.whom]: { ...said.value[person.whom], ...change } }
            }}
          />
        ))}
        <footer class="sticky bottom-0 -mx-3 flex gap-2 bg-base-100 px-3 py-3">
          <Button type="submit" class="grow sm:grow-0" busy={submit.busy}>
            Submit
          </Button>
          <Button
            look="ghost"
            onClick={() => {
              // The problems go as well, or a fault would stay beside a temperature that is back
              // at its default.
              said.clear()
              problems.value = {}
            }}
          >
            Reset
          </Button>
        </footer>
      </form>
    </Page>
  )
}

interface AboutProps {
  person: Person
  said: Said
  problem: string | undefined
  onSay: (change: Said) => void
}

function About({ person, said, problem, onSay }: AboutProps) {
  const feeling = said as Feeling
  const texts: Said = textsFor(person, feeling)
  return (
    <section class="card-box grid gap-5" aria-label={person.name}>
      {questionsFor(person, feeling).map(question => {
        const { label = '', choices } = lookOf(StudentFeeling.entries[question])
        const common = { text: texts[question] ?? label, value: said[question] }
        const say = (answer: string) => onSay({ [question]: answer })
        // The field definition decides the control: a list of choices becomes `Pick`, 'story' a
        // text area, anything else a text field. Only the temperature field is given the problem.
        if (Array.isArray(choices))
          return <Pick key={question} {...common} look={question} choices={choices} onPick={say} />
        if (question === 'story') return <Story key={question} {...common} onValue={say} />
        const isTemperature = question === 'temperature'
        return (
          <TextField
            key={question}
            label={common.text}
            value={common.value ?? ''}
            onValue={say}
            problem={isTemperature ? problem : undefined}
            inputMode={isTemperature ? 'decimal' : undefined}
          />
        )
      })}
    </section>
  )
}

function Story({ text, value, onValue }: { text: string; value?: string; onValue: (value: string) => void }) {
  const id = useId()
  return (
    <div class="field">
      <label for={id}>{text}</label>
      <textarea
        id={id}
        class="textarea field-sizing-content min-h-20"
        value={value ?? ''}
        onInput={event => onValue(event.currentTarget.value)}
      />
    </div>
  )
}

/**
 * Picture names by mood answer: 'Excited' shows /emoji/exciting.png. A mood that can be chosen
 * needs an entry here to find its picture.
 */
const faces: Record<string, string> = {
  Excited: 'exciting',
  Happy: 'happy',
  Ok: 'ok',
  Sad: 'sad',
  Angry: 'angry',
  Scared: 'scared',
  None: 'none',
}

interface PickProps {
  text: string
  look: Question
  choices: readonly Option[]
  value?: string
  onPick: (value: string) => void
}

const layouts: Partial<Record<Question, string>> = { mood: 'grid grid-cols-4 sm:grid-cols-7', help: 'grid' }

/** One of a few answers, each as large as a thumb. */
function Pick({ text, look, choices, value, onPick }: PickProps) {
  // A name of its own for each question of each person; with a shared name, picking one answer
  // would uncheck another question's.
  const name = useId()
  const isMood = look === 'mood'
  return (
    <fieldset>
      <legend class={`mb-2 ${isMood ? 'font-semibold' : ''}`}>
        {isMood && <span aria-hidden="true"># </span>}
        {text}
      </legend>
      <div class={`gap-2 ${layouts[look] ?? 'flex flex-wrap'}`}>
        {choices.map(choice => {
          const answer = choiceValue(choice)
          const Mark = answer === value ? Check : Circle
          return (
            <label key={answer} class={`${answerLook} ${isMood ? moodLook : 'items-center px-3 text-sm'}`}>
              <input
                type="radio"
                class="absolute inset-0 size-full cursor-pointer opacity-0"
                name={name}
                checked={answer === value}
                onChange={() => onPick(answer)}
              />
              <Mark size={14} class={isMood ? 'absolute top-1 right-1 opacity-60' : 'shrink-0'} />
              {isMood && <img src={`/emoji/${faces[answer]}.png`} alt="" class="size-11" />}
              {choiceLabel(choice)}
            </label>
          )
        })}
      </div>
    </fieldset>
  )
}

/**
 * The radio is transparent and fills the whole label, so it takes the touch and the keyboard focus
 * while the label has to show both states through `has-checked` and `has-focus-visible`.
 */
const answerLook =
  'relative flex min-h-11 gap-2 rounded-field border border-base-300 py-2 text-base-content/70 hover:border-primary/40 has-checked:border-primary has-checked:bg-primary/10 has-checked:text-primary has-focus-visible:outline-2 has-focus-visible:outline-primary'
const moodLook = 'flex-col items-center px-0.5 text-center text-xs leading-tight'
