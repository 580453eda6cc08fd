/*
 * Draws each subject as a column of tiles and, once one is chosen, a second row with its lessons
 * and topics. A press stores the subject in chosenSubjects under the given name; the next render
 * finds the group by that subject and draws the row, and the focus moves there. The button in the
 * row takes the focus back to the pressed column, while a press on a topic goes out through
 * onOpen.
 */
import { Check } from 'lucide-preact'
import { useRef } from 'preact/hooks'
import type { SubjectGroup } from '../../../contract/homework/content.ts'
import { personal } from '../../core/person/state.ts'
import { _ } from '../../core/texts/index.ts'
import { Button } from '../../kit/Button.tsx'
import { NoData } from '../../kit/states.tsx'

interface Props {
  of: SubjectGroup[]
  /** Names what it shows: under this name the chosen subject is there again on coming back. */
  name: string
  /** Tells what has been answered. */
  progress?: boolean
  onOpen: (id: string) => void
}

/**
 * Maps a name to a subject: skylines with different names keep separate choices, those with the
 * same name share one.
 */
const chosenSubjects = personal<Record<string, string>>({})

const street = 'scrolls-sideways flex items-end gap-0.5 p-1'
/**
 * The order is reversed, so the first child lies at the bottom and the rest pile up on it: a
 * subject with three lessons is four tiles high.
 */
const column = 'flex shrink-0 flex-col-reverse gap-0.5 rounded-md'
/**
 * The size is fixed so that a column's height tells the number of its tiles; Name cuts a long text
 * instead of letting the tile grow.
 */
const tile =
  'flex h-16 w-20 flex-col items-center justify-center gap-0.5 rounded-md p-0.5 text-[.6875rem] leading-tight'
const ground = `${tile} border font-semibold`

const Name = ({ of }: { of: string }) => <span class="wrap-break-word line-clamp-3 max-w-full text-center">{of}</span>

/** A column for each subject, as high as it has lessons; below them, those of one subject with their topics. */
export function Skyline({ of, name, progress, onOpen }: Props) {
  const strip = useRef<HTMLDivElement>(null)
  const row = useRef<HTMLElement>(null)
  // Undefined if nothing was chosen under this name or the stored subject isn't among these
  // groups; then no column is pressed and no row is drawn.
  const chosen = of.find(group => group.subject === chosenSubjects.value[name])
  const choose = (subject: string) => {
    // The object is replaced, not changed in place, so that the change is noticed; the spread
    // keeps the choices made under other names.
    chosenSubjects.value = { ...chosenSubjects.value, [name]: subject }
    // On a first choice the section exists only after the next render, so the focus has to wait
    // for it.
    setTimeout(() => row.current?.focus())
  }
  // This stands below the hooks, which must run in the same order in each render.
  if (!of.length) return <NoData />
  // With progress, a lesson with anscnt 3 and totcnt 5 shows 3/5, without it just 5. The row is
  // drawn only for a chosen group, so a column with aria-pressed=true is there when the button
  // looks for it.
  return (
    <>
      <div ref={strip} class={street}>
        {of.map(group => (
          <button
            key={group.subject}
            type="button"
            class={`${column} cursor-pointer`}
            aria-pressed={group === chosen}
            onClick={() => choose(group.subject)}
          >
            <span
              class={`${ground} ${group === chosen ? 'border-primary bg-primary text-primary-content' : 'border-base-300'}`}
            >
              <Name of={group.subject} />
            </span>
            {group.lessons.map(({ lesson, anscnt, totcnt }) => (
              <span key={lesson} class={`${tile} bg-base-300`}>
                <Name of={lesson} />
                <b>{progress ? `${anscnt}/${totcnt}` : totcnt}</b>
              </span>
            ))}
          </button>
        ))}
      </div>
      {chosen && (
        <section ref={row} tabIndex={-1} aria-label={chosen.subject} class="border-base-300 border-t pt-3 outline-none">
          <header class="mb-2 flex items-center justify-between gap-2">
            <h3 class="font-semibold">{chosen.subject}</h3>
            <Button
              look="ghost"
              onClick={() => strip.current!.querySelector<HTMLElement>('[aria-pressed=true]')!.focus()}
            >
              {_('clsHomeWorkList_18', 'Skyline View')}
            </Button>
          </header>
          <Lessons of={chosen} progress={progress} onOpen={onOpen} />
        </section>
      )}
    </>
  )
}

/**
 * A topic gets the colour and the check only when progress is on and ans is truthy. Its title
 * carries the whole description, since the tile may cut it.
 */
const Lessons = ({ of, progress, onOpen }: Pick<Props, 'progress' | 'onOpen'> & { of: SubjectGroup }) => (
  <div class={street}>
    {of.lessons.map(({ lesson, topics }) => (
      <div key={lesson} class={column}>
        <span class={`${ground} border-base-300`}>
          <Name of={lesson} />
        </span>
        {topics.map(({ _id, shortDesc, ans }) => (
          <button
            key={_id}
            type="button"
            title={shortDesc}
            class={`${tile} cursor-pointer hover:ring-2 hover:ring-primary ${progress && ans ? 'bg-green-200' : 'bg-base-300'}`}
            onClick={() => onOpen(_id)}
          >
            <Name of={shortDesc} />
            {progress && ans && <Check size={14} class="shrink-0" role="img" aria-label="Answered" />}
          </button>
        ))}
      </div>
    ))}
  </div>
)
