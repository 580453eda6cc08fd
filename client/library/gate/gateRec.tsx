/*
 * Shows today's entries at the gate, a tab for each kind of person, and below them the people of
 * earlier days who were let in and not signed out. Both tables read the cached register, split by
 * the day that `useRegister` gives, and share their columns. Adding and editing happen in slide
 * panels. To keep the page short, the tables start out cut or hidden, and a button opens them.
 */
import { useSignal } from '@preact/signals'
import { DoorOpen, Pencil, Plus } from 'lucide-preact'
import { type Day, formatDay } from '../../../contract/days.ts'
import { type GateEntry, type PersonKind, personKinds } from '../../../contract/library/gate.ts'
import { onPaper } from '../../core/device/paper.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { ldatet, ldatetime } from '../../core/school/helpers.ts'
import type { Asked } from '../../core/service/answers.ts'
import { GateRegister } from '../../core/service/caches.ts'
import { FaceButton } from '../../kit/ActionButton.tsx'
import { Button, IconButton } from '../../kit/Button.tsx'
import { useChosenTab } from '../../kit/chosenTab.ts'
import { Page } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'
import { type Column, Table } from '../../kit/Table.tsx'
import { Tabs } from '../../kit/Tabs.tsx'
import { RefreshLists } from '../RefreshLists.tsx'
import { useRegister } from './register.ts'

/** Who has come in today. */
export default function GateRec() {
  // Only the setter is needed here. The panel for adding gets it as `onEntered`, so that it can
  // bring up the tab of the person just entered.
  const [, showTab] = useChosenTab([...personKinds])
  const actions = (
    <>
      <FaceButton label="Add" icon={Plus} onClick={() => slidePanel.showPanel('gateRecAdd', { onEntered: showTab })} />
      <RefreshLists label="Refresh" />
    </>
  )
  return (
    <Page title="Entry Gate Register" icon={DoorOpen} wide actions={actions}>
      <Tabs tabs={personKinds.map(person => [person, () => <Register person={person} />])} />
    </Page>
  )
}

const visit: Column<GateEntry>[] = [
  ['Name, Purpose of visit', entry => entry.desc],
  ['Meeting with', entry => entry.tomeet],
  ['Contact Number', entry => entry.contact],
]

/**
 * The columns in which the kinds differ. Being a full record over `PersonKind`, it fails to
 * compile when a kind is added without its columns.
 */
const who: Record<PersonKind, Column<GateEntry>[]> = {
  Student: [
    ['Student ID', entry => entry.studentID],
    ['Student Name', entry => entry.studentName],
  ],
  Staff: [
    ['Staff ID', entry => entry.staffID],
    ['Staff Name', entry => entry.teacherName],
  ],
  Parent: [['Parent of', entry => entry.studentName], ...visit],
  Others: visit,
}

/**
 * Only the id is handed over, not the entry itself.
 */
const edit = ({ _id }: GateEntry) => slidePanel.showPanel('gateRecDetailUpd', { id: _id })

/**
 * A function because the middle columns depend on the kind; the rest is the same for today's table
 * and for the one of earlier days.
 */
const columnsOf = (person: PersonKind): Column<GateEntry>[] => [
  ['Gate No.', entry => entry.gateNo],
  ...who[person],
  ['Date', entry => <span class="whitespace-nowrap">{formatDay(entry.regDate)}</span>],
  ['Time', entry => <span class="whitespace-nowrap">{ldatetime(entry.creationDate)}</span>],
  ['Allowed', entry => entry.allowedInside],
  ['Comment', entry => entry.action],
  ['Left At', entry => ldatet(entry.leftAt)],
  ['Edit', entry => <IconButton icon={Pencil} label="Edit" onClick={() => edit(entry)} />],
]

/**
 * Both tables get the same `day`: one takes entries of exactly that day, the other those before
 * it, so no entry shows in both.
 */
function Register({ person }: { person: PersonKind }) {
  const { day, asked } = useRegister()
  return (
    <>
      <Entries person={person} day={day} asked={asked} />
      <Overnight person={person} day={day} />
    </>
  )
}

interface Props {
  person: PersonKind
  day: Day
}

/**
 * How many of today's entries a tab shows before the rest are asked for.
 */
const atFirst = 10

function Entries({ person, day, asked }: Props & { asked: Asked }) {
  // Made before the early return below, because hooks have to run in the same order on each
  // render.
  const showsAll = useSignal(false)
  const all = GateRegister.find({ person, regDate: day }, { sort: { creationDate: -1 } })
  // The newest come first, so the cut leaves out the oldest. Of 14 entries 10 show, with a button
  // for all 14; of exactly 10 nothing is cut, and there is no button. Paper can't be pressed, so a
  // printout has them all.
  const rows = showsAll.value || onPaper.value ? all : all.slice(0, atFirst)
  if (!all.length) return <Missing of={asked}>There is no entry today.</Missing>
  return (
    <>
      <h2 class="sr-only">{person}</h2>
      <Table columns={columnsOf(person)} rows={rows} keyOf={entry => entry._id} />
      {rows.length < all.length && (
        <Button look="soft" class="justify-self-center" onClick={() => (showsAll.value = true)}>
          Show all {all.length} of today
        </Button>
      )}
    </>
  )
}

/** Who stays past midnight still has to be signed out. Most have only left unnoted, so they show on request. */
function Overnight({ person, day }: Props) {
  const shown = useSignal(false)
  // Those who weren't let in have nothing to be signed out of, so they are left out. `$lt` relies
  // on days that sort in the order of time. Once a leaving time reaches the cache, the row no
  // longer matches.
  const rows = GateRegister.find(
    { person, regDate: { $lt: day }, allowedInside: 'Yes', leftAt: null },
    { sort: { creationDate: -1 } },
  )
  // With nobody left over, neither a heading nor a button appears, so the tab ends with today's
  // entries.
  if (!rows.length) return null
  return shown.value ? (
    <>
      <h2 class="font-semibold">Not signed out on earlier days</h2>
      <Table columns={columnsOf(person)} rows={rows} keyOf={entry => entry._id} />
    </>
  ) : (
    <Button look="ghost" class="justify-self-center" onClick={() => (shown.value = true)}>
      Show {rows.length} of earlier days not signed out
    </Button>
  )
}
