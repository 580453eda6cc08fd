/*
 * Shows one day of a class's diary in four tabs: whose families have written, and the grids for a
 * subject, for the teacher's observations and for the score. The chosen day decides the
 * subscription to the diary, the attendance and the cached record, and `sheet` carries what
 * follows from them into the tabs. The typing and the chosen subject are held by the page, not by
 * a tab, so they outlast a change of tab.
 */
import { type Signal, useSignal } from '@preact/signals'
import { BookOpen, Eye } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import type { RollLine, subTObj } from '../../../contract/classes/classyear.ts'
import { subjectNames } from '../../../contract/classes/names.ts'
import { presentIn, presentOn } from '../../../contract/classes/stays.ts'
import type { Day } from '../../../contract/days.ts'
import { blocksIn, type ClassDiaryDay, canBeSubject } from '../../../contract/diary/entries.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { useClassDay } from '../../attendance/index.ts'
import { dayPerVisit } from '../../core/navigation/perVisit.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { state } from '../../core/person/state.ts'
import { chkdtgt, formatcls } from '../../core/school/helpers.ts'
import { Classyear } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Button, IconButton } from '../../kit/Button.tsx'
import { Choice } from '../../kit/Choice.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Arrived } from '../../kit/states.tsx'
import { Table } from '../../kit/Table.tsx'
import { Tabs } from '../../kit/Tabs.tsx'
import { Circle, DayStepper } from './DayParts.tsx'
import { Grid } from './Grid.tsx'
import { diaryOf, type GridTyping, gridOf, Unsubmitted, useGridTyping } from './GridTyping.tsx'

/**
 * Made once for the module, so the chosen day isn't tied to one mounting of the page.
 */
const day = dayPerVisit()

/** One day of a class's diary: whose families have written, and the teachers' three grids. */
export default function ClsDiary() {
  const subject = useSignal<string | undefined>(undefined)
  const asked = [
    useSubscription('classesone', state.class),
    useSubscription('classdiary', day.value, state.class, state.school),
  ]
  // Its error is blanked before it is handed to Arrived, so that failing attendance isn't reported
  // there as a failure of the diary.
  const absences = useClassDay(day.value)
  const aClass = Classyear.findOne(state.class)
  const record = diaryOf(day.value)
  // day.keep is run for each value entered into a cell, just before the value is stored.
  const typed = useGridTyping(day.keep)
  // The families' tab lists these members, who are found without regard to the chosen day. The
  // grids take presentOn for that day instead.
  const members = presentIn(aClass).filter(each => chkdtgt(each.dol, each.doj))
  // Without an answer the lists are empty and nobody counts as away. The leave list has bare
  // student ids, so the school is put in front to match the `_id` of the roll: school 7 and sid 12
  // give "7-12".
  const { alist = [], aids = [], hlist = [] } = absences.value ?? {}
  // Until attendance is taken, whoever has leave is expected to be away.
  const away = new Set(alist.length ? aids : hlist.map(leave => `${state.school}-${leave.sid}`))
  // Those away are passed on beside the students instead of being taken out here, because Grid
  // keeps an absent student in its list while something unsent stands there.
  const sheet = { day: day.value, record, typed, students: presentOn(aClass, day.value), away }

  // No grid shows before its day is here: it would offer the starting values in place of what was entered.
  const tab = (label: string, content: ComponentChildren, grid = ''): [string, () => ComponentChildren] => [
    label,
    () => (
      <Arrived of={[...asked, { ...absences, error: undefined }]} rows={6}>
        <Unsubmitted of={typed} but={gridOf(day.value, grid)} />
        {content}
      </Arrived>
    ),
  ]
  // The last argument of `tab` names the grid that the notice leaves out. The families' tab has
  // none, and a subject may not be chosen yet: the name is then empty, matches no grid, and each
  // unsent grid is named. For the families, `students` comes after the spread so that the members
  // replace those of the day.
  return (
    <Page title={_('clsDiary_1', 'Class Students Diary')} icon={BookOpen} about={formatcls(state.class)} wide>
      <DayStepper day={day} />
      {aClass && aClass.typeOfClass !== 'Main' && (
        <p class="text-base-content/70 text-sm">
          Where another class of a student has made the same kind of entry for this day, the family sees that one.
        </p>
      )}
      <Tabs
        tabs={[
          tab(_('clsDiary_3', 'Student/parent'), <Families {...sheet} students={members} />),
          tab(
            _('clsDiary_4', 'Subject'),
            <Subjects {...sheet} taught={aClass?.subList ?? []} chosen={subject} />,
            subject.value,
          ),
          tab(_('clsDiary_5', 'Teacher'), <Observations {...sheet} />, 'teacher'),
          tab(_('clsDiary_6', 'GK Score'), <Scores {...sheet} />, 'score'),
        ]}
      />
    </Page>
  )
}

