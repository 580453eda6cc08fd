/*
 * Shows an employee's record, classes, profile and awards. `TeacherInfo` subscribes to the record
 * and the awards of the employee in `state.teacher`, then reads the record from the cache and
 * hands it down to `Sections`, which divides it among the cards. Editing and taking a photo happen
 * in slide panels, which get no arguments here. The only direct call to the service is the refresh
 * of the class list.
 */
import { Camera, IdCard, Pencil, RefreshCw } from 'lucide-preact'
import type { Teacher as Employee } from '../../contract/people/employee.ts'
import { Teacher, TeacherOther } from '../core/caches.ts'
import { call } from '../core/connection.ts'
import { toast } from '../core/notices.ts'
import { slidePanel } from '../core/slidePanel.ts'
import { state } from '../core/state.ts'
import { useSubscription } from '../core/subscriptions.ts'
import { useTask } from '../core/tasks.ts'
import { _ } from '../core/texts/index.ts'
import { Button } from '../kit/Button.tsx'
import { Details, Texts } from '../kit/Details.tsx'
import { Card, Page } from '../kit/Page.tsx'
import { Photo } from '../kit/Photo.tsx'
import { Missing } from '../kit/states.tsx'
import { Table } from '../kit/Table.tsx'
import { Awards, pursuit } from './Achievements.tsx'

/** All that is known of the employee in context. */
export default function TeacherInfo() {
  // Kept for `Missing`, which stands in for the page while the cache has no such record. The
  // subscription to the awards below isn't kept, as the page shows nothing about its progress.
  const asked = useSubscription('teacherSingle', state.teacher)
  useSubscription('awardsTeach', state.teacher)
  const employee = Teacher.findOne(state.teacher)
  // Built before the record is known, but used only with `employee &&`, so there is no Edit button
  // without someone to edit.
  const edit = (
    <Button look="soft" onClick={() => slidePanel.showPanel('teacherFormSelf')}>
      <Pencil size={16} /> Edit
    </Button>
  )
  // `Sections` is mounted only once a record exists, so it and the components below it can read
  // fields such as `_id` without checking for a missing employee.
  return (
    <Page title={_('teacherInfo_1', 'Employee Info')} icon={IdCard} actions={employee && edit}>
      {employee ? <Sections of={employee} /> : <Missing of={asked} rows={6} />}
    </Page>
  )
}

function Sections({ of }: { of: Employee }) {
  // Only entries of type 'Appreciation' count as awards, newest first. With none, the whole card
  // is left out rather than shown empty.
  const awards = TeacherOther.find({ teacherId: of._id, msgType: 'Appreciation' }, { sort: { creationDate: -1 } })
  // `awardDt` is set after the badge is spread, so the date of the award wins over a date of that
  // name on the badge itself.
  return (
    <>
      <Card>
        <div class="flex flex-col gap-4 sm:flex-row-reverse sm:justify-between">
          <div class="flex items-center gap-3 sm:flex-col">
            <Photo of={of.picture_url?.src} name={of.teacherName} class="size-24 rounded-box text-2xl sm:size-37" />
            <Button look="soft" onClick={() => slidePanel.showPanel('teachPhoto')}>
              <Camera size={16} /> {_('teacherInfo_9', 'Take photo')}
            </Button>
          </div>
          <div class="min-w-0">
            <h2 class="mb-3 font-semibold text-lg">{of.teacherName}</h2>
            <Details
              of={[
                [_('teacherInfo_2', 'Employee Id'), of.teacherID],
                [_('teacherInfo_3', 'Alternate Id'), of.empID],
                [_('teacherInfo_4', 'Gender'), of.gender],
                [_('teacherInfo_5', 'Mail Id'), of.mailID],
                [_('teacherInfo_6', 'Mobile No'), of.mobileNo],
                [_('teacherInfo_7', 'Phone No'), of.phoneNo],
                [_('teacherInfo_8', 'Designation'), of.designation],
              ]}
            />
          </div>
        </div>
      </Card>
      <Classes of={of} />
      <Profile of={of} />
      {awards.length > 0 && (
        <Card title={_('teacherInfo_28', 'All Awards & Badges')}>
          <Awards
            of={awards.map(({ badge, creationDate }) => ({ ...badge, awardDt: creationDate }))}
            points={_('teacherInfo_29', 'Points')}
            on={_('teacherInfo_30', 'Awarded on')}
          />
        </Card>
      )}
    </>
  )
}

/**
 * The default covers only an undefined `clsList`, as for a record without classes; the table then
 * shows its empty text.
 */
function Classes({ of: { _id, teacherName, clsList = [] } }: { of: Employee }) {
  // The task holds the `busy` state, which the button uses to show that work is under way and to
  // drop its own icon meanwhile.
  const refresh = useTask(
    async () => {
      // The answer isn't used. The rows come from `clsList` on the employee's record, so the table
      // changes when that record does, and the notice tells only that the call came back.
      await call('getTeachClassList', _id)
      toast.info('Refreshed', 'Info')
    },
    { failed: 'Some problem refreshing: ' },
  )
  // The heading carries both the employee's name and the refresh button. In the last column a
  // truthy `status` reads as 'Active' and everything else as 'InActive'.
  return (
    <Card
      title={
        <span class="flex items-center justify-between gap-2">
          {_('teacherInfo_11', 'Classes and Groups of')} {teacherName}
          <Button look="ghost" busy={refresh.busy} onClick={refresh}>
            {!refresh.busy && <RefreshCw size={16} />} {_('teacherInfo_12', 'Refresh')}
          </Button>
        </span>
      }
    >
      <Table
        rows={clsList}
        empty={_('teacherInfo_20', 'Not associated with any class or group.')}
        columns={[
          [_('teacherInfo_13', 'Group/Class'), each => each.cls],
          [_('teacherInfo_14', 'Year'), each => each.year],
          [_('teacherInfo_15', 'Type'), each => each.type],
          [_('teacherInfo_16', 'Role'), each => each.role],
          [_('teacherInfo_17', 'Class Status'), each => (each.status ? 'Active' : 'InActive')],
        ]}
      />
    </Card>
  )
}

/**
 * Pairs of a heading and its text. The employee category is joined to its own label only when
 * `otherRole` is filled, so no label stands alone. Sports and extra-curricular activities each
 * merge three fields through `pursuit`; mind the order of its arguments, which is taking part,
 * training, then membership.
 */
const Profile = ({ of }: { of: Employee }) => (
  <Card>
    <Texts
      of={[
        [
          _('teacherInfo_21', 'Other Details'),
          of.otherRole && `${_('teacherInfo_22', 'Employee Category')}: ${of.otherRole}`,
        ],
        [_('teacherInfo_23', 'Address'), of.address],
        [_('teacherInfo_24', 'About'), of.aboutYou],
        [_('teacherInfo_25', 'Interested Area'), of.yourInterests],
        [_('schlTeacherInfo_25', 'Sports'), pursuit(of.tsportsActParticipate, of.tsportsTrain, of.tsportsPartof)],
        [_('schlTeacherInfo_26', 'Achievements-Academic or Non-Academic outside of School'), of.totherAchievements],
        [
          _('schlTeacherInfo_27', 'Extra-Curricular'),
          pursuit(of.textraActParticipate, of.textraTrain, of.textraPartof),
        ],
        [_('schlTeacherInfo_28', 'Professional Body Association'), of.tbodyAssociation],
        [_('teacherInfo_26', 'What you do'), of.yourClass],
      ]}
    />
  </Card>
)
