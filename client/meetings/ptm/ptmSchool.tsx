/*
 * Lists the school's parent-teacher meetings from the cache and offers the steps that take one
 * from creation to its report. Adding and editing open slide panels, deleting goes through the
 * cache, and preparing and showing are server calls made after a confirmation. The showHide flag
 * ties this screen to the staff's list, which takes only meetings where it is true.
 */
import { ChartColumn, Eye, EyeOff, ListChecks, Pencil, Plus, Users } from 'lucide-preact'
import { formatDay } from '../../../contract/days.ts'
import type { SchoolPtmMeeting } from '../../../contract/meetings/ptm.ts'
import { linkTo } from '../../core/navigation/addresses.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { signing } from '../../core/person/own.ts'
import { state } from '../../core/person/state.ts'
import { shows } from '../../core/school/features.ts'
import { SchoolPtm } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { asking } from '../../core/work/actions.ts'
import { ActionButton, DeleteButton, FaceButton } from '../../kit/ActionButton.tsx'
import { Badge } from '../../kit/Badge.tsx'
import { Cards, RecordCard } from '../../kit/Cards.tsx'
import { Details } from '../../kit/Details.tsx'
import { Page } from '../../kit/Page.tsx'

/** Where the management creates parent-teacher meetings, prepares them and opens them to the staff. */
export default function PtmSchool() {
  const asked = useSubscription('ptmSchoolList')
  // The collection holds the meetings as 'Main' and the students' attendance as 'Student'. Without
  // recType the attendance records would turn up here as meetings. The latest start comes first.
  const meetings = SchoolPtm.find({ schoolID: state.school, recType: 'Main' }, { sort: { startDate: -1 } })
  const add = (
    <FaceButton label={_('ptmSchool_2', 'Add')} icon={Plus} onClick={() => slidePanel.showPanel('ptmSchoolIns')} />
  )
  // The note depends on the school option alone, not on a meeting's showHide, so a meeting can
  // bear the badge 'Shown' while the note says that the staff don't find it.
  return (
    <Page title={_('ptmSchool_1', 'School PTM Tracking')} icon={Users} actions={add}>
      {!shows('parentMeetings') && (
        <p class="alert alert-info alert-soft" role="note">
          The staff don’t find PTMs while “Show PTM link to Staff” is off in the School Options.
        </p>
      )}
      <h2 class="font-semibold">{_('ptmSchool_3', 'List of PTMs')}</h2>
      <Cards of={meetings} asked={asked}>
        {meeting => (
          <RecordCard title={meeting.desc} actions={<Actions of={meeting} />}>
            <Details
              of={[
                [_('ptmSchool_4', 'Start Dt'), formatDay(meeting.startDate)],
                [_('ptmSchool_13', 'End Dt'), formatDay(meeting.endDate)],
                [
                  _('ptmSchool_5', 'Status'),
                  <Badge tone={meeting.showHide ? 'good' : 'plain'}>
                    {meeting.showHide ? _('ptmSchool_6', 'Shown') : _('ptmSchool_7', 'Not Shown')}
                  </Badge>,
                ],
              ]}
            />
          </RecordCard>
        )}
      </Cards>
    </Page>
  )
}

/**
 * Asked before prepareSklPtm is called. Actions itself doesn't check whether the class list was
 * recreated or the meeting prepared before, so this text is what tells the user about the order.
 */
const preparing =
  'This will prepare the records for taking Feedback. Should be done once. If submitted again will update new records. Also make sure you run Recreate Student Class List Job before submitting prepare.'

/**
 * The current showHide picks the icon, the question and the message of the toggle, and its
 * opposite is what gets sent. With showHide true the question speaks of hiding, false goes to
 * showSklPtm and the message says hidden. The flag must stay the last argument, after the values
 * spread from signing(). The meeting's id is listed in sends only when it is about to be shown.
 */
function Actions({ of: { _id, showHide } }: { of: SchoolPtmMeeting }) {
  // Only the id is passed; PtmSchoolUpd looks the record up in the same cache.
  const edit = () => slidePanel.showPanel('ptmSchoolUpd', { id: _id })
  return (
    <>
      <FaceButton label={_('ptmSchool_8', 'Edit')} icon={Pencil} look="ghost" onClick={edit} />
      <DeleteButton label={_('ptmSchool_9', 'Delete')} run={() => SchoolPtm.remove(_id)} />
      <ActionButton
        label={_('ptmSchool_10', 'Prepare')}
        icon={ListChecks}
        look="ghost"
        ask={asking.sure(preparing)}
        run={() => call('prepareSklPtm', _id)}
        done="Record has been sent."
      />
      <ActionButton
        label={_('ptmSchool_11', 'Show')}
        icon={showHide ? EyeOff : Eye}
        look="ghost"
        sends={showHide ? [] : [_id]}
        ask={asking.sure(showHide ? 'This will hide the PTM for inputs' : 'This will make the PTM Active')}
        run={() => call('showSklPtm', _id, ...signing(), !showHide)}
        done={showHide ? 'PTM is now hidden' : 'PTM is now shown'}
      />
      <a class="btn btn-ghost" href={linkTo('/ptmschoolrep/:id', _id)}>
        <ChartColumn size={18} /> {_('ptmSchool_12', 'Report')}
      </a>
    </>
  )
}
