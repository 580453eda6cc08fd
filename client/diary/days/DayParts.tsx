/*
 * Shared pieces for the pages that deal with one student's diary on one day. A chosen day lives in
 * a signal that the stepper changes in place, so whatever reads it follows. For a given student
 * and day, a hook subscribes to the diary and looks the entry up in the cache, handing back both
 * the state of the request and what was found. Entries that get written start from a common set of
 * fields taken from the account, the school in context and the day.
 */
import { ChevronLeft, ChevronRight, CircleCheck, CircleDashed } from 'lucide-preact'
import { addDays, type Day, isDay } from '../../../contract/days.ts'
import type { ChosenDay } from '../../core/device/clock.ts'
import { displayName } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { StudentDiary } from '../../core/service/caches.ts'
import { account } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { ask } from '../../core/work/notices.ts'
import { Button, IconButton } from '../../kit/Button.tsx'

/** Whose diary, and of which day: what the entry forms and the summary are opened with. */
export interface StudentDay {
  day: Day
  /**
   * May be unknown; `updateOf` then stores an empty text.
   */
  classId: string | undefined
  studentID: string
  studentName: string
}

export function useStudentDay({ day, studentID }: StudentDay) {
  // The two spellings differ: in school "S1", `studentID` "42" gives the `studentId` "S1-42". The
  // lookup below goes by the longer one.
  const studentId = `${state.school}-${studentID}`
  const asked = useSubscription('stddiary', day, studentId, state.school, studentID)
  return { asked, diary: StudentDiary.findOne({ studentId, sdate: day }) }
}

/** What every entry begins with. */
export const updateOf = (classId: string | undefined, sdate: Day) => ({
  creationId: account.value,
  creationBy: displayName(),
  schoolId: state.school!,
  classId: classId ?? '',
  sdate,
  // Whoever writes: no right hangs on it.
  roleTeacher: true,
})

export function DayStepper({ day }: { day: ChosenDay }) {
  // The day is read at the press, not at the render, so two quick presses move it by two days.
  const step = (days: number) => () => {
    day.value = addDays(day.value, days)
  }
  async function choose() {
    // A cancelled question brings no list; the empty one in its place leaves `chosen` undefined,
    // and the day stays.
    const [chosen] =
      (await ask({
        title: _('stdDiary_2', 'Change Date'),
        inputs: [{ type: 'date', value: day.value }],
        cancel: 'Cancel',
        refuse: ([typed = '']) => (isDay(typed) ? undefined : 'Please choose a date.'),
      })) ?? []
    if (chosen) day.value = chosen
  }
  return (
    <div class="flex flex-wrap items-center gap-y-2 max-sm:text-sm sm:gap-x-1">
      {_('stdDiary_1', 'Diary on:')}
      <IconButton icon={ChevronLeft} label={_('stdDiary_3', 'Previous Day')} onClick={step(-1)} />
      <b role="status" class="tabular-nums">
        {day.value}
      </b>
      <IconButton icon={ChevronRight} label={_('stdDiary_4', 'Next Day')} onClick={step(1)} />
      <Button look="soft" class="max-sm:px-2.5" onClick={choose}>
        {_('stdDiary_2', 'Change Date')}
      </Button>
    </div>
  )
}

/** Green or red, and told apart by its shape too. */
export function Circle({ entered }: { entered: boolean | undefined }) {
  // Undefined counts as not entered, so a diary that isn't there gets the dashed circle.
  const Icon = entered ? CircleCheck : CircleDashed
  return (
    <span role="img" aria-label={entered ? 'entered' : 'not entered'} class="inline-flex align-middle">
      <Icon size={22} class={entered ? 'fill-success text-base-100' : 'text-error'} />
    </span>
  )
}
