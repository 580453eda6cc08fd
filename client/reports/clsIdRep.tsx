/*
 * Shows what goes on the students' identity cards, from a copy of the data kept on the device, and
 * downloads the cards as an Excel file. Loading fetches the data of the school and replaces the
 * stored copy; choosing a class then only filters that copy, without a call to the service. The
 * download does not use the copy: it gets a ticket and fetches the file from the server.
 */
import { IdCard as CardIcon, Pencil } from 'lucide-preact'
import { formatDay } from '../../contract/days.ts'
import { studentCalled } from '../../contract/people/names.ts'
import { allClasses } from '../../contract/reports/classChoice.ts'
import { type IdCard, type IdCards, idCardsAddress } from '../../contract/reports/idCards.ts'
import { slidePanel } from '../core/navigation/slidePanel.ts'
import { state } from '../core/person/state.ts'
import { ldatet } from '../core/school/helpers.ts'
import { rootAddress } from '../core/service/config.ts'
import { account, call } from '../core/service/connection.ts'
import { groundLData } from '../core/service/deviceStore.ts'
import { patiently, useReport } from '../core/work/reports.ts'
import { useTask } from '../core/work/tasks.ts'
import { Button, IconButton } from '../kit/Button.tsx'
import { Page } from '../kit/Page.tsx'
import { Pager, usePages } from '../kit/Pager.tsx'
import { Photo } from '../kit/Photo.tsx'
import { ReportButtons } from '../kit/report/ReportButtons.tsx'
import { saveFile } from '../kit/save.ts'
import { ToChoose } from '../kit/states.tsx'
import { Table } from '../kit/Table.tsx'
import { askClass } from './askClass.ts'

const kept = { type: 'dataId', cat: 'dataId' }
/**
 * The school is part of the query, so a copy loaded for another school counts as none.
 */
const stored = () => groundLData.findOne({ ...kept, school: state.school }) as Partial<IdCards> | undefined

async function load() {
  // Read before the wait, so that the copy is labelled with the school it was asked for, even if
  // the context changes meanwhile.
  const school = state.school!
  // The school is written last and so wins over a field of that name in the answer; stored depends
  // on it to find the copy.
  await groundLData.replace(kept, { ...kept, ...(await call('getDataId', school, null)), school })
}

/**
 * Takes the whole list for allClasses, otherwise each card whose clsIds contain the class. A
 * student with the ids a and b is therefore found under both. Without a copy the result has no
 * cards.
 */
async function pick(cls: string) {
  const { stdList = [] } = stored() ?? {}
  return { cls, cards: cls === allClasses ? stdList : stdList.filter(card => card.clsIds.includes(cls)) }
}

async function download() {
  // Both are fixed before the first wait, since the account is compared again at the end.
  const [by, school] = [account.value, state.school!]
  const ticket = await call('getDataIdTicket', school)
  // Each part is encoded on its own, so that a slash inside one cannot split the path: a/b becomes
  // a%2Fb.
  const path = idCardsAddress + [school, by!].map(encodeURIComponent).join('/')
  const answer = await fetch(new URL(`${path}?${new URLSearchParams({ ticket })}`, rootAddress()))
  // A fetch also resolves for an error status. Without this check the text of the error would be
  // saved as a spreadsheet.
  if (!answer.ok) throw new Error(await answer.text())
  const file = await answer.blob()
  // If another account is signed in by now, the file is dropped without a message.
  if (account.value === by) await saveFile('id-cards.xlsx', file)
}

/** What the students' identity cards will say, class by class, from a copy on the device. */
export default function ClsIdRep() {
  const loading = useReport(load, {
    wait: 'Please wait..Loading can take time',
    failed: patiently.failed,
    done: 'Loaded data',
  })
  const shown = useReport(pick, { kept: 'idCards' })
  const save = useTask(download)
  // With no copy there is no timestamp, which gives NA and the hint to load the data first.
  const { clsList = {}, timestamp } = stored() ?? {}

  async function choose() {
    // Cleared before asking, so the former class disappears even if the dialog is cancelled.
    shown.clear()
    const cls = await askClass(clsList)
    // Without a choice nothing runs. When no copy is loaded, the dialog has only its empty entry,
    // which askClass refuses.
    if (cls) await shown.run(cls)
  }

  return (
    <Page title="Class/Group Report for ID card Creation" icon={CardIcon} wide>
      <ReportButtons>
        <Button onClick={choose}>Class Student-list Report</Button>
        <Button look="soft" busy={loading.busy} onClick={() => loading.run()}>
          Load Data from Server
        </Button>
      </ReportButtons>
      <div class="text-sm">
        <p class="flex items-center gap-1">
          Download in Excel Format:{' '}
          <Button look="ghost" class="text-primary underline" busy={save.busy} onClick={save}>
            Download
          </Button>
        </p>
        <p>
          Last loaded at : <b class="mr-3">{timestamp ? ldatet(timestamp) : 'NA'}</b>{' '}
          <span class="inline-block">
            Class Shown: <b>{shown.value?.cls ?? 'NA'}</b>
          </span>
        </p>
      </div>
      {!timestamp && <ToChoose>Load the data from the server, then choose a class.</ToChoose>}
      {!!shown.value?.cards.length && <Students key={shown.value.cls} of={shown.value.cards} />}
    </Page>
  )
}

/** Each has a picture, and a whole school has thousands. */
const onAPage = 100

/**
 * Splits the cards into pages, so 250 of them make pages of 100, 100 and 50. The caller gives it
 * the class as key, so another class mounts it anew and starts its paging over.
 */
function Students({ of }: { of: IdCard[] }) {
  const shown = usePages(of, onAPage)
  // The panel wants the id of the record, not the studentId that is printed on the card.
  const edit = ({ id }: IdCard) => {
    slidePanel.showPanel('studentId', { student: id })
  }
  return (
    <>
      <Table
        rows={shown.rows}
        keyOf={({ id, clsIds }) => `${id} ${clsIds[0]}`}
        columns={[
          ['Picture', card => <Photo of={card.stdImage} name={card.studentName ?? ''} class="size-14 rounded-box" />],
          ['Details', card => <Printed of={card} />],
          [
            'Edit',
            card => <IconButton icon={Pencil} label={`Edit ${studentCalled(card)}`} onClick={() => edit(card)} />,
          ],
        ]}
      />
      <Pager of={shown} />
    </>
  )
}

/**
 * Joins with bare commas, so 1A and 1B give "1A,1B". An empty list joins to an empty string and
 * ends as NA, just like a missing one.
 */
const joined = (list: string[] | undefined) => list?.join() || 'NA'

const Printed = ({ of }: { of: IdCard }) => (
  <>
    <h2 class="font-semibold text-base">{of.studentName}</h2>
    <Line
      of={{
        'Student Id': of.studentId,
        'Admission No': of.admissionNo,
        DOB: formatDay(of.dob),
        BloodGroup: of.bg,
        Gender: of.gender,
        Classes: joined(of.classes),
        BusRoute: joined(of.busRoute),
      }}
    />
    <Line of={{ Address: of.address, Contact: of.gName, Phone: joined(of.tel) }} />
  </>
)

/**
 * Draws the pairs in the order in which they are written, with the label as key, so labels must
 * differ within a line. A missing value leaves its label with nothing after it.
 */
const Line = ({ of }: { of: Record<string, string | undefined> }) => (
  <p class="wrap-anywhere flex flex-wrap gap-x-4">
    {Object.entries(of).map(([label, value]) => (
      <span key={label}>
        <b class="font-semibold">{label}:</b> {value}
      </span>
    ))}
  </p>
)
