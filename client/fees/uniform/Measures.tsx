/*
 * Shows a student's uniform measurements as sliders and sends the ones that were moved. Three
 * layers meet here: zeros for what is missing, the stored answer over them, and the moved cells,
 * which useTyped keeps under the student's key. Sending lays the moved cells over the stored
 * values, adds what stood there before, and then asks for the stored values again. Labels, ranges
 * and instructions come from the guides.
 */
import { CircleHelp } from 'lucide-preact'
import { type Measure, measures, wireKey } from '../../../contract/fees/uniform.ts'
import { state } from '../../core/person/state.ts'
import { ldate } from '../../core/school/helpers.ts'
import { useAnswer } from '../../core/service/answers.ts'
import { call } from '../../core/service/connection.ts'
import { _ } from '../../core/texts/index.ts'
import { useTask } from '../../core/work/tasks.ts'
import { useTyped } from '../../core/work/typed.ts'
import { Button } from '../../kit/Button.tsx'
import { DialogButton } from '../../kit/DialogButton.tsx'
import { Range } from '../../kit/Range.tsx'
import { Shown } from '../../kit/states.tsx'
import { cmtoinch, guides } from './guides.ts'
import { HowToMeasure } from './HowToMeasure.tsx'

/** Nothing can be moved or sent until the stored values are here: zeros would take their place. */
export function Measures({ studentKey, studentName }: { studentKey: string; studentName: string | undefined }) {
  const stored = useAnswer('getMeasure', studentKey, state.school)
  // Gives each of these keys a 0 to start from, so the record that is sent has them all even if
  // nothing was stored.
  const none = Object.fromEntries([...measures.map(wireKey), 'measure15'].map(key => [key, 0]))
  // The later spread wins: a stored 62 replaces the 0 of its key, and a key that isn't stored
  // keeps its 0.
  const before: Record<string, string | number> = { ...none, ...stored.value?.measure }
  // Stored values may be text or numbers. Going through Number and back gives them one form, so
  // '62.0' and 62 both read as '62'.
  const moved = useTyped(['measures', studentKey], key => String(Number(before[key])))
  const nameOf = (key: string) => `${guides[measures.find(measure => wireKey(measure) === key)!].label()} `
  async function send() {
    const school = state.school!
    // Without consent the sending ends here, before the call. The names let the question speak of
    // measures instead of keys.
    if (!(await moved.mayReplace(moved.cells, nameOf))) return false
    // Holds only the cells that were moved, as they are shown now.
    const sent = Object.fromEntries(moved.cells.map(key => [key, moved.shown(key)]))
    // What others have measured meanwhile stays.
    const replaced = measures.filter(measure => wireKey(measure) in sent)
    // Lists the earlier value of each moved measure and of no other. A measure that stood at 62
    // goes as 62, while one at 0 goes as undefined, because 0 is also what a missing value was
    // filled with.
    const was = Object.fromEntries(replaced.map(measure => [measure, Number(before[wireKey(measure)]) || undefined]))
    // The whole record goes out, with the moved cells over the earlier ones, and was tells which
    // of them this user has replaced and from what.
    await call('addMeasure', { ...before, ...sent }, studentKey, new Date(), school, was)
    // Comes after the call, so that the new answer includes what was just sent, and is skipped if
    // the call fails.
    stored.again()
  }
  const update = useTask(send, {
    entry: moved.entry,
    done: ['success', 'updated measurement'],
    failed: 'error updating: ',
  })
  // The sliders and the button stand inside Shown, which is given the stored answer; that keeps
  // the zeros from being taken for real values before it arrives.
  return (
    <div class="@container grid gap-3 text-sm">
      <p>
        {_('measure_1', 'Can we get')} <b>{studentName}</b>{' '}
        {_(
          'measure_2',
          'measurement? This will help us plan for the uniforms more efficiently. Take measurement and enter the new value using slider. Once you have checked all value press the submit button to record the values.',
        )}
      </p>
      <Shown of={stored}>
        {({ dt }) => (
          <>
            <p>
              {_('measure_3', 'Last measured')}: <b>{ldate(dt) || _('measure_4', 'NA')}</b>
            </p>
            <div class="grid @lg:grid-cols-2 gap-x-8 gap-y-2">
              {measures.map(measure => (
                <Line
                  key={measure}
                  of={measure}
                  value={Number(moved.shown(wireKey(measure)))}
                  onValue={value => moved.enter(wireKey(measure), value)}
                />
              ))}
            </div>
            <Button class="mt-2 sm:justify-self-start" busy={update.busy} onClick={update}>
              {_('measure_19', 'Update Measurement')}
            </Button>
          </>
        )}
      </Shown>
    </div>
  )
}

/**
 * Draws one measure. The value comes in as a number but goes back as text, the form in which the
 * cells are kept.
 */
function Line({ of, value, onValue }: { of: Measure; value: number; onValue: (value: string) => void }) {
  // A guide without a range of its own gets a slider from 0 to 100.
  const { label, page, range: [min, max] = [0, 100] } = guides[of]
  return (
    <div>
      <div class="flex items-center justify-between">
        <label for={wireKey(of)}>
          <b class="font-medium">{label()}</b> ( {value}cm or {cmtoinch(value)}in )
        </label>
        <DialogButton label={`How to measure: ${label()}`} icon={CircleHelp} bare title={page} light wide>
          {() => <HowToMeasure of={guides[of]} />}
        </DialogButton>
      </div>
      <Range id={wireKey(of)} min={min} max={max} value={value} onValue={moved => onValue(String(moved))} />
    </div>
  )
}
