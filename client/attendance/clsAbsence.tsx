/*
 * Takes a class's attendance and shows today's records, today's leave and the figures over time.
 * `Today` holds the kept `taking` value and the open flag. `EnterAttendance` moves that value from
 * a choice to a loaded sheet to changed marks, and back to the bare choice once they are recorded.
 * `Sheet` draws the lines and hands changed copies back up, so the marks live in one place. A
 * sheet has to come from `load` before `submit` can send it. `Analytics` shares nothing with this
 * but the class in `state`, and runs its report from a button.
 */
import { useSignal } from '@preact/signals'
import { ClipboardCheck } from 'lucide-preact'
import type { AttendanceSheet } from '../../contract/attendance/calls.ts'
import { type Day, dateOf, today } from '../../contract/days.ts'
import { useAnswer } from '../core/answers.ts'
import { ClassOther, Classyear } from '../core/caches.ts'
import { account, call } from '../core/connection.ts'
import { formatcls, lday } from '../core/helpers.ts'
import { type Kept, useKept } from '../core/kept.ts'
import { toast } from '../core/notices.ts'
import { useReport } from '../core/reports.ts'
import { state } from '../core/state.ts'
import { useSubscription } from '../core/subscriptions.ts'
import { useTask } from '../core/tasks.ts'
import { _ } from '../core/texts/index.ts'
import { Button } from '../kit/Button.tsx'
import { Chart } from '../kit/Chart.tsx'
import { Choice } from '../kit/Choice.tsx'
import { Dialog } from '../kit/Dialog.tsx'
import { mayDiscard } from '../kit/discarding.ts'
import { Card, Page } from '../kit/Page.tsx'
import { ReportResult } from '../kit/ReportResult.tsx'
import { NoData, Shown } from '../kit/states.tsx'
import { Table } from '../kit/Table.tsx'
import { Tabs } from '../kit/Tabs.tsx'
import { TextField } from '../kit/TextField.tsx'
import { Tick } from '../kit/Tick.tsx'
import { AttendanceEntries, TwoLines } from './AttendanceEntries.tsx'
import { dayProblem } from './days.ts'
import { useNews } from './news.ts'

/** Attendance of the class in context: today's, taking it, and what it comes to over time. */
export default function ClsAbsence() {
  // The key gives another class fresh tabs. Without it `open` in `Today` would carry over from the
  // class before, since a signal takes its starting value only on mounting.
  return (
    <Page title={_('clsAbsence_1', 'Absence')} icon={ClipboardCheck} about={formatcls(state.class)}>
      <Tabs
        key={state.class}
        tabs={[
          [_('clsAbsence_6', 'Take Attendance'), () => <Today />],
          [_('clsAbsence_7', 'Analytics'), () => <Analytics />],
        ]}
      />
    </Page>
  )
}

function Today() {
  useSubscription('sklweb', state.sklweb)
  const { ready } = useSubscription('abscls', state.class)
  // The day is part of the question, so a render after midnight asks about the new day.
  const answer = useAnswer('absCheckToday', state.sklweb, state.class, dateOf(today()))
  const taking = useTaking()
  // Whoever comes back to marks that aren't recorded yet finds them open.
  const open = useSignal(taking.unsaved)
  // Sorted by `takenAt` downwards, so this is the latest record of the class, or undefined where
  // there is none. `useNews` then gets no time to compare with the answer.
  const newest = ClassOther.findOne({ type: 'Absence', classId: state.class }, { sort: { takenAt: -1 } })
  useNews(answer, ready, newest?.takenAt.getTime())

  // The button is for teachers and school admins, but the dialog's component is rendered whatever
  // the role and also while closed. So closing it doesn't unmount it, and a running load or submit
  // keeps its hooks.
  return (
    <>
      {(state.role === 'Teacher' || state.role === 'SchoolAdmin') && (
        <Button
          class="sm:justify-self-start"
          onClick={() => {
            open.value = true
          }}
        >
          {_('clsHomeTile_15', 'Take Attendance')}
        </Button>
      )}
      <EnterAttendance
        taking={taking}
        open={open.value}
        onClose={() => {
          open.value = false
        }}
      />
      <Shown of={answer}>
        {({ alist, hlist }) => (
          <>
            <Card title={_('clsAbsence_8', "Today's Attendance")}>
              <AttendanceEntries
                entries={alist}
                date={_('clsAbsence_9', 'Date')}
                empty={_('clsAbsence_15', 'No Attendance Taken Today')}
              />
            </Card>
            <Card title={_('clsAbsence_16', 'List of Students applied Today')}>
              <Table
                rows={hlist}
                empty={_('clsAbsence_23', 'No Student Applied for Leave Today')}
                columns={[
                  [_('clsAbsence_17', 'Id'), leave => leave.sid],
                  [_('clsAbsence_18', 'Name'), leave => leave.sname],
                  [_('clsAbsence_19', 'Note'), leave => leave.leaveNote],
                  [
                    <TwoLines key="start" of={[_('clsAbsence_20', 'Start'), _('clsAbsence_21', 'Date')]} />,
                    leave => lday(leave.leaveStartDate),
                  ],
                  [
                    <TwoLines key="end" of={[_('clsAbsence_22', 'End'), _('clsAbsence_21', 'Date')]} />,
                    leave => lday(leave.leaveEndDate),
                  ],
                ]}
              />
            </Card>
          </>
        )}
      </Shown>
    </>
  )
}

