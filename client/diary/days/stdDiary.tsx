/*
 * Shows one day of a student's diary, with buttons that open the parent's and the student's forms
 * in the side panel. StudentPage supplies the student, who becomes `of` together with the chosen
 * day, and the areas, the reminder and the summary all work from that. Areas shows which of the
 * five parts are entered, while NotSubmitted looks beyond the chosen day for entries that were
 * begun and left.
 */
import { BookOpen } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import { addDays, formatDay, today } from '../../../contract/days.ts'
import { diaryClassOf, enteredIn, ParentAnswers, StudentAnswers } from '../../../contract/diary/entries.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { dayPerVisit } from '../../core/navigation/perVisit.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { acting } from '../../core/person/acting.ts'
import { _ } from '../../core/texts/index.ts'
import { isLeftOver } from '../../core/work/entry.ts'
import { toast } from '../../core/work/notices.ts'
import { Button } from '../../kit/Button.tsx'
import { formAbout } from '../../kit/form/entered.ts'
import { Card } from '../../kit/Page.tsx'
import { StudentPage } from '../../kit/StudentPage.tsx'
import { Arrived } from '../../kit/states.tsx'
import { Table } from '../../kit/Table.tsx'
import { Circle, DayStepper, type StudentDay, useStudentDay } from './DayParts.tsx'
import { DaySummary, summaryTitle } from './DaySummary.tsx'

const day = dayPerVisit()

/** One day of a student's diary: what is entered, the ways to add the family's part, and all that it says. */
export default function StdDiary() {
  return (
    <StudentPage title={_('stdDiary_0', 'Student Diary Entry')} icon={BookOpen}>
      {student => {
        const { studentID } = student
        // Built once for all parts of the page, so that they speak of the same student, class and
        // day. The class is the one that diaryClassOf names for the student.
        const of = { day: day.value, classId: diaryClassOf(student), studentID, studentName: studentCalled(student) }
        return (
          <>
            <DayStepper day={day} />
            <Areas of={of} />
            <NotSubmitted of={of} />
            <h2 class="font-semibold">{summaryTitle(of)}</h2>
            <DaySummary of={of} />
          </>
        )
      }}
    </StudentPage>
  )
}

/**
 * Each line ties a panel to the schema of its form: the schema finds what was left over and the
 * panel opens it, so they must belong together. The labels are functions, so that the text is
 * looked up at each render and not once when the module loads.
 */
const forms = [
  ['dairyParent', ParentAnswers, () => _('stdDiary_7', 'Parent Entry')],
  ['dairyStudent', StudentAnswers, () => _('stdDiary_10', 'Student Entry')],
] as const

/** Whoever writes in the evening finds the page at the next day in the morning. A device keeps what was entered for a month. */
function NotSubmitted({ of }: { of: StudentDay }) {
  // While a panel is open, the form being filled in there could otherwise be named as left over.
  if (slidePanel.screen.value) return null
  // `back` runs from 0 to 30, so today comes first and the 30 days before it follow. The `_` here
  // is the unused item of the array and hides the text function inside this callback.
  const days = Array.from({ length: 31 }, (_, back) => addDays(today(), -back))
  // The day and the student's id are given to formAbout in the same order as EntryForm gives them
  // to its form, so that both mean the same entry. The inner `day` hides the one of the page: the
  // button opens the day of the left entry, not the day on show.
  return days.flatMap(day =>
    forms
      .filter(([, schema]) => isLeftOver(formAbout(schema, [day, of.studentID])))
      .map(([panel, , label]) => (
        <p key={panel + day} class="alert alert-warning alert-soft" role="status">
          Not submitted yet: {label()} ({formatDay(day)})
          <Button look="ghost" onClick={() => slidePanel.showPanel(panel, { ...of, day })}>
            Go there
          </Button>
        </p>
      )),
  )
}

function Areas({ of }: { of: StudentDay }) {
  const { asked, diary } = useStudentDay(of)
  const { parent, student, teacher, score, subject } = enteredIn(diary)
  // Someone acting as the student gets a message in place of the parent's form. The student's form
  // opens for whoever presses its button.
  const open = (panel: 'dairyParent' | 'dairyStudent') =>
    panel === 'dairyParent' && acting.value === 'Student'
      ? toast.error('Should be entered by parent only')
      : slidePanel.showPanel(panel, of)
  // Color and wording follow the same flag, so a part that is entered is green and offers to edit.
  const opener = (panel: 'dairyParent' | 'dairyStudent', entered: boolean, label: string) => (
    <Button look="soft" class={`px-2 ${entered ? 'btn-success' : 'btn-error'}`} onClick={() => open(panel)}>
      {label}
    </Button>
  )
  // Only the wording differs between entering and editing. The same panel opens, and its form
  // starts from what is saved.
  const forParent = parent ? _('stdDiary_8', 'Edit Parent Entry') : _('stdDiary_9', 'Enter Parent Entry')
  const forStudent = student ? _('stdDiary_11', 'Edit Student Entry') : _('stdDiary_12', 'Enter Student Entry')
  // The last three areas have no button, because this page offers no form for them; they show
  // their mark alone.
  const areas: [name: string, entered: boolean, button?: ComponentChildren][] = [
    [_('stdDiary_7', 'Parent Entry'), parent, opener('dairyParent', parent, forParent)],
    [_('stdDiary_10', 'Student Entry'), student, opener('dairyStudent', student, forStudent)],
    [_('stdDiary_13', 'Teacher Entry'), teacher],
    [_('stdDiary_14', 'GK Score Entry'), score],
    [_('stdDiary_15', 'Subject Feedback Entry'), subject],
  ]
  return (
    <Card>
      <Arrived of={asked} rows={5}>
        <Table
          rows={areas}
          columns={[
            [_('stdDiary_5', 'Area'), ([name]) => name],
            [
              _('stdDiary_6', 'Status'),
              ([, entered, button]) => (
                <div class="flex w-max items-center gap-2">
                  <Circle entered={entered} /> {button}
                </div>
              ),
            ],
          ]}
        />
      </Arrived>
    </Card>
  )
}