/**
 * What the tabs share. `day`, `record`, `students` and `away` must belong to the same day, while
 * `typed` also holds cells of other days.
 */
interface Sheet {
  day: Day
  /**
   * Undefined as long as the cache has no diary for the day.
   */
  record: ClassDiaryDay | undefined
  typed: GridTyping
  students: RollLine[]
  away: Set<string>
}

/**
 * Lists the members with a mark for what the parent and the student have entered, and opens the
 * matching side panel. It shows the record but changes nothing itself.
 */
function Families({ day, record, students }: Omit<Sheet, 'away' | 'typed'>) {
  // The day goes along, so the panel opens on the day that the table shows and not on a day of its
  // own.
  const open = (
    panel: 'dairyParent' | 'dairyStudent' | 'stdDiarySumm',
    { studentID = '', studentName = '' }: RollLine,
  ) => slidePanel.showPanel(panel, { day, classId: state.class, studentID, studentName })
  // Called once per column, it gives the function that draws the cell of each row. `block` picks
  // the mark and `panel` the form, so the two must name the same writer. A student without a line
  // in the record gets an undefined mark, as does a day without a record.
  const circle = (block: 'parent' | 'student', panel: 'dairyParent' | 'dairyStudent') => (student: RollLine) => (
    <Button look="ghost" class="btn-square" onClick={() => open(panel, student)}>
      <span class="sr-only">{`${studentCalled(student)}, ${block}:`}</span>
      <Circle entered={record?.alist.find(each => each.studentID === student.studentID)?.[block]} />
    </Button>
  )
  return (
    <Card>
      <div class="max-sm:text-xs max-sm:[&_:is(td,th)]:px-1!">
        <Table
          rows={students}
          keyOf={student => student.studentID!}
          named={1}
          cards={false}
          empty="This class has no students."
          columns={[
            [_('clsDiary_8', 'ID'), student => student.studentID],
            [_('clsDiary_9', 'Name'), student => student.studentName],
            [_('clsDiary_10', 'Parent'), circle('parent', 'dairyParent')],
            [_('clsDiary_11', 'Student'), circle('student', 'dairyStudent')],
            [
              _('clsDiary_12', 'Overview'),
              student => (
                <IconButton
                  icon={Eye}
                  label={`Overview of ${studentCalled(student)}`}
                  onClick={() => open('stdDiarySumm', student)}
                />
              ),
            ],
          ]}
        />
      </div>
    </Card>
  )
}

/**
 * Splits the subjects into those still without entries, offered in a list, and those with entries,
 * shown as buttons. Either way leads to `chosen`, which opens the grid.
 */