/**
 * A plain string is both value and label. 'Mix' is what gets sent where the list reads 'Classroom
 * & Online'.
 */
const classTypes = ['Classroom', 'Online', { value: 'Mix', label: 'Classroom & Online' }]

/** What the record says where nothing was chosen. */
const orNone = (choice: string | undefined) => choice ?? 'None'

/**
 * Replaced by a new object on each change, never altered in place: `load` tells by identity
 * whether the choice is still the one it asked for.
 */
interface Chosen {
  subject?: string
  classType?: string
  date?: Day
}

/** The sheet of one date: a page may stay open past midnight. */
interface DatedSheet extends AttendanceSheet {
  date: Day
}

/**
 * Goes from `{ chosen }` to `{ chosen, sheet }` when loaded, then gets `marked: true` with the
 * first tick, and is `{ chosen }` again once recorded.
 */
interface Taking {
  chosen: Chosen
  sheet?: DatedSheet
  /** Somebody has changed a mark. */
  marked?: boolean
}

const untouched: Taking = { chosen: {} }
/**
 * Kept under the class, so each class has its own marks. A loaded sheet alone doesn't count as
 * unsaved, only one with a changed mark: that is what opens the dialog again and makes `choose`
 * ask first.
 */
const useTaking = () => useKept(['attendance', state.class], untouched, ({ marked }) => !!marked)

/** The sheet to fill in. Its marks stay until they are recorded, also when it is closed or the page is left. */
function EnterAttendance({ taking, open, onClose }: { taking: Kept<Taking>; open: boolean; onClose: () => void }) {
  useSubscription('classes1', account.value ?? undefined)
  // Read once per render. The handlers and tasks below close over this `chosen`, which `load`
  // later compares with the current one.
  const { chosen, sheet } = taking.value
  const { subject, classType } = chosen
  // The sheet's date wins over the choice. With no date chosen, a sheet loaded on the 3rd is still
  // recorded for the 3rd when it is submitted after midnight, while `today()` already gives the
  // 4th.
  const date = sheet?.date ?? chosen.date ?? today()

  /** Another date or subject is another sheet: the marks and the warning about replacing a record were for this one. */
  const choose = async (change: Chosen) => {
    // Asks only if there are changed marks. When they may go, the new value is built from the
    // choice alone, and leaving out `sheet` and `marked` is what drops them. The class type
    // doesn't come through here: changing it keeps the sheet and its marks.
    const stays = taking.unsaved && !(await mayDiscard())
    // Set anew either way, so that the input shows what holds.
    taking.value = stays ? { ...taking.value } : { chosen: { ...chosen, ...change } }
  }
  // True means stop, with the reason already shown. Both tasks ask this before they call the
  // server, as the `max` of the input doesn't cover an empty or malformed date.
  const refused = () => {
    const problem = dayProblem(date)
    if (problem) toast.error(problem, 'Error!')
    return !!problem
  }

  const load = useTask(async () => {
    if (refused()) return false
    // A subject or class type that wasn't chosen goes out as 'None'. The date sent is the one
    // stored with the sheet below, so that both stay the same even if midnight passes during the
    // call.
    const found = await call('absCheck', state.sklweb!, state.class!, date, orNone(subject), orNone(classType))
    // Whoever has chosen something else by now doesn't get this one under its name.
    if (taking.value.chosen === chosen) taking.value = { chosen, sheet: { ...found, date } }
  })
  const submit = useTask(
    async () => {
      if (refused()) return false
      // Only the id and the marks of each line go out. Names and roll numbers are there for
      // display.
      const marks = sheet!.aList.map(({ _id, checked, checkedN }) => ({
        _id,
        checked,
        checkedN,
        checkedN1: '98.2',
        checkedN2: true,
      }))
      // The sheet is dropped and the dialog closed only after this has resolved. If it throws,
      // neither happens and the marks are still there for another try.
      await call('absRecord', state.sklweb!, state.class!, date, marks, orNone(subject), orNone(classType))
      // The choice stays, so the next sheet starts with the same subject, class type and date.
      // Without `marked` nothing counts as unsaved any more.
      taking.value = { chosen }
      onClose()
    },
    { name: 'absRecord', wait: 'Please wait for update to happen', done: 'Success ' },
  )

  // Has to come after all the hooks: returning earlier would change their number between a closed
  // and an open render.
  if (!open) return null
  // A class that isn't loaded yet, or has no subject list, leaves just the three fixed choices.
  const subjects = Classyear.findOne(state.class)?.subList?.map(each => each.subject) ?? []
  return (
    <Dialog
      title={_('clsAbsence_25', 'Enter Attendance')}
      onClose={onClose}
      light={!sheet}
      wide
      actions={
        <>
          <Button look="ghost" onClick={onClose}>
            {_('clsAbsence_42', 'Close')}
          </Button>
          {sheet ? (
            <Button busy={submit.busy} onClick={submit}>
              {_('clsAbsence_41', 'Submit')}
            </Button>
          ) : (
            <Button busy={load.busy} onClick={load}>
              {_('clsAbsence_31', 'Record Attendance')}
            </Button>
          )}
        </>
      }
    >
      <div class="grid gap-4 sm:grid-cols-3">
        <Choice
          label={_('clsAbsence_10', 'Subject')}
          placeholder={_('clsAbsence_27', 'Select')}
          options={[
            { value: 'All Day', label: _('clsAbsence_28', 'All Day') },
            { value: 'First Half', label: _('clsAbsence_29', 'First Half') },
            { value: 'Second Half', label: _('clsAbsence_30', 'Second Half') },
            ...subjects,
          ]}
          value={subject}
          onValue={value => choose({ subject: value })}
        />
        <Choice
          label="Class Type"
          placeholder={_('clsAbsence_27', 'Select')}
          options={classTypes}
          value={classType}
          onValue={value => (taking.value = { ...taking.value, chosen: { ...chosen, classType: value } })}
        />
        <TextField
          label={_('clsAbsence_26', 'Attendance Date')}
          type="date"
          max={today()}
          value={date}
          onValue={value => choose({ date: value })}
        />
      </div>
      {sheet && <Sheet sheet={sheet} onChange={next => (taking.value = { chosen, sheet: next, marked: !!next })} />}
    </Dialog>
  )
}

