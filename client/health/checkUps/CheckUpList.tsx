/*
 * Shows the check-ups of a class as one card per student with a chip per check-up. The list reads
 * the class and its records from the cache, groups the records by student and matches them to the
 * students of the class. From a chip, staff can view the findings, open the side panel to change
 * them, delete the record, or switch whether student and parent see it. That switch goes through a
 * server call, while deletion goes through the cache collection.
 */
import { ExternalLink, Eye, EyeOff, Pencil, Plus } from 'lucide-preact'
import { presentOr } from '../../../contract/classes/stays.ts'
import { dayAt } from '../../../contract/days.ts'
import type { CheckUp } from '../../../contract/health/records.ts'
import { carers } from '../../../contract/health/roles.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { groupBy } from '../../../contract/sums.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { signing } from '../../core/person/own.ts'
import { allowed } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { Classyear, StudentOther } from '../../core/service/caches.ts'
import { account, call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { asking } from '../../core/work/actions.ts'
import { ActionButton, DeleteButton, FaceButton } from '../../kit/ActionButton.tsx'
import { Badge } from '../../kit/Badge.tsx'
import { IconButton } from '../../kit/Button.tsx'
import { RecordCard } from '../../kit/Cards.tsx'
import { DialogButton } from '../../kit/DialogButton.tsx'
import { Arrived, NoData } from '../../kit/states.tsx'
import { Named } from '../../kit/whose.tsx'
import { Findings } from './Findings.tsx'

/** The check-ups of the class in context, student by student. */
export function CheckUpList() {
  // Both subscriptions are needed before the cards make sense: the class gives the names and the
  // second gives the records. Arrived gets the two together.
  const asked = [
    useSubscription('classesone', state.class),
    useSubscription('clsstudentother', state.class, 'MedicalDiary'),
  ]
  // Newest first. The order is settled here, before grouping, and nothing further down sorts the
  // chips again.
  const all = StudentOther.find({ msgType: 'MedicalDiary', classId: state.class }, { sort: { creationDate: -1 } })
  // Students without a check-up have no entry in this map, so the lookup in their card gives
  // undefined and the "No records" text takes its place.
  const byStudent = groupBy(all, each => each.stdId)
  // The callback is true for a student with at least one check-up in this class, which gives
  // presentOr a second ground for listing someone besides being present.
  const students = presentOr(Classyear.findOne(state.class), each => byStudent.has(each.studentID))
  return (
    <Arrived of={asked}>
      {students.map(({ studentID, studentName }) => (
        <RecordCard key={studentID} title={`${studentCalled({ studentName, studentID })} - ${studentID}`}>
          <div class="grid grid-cols-[repeat(auto-fill,minmax(12.5rem,1fr))] gap-2">
            {byStudent.get(studentID)?.map(each => <Chip key={each._id} of={each} />) ?? (
              <i class="text-base-content/70">{_('clsMedicallist_4', 'No records')}</i>
            )}
          </div>
        </RecordCard>
      ))}
      {!students.length && <NoData>This class has no students.</NoData>}
    </Arrived>
  )
}

/**
 * Opens the panel without an id, because the new check-up takes its class from the shared state.
 */
export const AddCheckUp = () => (
  <FaceButton label={_('clsMedicallist_2', 'Add')} icon={Plus} onClick={() => slidePanel.showPanel('MedicalDetail')} />
)

/**
 * Named after what pressing the button does, not after the record's present state: a shown record
 * gets the hide entry and a hidden one the show entry.
 */
const switches = {
  show: {
    label: 'Show',
    icon: Eye,
    ask: asking.sure('This will show this record to Student/Parent'),
    // A function here, because the message ends with a text that is known only after the call;
    // hiding has a fixed message.
    done: (told: string) => `Record has been sent. ${told}`,
  },
  hide: {
    label: 'Hide',
    icon: EyeOff,
    ask: asking.sure('This will hide this record to Student/Parent'),
    done: 'Record has been updated.',
  },
}

/**
 * One check-up with its day, its visibility and its actions. Changing and deleting are offered to
 * those in the carers role and to the account that created the record; viewing and the show or
 * hide switch are offered regardless of that test.
 */
function Chip({ of }: { of: CheckUp }) {
  // A missing showHide counts as not shown. The flag picks the button's entry, and its opposite
  // goes to the server: for a hidden record the button says Show, sends carries the record's _id
  // and the call passes true. For a shown one, sends is empty and the call passes false.
  const { _id, showHide, creationDate } = of
  const edit = () => slidePanel.showPanel('MedicalDetailUpd', { id: _id })
  const day = creationDate && dayAt(creationDate)
  return (
    <Named name={[of.studentName, day].join(', ')} class="rounded-field border border-base-300 px-2 pt-2">
      <p class="flex items-center justify-between gap-1 whitespace-nowrap font-medium">
        {day}
        <Badge tone={showHide ? 'good' : 'plain'}>
          {showHide ? _('clsMedicallist_5', '(Shown)') : _('clsMedicallist_6', '(Not Shown)')}
        </Badge>
      </p>
      <div class="flex justify-between">
        <DialogButton label="View" icon={ExternalLink} bare title={_('MedicalShow_5', 'Medical Test Info')} light wide>
          {() => <Findings of={of} signed />}
        </DialogButton>
        {(allowed(carers) || of.creationUId === account.value) && (
          <>
            <IconButton icon={Pencil} label="Update" onClick={edit} />
            <DeleteButton bare run={() => StudentOther.remove(_id)} />
          </>
        )}
        <ActionButton
          bare
          {...switches[showHide ? 'hide' : 'show']}
          sends={showHide ? [] : [_id]}
          run={() => call('showMedicalRec', _id, ...signing(), !showHide)}
        />
      </div>
    </Named>
  )
}
