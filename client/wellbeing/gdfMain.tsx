import { useSignal } from '@preact/signals'
import { Check, Circle } from 'lucide-preact'
import { useId, useRef } from 'preact/hooks'
import { lookOf } from '../../contract/fields.ts'
import { type Feeling, StudentFeeling } from '../../contract/records/wellbeing.ts'
import type { Place } from '../../contract/wellbeing.ts'
import { call } from '../core/connection.ts'
import { slidePanel } from '../core/slidePanel.ts'
import { state } from '../core/state.ts'
import { useTask } from '../core/tasks.ts'
import { Button } from '../kit/Button.tsx'
import { choiceLabel, choiceValue, type Option } from '../kit/Choice.tsx'
import { Page } from '../kit/Page.tsx'
import { TextField } from '../kit/TextField.tsx'
import { answersOf, type Person, peopleIn, type Question, questionsFor, textsFor } from './questions.ts'

type Said = Partial<Record<Question, string>>

/** The daily check-in: how the person and the person's children are today. */
export default function GdfMain() {
  // Whom it asks about stays as it was when it was opened, whatever arrives meanwhile.
  const asked = useRef(state.sparm).current
  const said = useSignal<Partial<Record<Place, Said>>>({})
  const problems = useSignal<Partial<Record<Place, string>>>({})
  const people = asked ? peopleIn(asked) : []

  const submit = useTask(
    async () => {
      const read = people.map(person => ({ person, ...answersOf(person, (said.value[person.place] ?? {}) as Feeling) }))
      problems.value = Object.fromEntries(
        read.flatMap(each => (each.problems ? [[each.person.place, `This ${each.problems[0]!.fault}`]] : [])),
      )
      const wrong = read.find(each => each.problems)
      if (wrong) throw new Error(wrong.problems![0]!.text)
      await call('gdfUpdate', {
        ...Object.assign({}, ...read.map(each => each.answers)),
        sparm: asked!,
        schoolID: state.sklweb!,
        creationDate: new Date(),
        regDate: asked!.gdfDt,
      })
      state.gdf = false
      slidePanel.closePanel()
    },
    { done: 'Noted. ', title: 'Success!', failed: 'Looks like there is a problem ! ' },
  )

  return (
    <Page title="Can we have a moment?">
      <p class="text-base-content/70">Please take time and respond, it is important</p>
      <form
        class="grid gap-4"
        noValidate
        onSubmit={event => {
          event.preventDefault()
          void submit()
        }}
      >
        {people.map(person => (
          <About
            key={person.place}
            person={person}
            said={said.value[person.place] ?? {}}
            problem={problems.value[person.place]}
            onSay={change => {
              said.value = { ...said.value, [person.place]: { ...said.value[person.place], ...change } }
            }}
          />
        ))}
        <footer class="sticky bottom-0 flex gap-2 bg-base-100 py-3">
          <Button type="submit" class="grow sm:grow-0" busy={submit.busy}>
            Submit
          </Button>
          <Button
            look="ghost"
            onClick={() => {
              said.value = {}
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
            {...(isTemperature && { inputMode: 'decimal', placeholder: '98.2' })}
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

/** One of a few answers, each as large as a thumb. */
function Pick({ text, look, choices, value, onPick }: PickProps) {
  const name = useId()
  const isMood = look === 'mood'
  return (
    <fieldset>
      <legend class={`mb-2 ${isMood ? 'font-semibold text-base' : ''}`}>
        {isMood && (
          <span aria-hidden="true" class="text-primary">
            #{' '}
          </span>
        )}
        {text}
      </legend>
      <div
        class={
          isMood ? 'grid grid-cols-4 gap-1.5 sm:grid-cols-7' : look === 'help' ? 'grid gap-2' : 'flex flex-wrap gap-2'
        }
      >
        {choices.map(choice => {
          const isChosen = choiceValue(choice) === value
          const Mark = isChosen ? Check : Circle
          return (
            <label
              key={choiceValue(choice)}
              class={`answer ${isMood ? 'flex-col px-1 py-2 text-center text-xs' : 'px-3'}`}
            >
              <input
                type="radio"
                class="sr-only"
                name={name}
                checked={isChosen}
                onChange={() => onPick(choiceValue(choice))}
              />
              {isMood && <img src={`/emoji/${faces[choiceValue(choice)]}.png`} alt="" class="size-12" />}
              {!isMood && <Mark size={16} class="shrink-0 text-primary" />}
              {choiceLabel(choice)}
            </label>
          )
        })}
      </div>
    </fieldset>
  )
}