/**
 * Keeps no state of its own. Each change goes up as a whole sheet, and undefined means that the
 * sheet is given up, which also clears `marked`.
 */
function Sheet({ sheet, onChange }: { sheet: DatedSheet; onChange: (sheet: DatedSheet | undefined) => void }) {
  const box = (line: number, mark: 'checked' | 'checkedN', label: string) => (
    <Tick
      look={mark === 'checked' ? 'success' : 'primary'}
      label={`${label}: ${sheet.aList[line]!.studentName}`}
      checked={sheet.aList[line]![mark]}
      onValue={ticked =>
        onChange({ ...sheet, aList: sheet.aList.with(line, { ...sheet.aList[line]!, [mark]: ticked }) })
      }
    />
  )
  // The rows are `aList` itself, unsorted and unfiltered, because the boxes use the row's place to
  // find their line. Showing them in another order would tick the wrong student.
  return (
    <div class="mt-4 grid gap-3">
      {sheet.pCheck && (
        <div class="alert alert-warning alert-soft">
          <span class="grow">
            {_(
              'clsAbsence_32',
              'Attendance Record for this date is already present. If you submit again, the data will be overwritten.',
            )}
          </span>
          <Button look="soft" onClick={() => onChange(undefined)}>
            {_('clsAbsence_33', 'Reset')}
          </Button>
        </div>
      )}
      <Table
        rows={sheet.aList}
        keyOf={line => line._id}
        columns={[
          [
            <>
              {_('clsAbsence_34', 'ID')} - {_('clsAbsence_35', 'Roll')} {_('clsAbsence_36', 'No.')}
              <br />
              {_('clsAbsence_37', 'Name')}
            </>,
            line => (
              <>
                <small class="text-base-content/70">{[line.studentID, line.rollNo].filter(Boolean).join(' - ')}</small>
                <br />
                {line.studentName}
              </>
            ),
          ],
          [_('clsAbsence_38', 'Present'), (_line, place) => box(place, 'checked', _('clsAbsence_38', 'Present'))],
          [
            <TwoLines key="notified" of={[_('clsAbsence_39', 'Notified'), _('clsAbsence_40', 'Earlier')]} />,
            (_line, place) =>
              box(place, 'checkedN', `${_('clsAbsence_39', 'Notified')} ${_('clsAbsence_40', 'Earlier')}`),
          ],
        ]}
      />
    </div>
  )
}

function Analytics() {
  // The class is read when the report runs, not when the tab is drawn. An answer without `stat`
  // shows as no data, even if it has charts or entries.
  const report = useReport(() => call('clsAbs', state.class!))
  return (
    <>
      <Button class="sm:justify-self-start" onClick={report.run}>
        {_('clsAbsence_24', 'Show Analytics')}
      </Button>
      <ReportResult of={report}>
        {({ stat, charts, alist }) =>
          stat ? (
            <>
              {charts.map(({ title, data }) => (
                <Card key={title}>
                  <Chart id={title} of={data} />
                </Card>
              ))}
              <Card title={_('clsAbsence_2', 'Attendance History')}>
                <AttendanceEntries entries={alist} date={_('clsAbsence_21', 'Date')} />
              </Card>
            </>
          ) : (
            <NoData />
          )
        }
      </ReportResult>
    </>
  )
}