function Subjects({
  record,
  taught,
  chosen,
  ...sheet
}: Sheet & { taught: subTObj[]; chosen: Signal<string | undefined> }) {
  // Only the pick in the list; the grid doesn't open until the button copies it to `chosen`.
  const picked = useSignal<string | undefined>(undefined)
  // What was entered before the class renamed or dropped a subject stays to be read and put right.
  const entered = Object.keys(record ?? {}).filter(canBeSubject)
  // The subjects now taught come first, then those found in the record, each once. With Maths and
  // Art taught, and Art and Music entered, this gives Maths, Art, Music. Empty names are dropped.
  const names = [...new Set([...subjectNames(taught).values(), ...entered])].filter(Boolean)
  // A name that canBeSubject refuses counts as not entered, instead of showing whatever the record
  // keeps under that name.
  const savedFor = (name: string) => (canBeSubject(name) ? blocksIn(record, name) : undefined)
  const pending = names.filter(name => !savedFor(name))
  // Looked up anew at each render: once the picked subject has entries it leaves `pending`, the
  // pick becomes undefined and the button is disabled.
  const pick = pending.find(name => name === picked.value)
  // A choice outlasts a change of day, but the grid shows only if the names for the new day still
  // contain it.
  const subject = names.find(name => name === chosen.value)
  // Going from one subject to another keeps the same Grid in place. The typing doesn't mix,
  // because the subject's name is part of each cell key.
  return (
    <>
      <div class="card-box grid gap-3">
        <div class="flex items-end gap-2">
          <div class="max-w-80 grow">
            <Choice
              label={_('clsDiary_4', 'Subject')}
              placeholder="Select One"
              options={pending}
              value={pick}
              onValue={name => (picked.value = name)}
            />
          </div>
          <Button look="soft" disabled={!pick} onClick={() => (chosen.value = pick)}>
            {_('clsDiary_13', 'Insert data')}
          </Button>
        </div>
        <div class="flex flex-wrap items-center gap-2 text-sm">
          {_('clsDiary_14', 'List of Subjects Data entered')}:
          {names.filter(savedFor).map(name => (
            <Button key={name} look={name === subject ? 'primary' : 'soft'} onClick={() => (chosen.value = name)}>
              {name}
            </Button>
          ))}
        </div>
      </div>
      <h2 class="font-semibold">
        {_('clsDiary_15', 'Data for Subject')}: {subject ?? 'Not yet selected'}
      </h2>
      {subject && (
        <Grid
          {...sheet}
          name={subject}
          columns={[
            [_('clsDiary_17', 'Completion of Due Assignment'), ['Completion', _('clsDiary_21', 'Work Completion')]],
            [_('clsDiary_18', 'Performance in Class Today'), ['Performance', _('clsDiary_22', 'In Class Performance')]],
            [_('clsDiary_19', 'Materials for class'), ['Materials', _('clsDiary_23', 'Missed Materials')]],
            [_('clsDiary_20', 'Remarks'), ['RemarkSubject', _('clsDiary_20', 'Remarks')]],
          ]}
        />
      )}
    </>
  )
}

/**
 * The first text of each pair is the field's name, which goes into the cell key and is looked up
 * in the schema. It has to match the schema exactly, whereas heads and labels are only shown.
 */
const Observations = (sheet: Sheet) => (
  <Grid
    {...sheet}
    name="teacher"
    columns={[
      [
        _('clsDiary_25', 'Discipline'),
        ['Punctuality', _('clsDiary_28', 'Punctuality')],
        ['Turnout', _('clsDiary_29', 'Turnout')],
      ],
      [
        _('clsDiary_26', 'Food'),
        ['Healthy', _('clsDiary_30', 'Healthy')],
        ['Nutritious', _('clsDiary_31', 'Nutritious')],
        ['Brought', _('clsDiary_32', 'Brought Accessories')],
      ],
      [_('clsDiary_27', 'Comment'), ['Remark', _('clsDiary_27', 'Comment')]],
    ]}
  />
)

/**
 * One head with one field: Grid then leaves out the small label above the input and turns the
 * cards of the table off.
 */
const Scores = (sheet: Sheet) => (
  <Grid {...sheet} name="score" columns={[[_('clsDiary_33', 'Score'), ['Gkscore', _('clsDiary_33', 'Score')]]]} />
)
