import { Camera, IdCard, Pencil, RefreshCw } from 'lucide-preact'
import type { Teacher as Employee, EmployeeAward } from '../../contract/people/employee.ts'
import { Teacher, TeacherOther } from '../core/caches.ts'
import { call } from '../core/connection.ts'
import { toast } from '../core/notices.ts'
import { slidePanel } from '../core/slidePanel.ts'
import { state } from '../core/state.ts'
import { useSubscription } from '../core/subscriptions.ts'
import { useTask } from '../core/tasks.ts'
import { _ } from '../core/texts/index.ts'
import { Button } from '../kit/Button.tsx'
import { Card, Page } from '../kit/Page.tsx'
import { Photo } from '../kit/Photo.tsx'
import { Loading, NoData } from '../kit/states.tsx'
import { Table } from '../kit/Table.tsx'
import { Awards, Details, pursuit, Texts } from './Details.tsx'

/** All that is known of the employee in context. */
export default function TeacherInfo() {
  const arrived = useSubscription('teacherSingle', state.teacher)
  useSubscription('awardsTeach', state.teacher)
  const employee = Teacher.findOne(state.teacher)
  const edit = (
    <Button look="soft" onClick={() => slidePanel.showPanel('teacherFormSelf')}>
      <Pencil size={16} /> Edit
    </Button>
  )
  return (
    <Page title={_('teacherInfo_1')} icon={IdCard} actions={employee && edit}>
      {employee ? <Sections of={employee} /> : arrived ? <NoData /> : <Loading rows={6} />}
    </Page>
  )
}

function Sections({ of }: { of: Employee }) {
  const awards = TeacherOther.find(
    { teacherId: of._id, msgType: 'Appreciation' },
    { sort: { creationDate: -1 } },
  ) as EmployeeAward[]
  return (
    <>
      <Card>
        <div class="flex flex-col gap-4 sm:flex-row-reverse sm:justify-between">
          <div class="flex items-center gap-3 sm:flex-col">
            <Photo of={of.picture_url?.src} name={of.teacherName} class="size-24 rounded-box text-2xl sm:size-37" />
            <Button look="soft" onClick={() => slidePanel.showPanel('teachPhoto')}>
              <Camera size={16} /> {_('teacherInfo_9')}
            </Button>
          </div>
          <div class="min-w-0">
            <h2 class="mb-3 font-semibold text-lg">{of.teacherName}</h2>
            <Details
              of={[
                [_('teacherInfo_2'), of.teacherID],
                [_('teacherInfo_3'), of.empID],
                [_('teacherInfo_4'), of.gender],
                [_('teacherInfo_5'), of.mailID],
                [_('teacherInfo_6'), of.mobileNo],
                [_('teacherInfo_7'), of.phoneNo],
                [_('teacherInfo_8'), of.designation],
              ]}
            />
          </div>
        </div>
      </Card>
      <Classes of={of} />
      <Profile of={of} />
      {awards.length > 0 && (
        <Card title={_('teacherInfo_28')}>
          <Awards
            of={awards.map(({ badge, creationDate }) => ({ ...badge, awardDt: creationDate }))}
            points={_('teacherInfo_29')}
            on={_('teacherInfo_30')}
          />
        </Card>
      )}
    </>
  )
}

function Classes({ of: { _id, teacherName, clsList = [] } }: { of: Employee }) {
  const refresh = useTask(
    async () => {
      await call('getTeachClassList', _id)
      toast.info('Refreshed', 'Info')
    },
    { failed: 'Some problem refreshing: ' },
  )
  return (
    <Card
      title={
        <span class="flex items-center justify-between gap-2">
          {_('teacherInfo_11')} {teacherName}
          <Button look="ghost" busy={refresh.busy} onClick={refresh}>
            {!refresh.busy && <RefreshCw size={16} />} {_('teacherInfo_12')}
          </Button>
        </span>
      }
    >
      <Table
        rows={clsList}
        empty={_('teacherInfo_20')}
        columns={[
          [_('teacherInfo_13'), each => each.cls],
          [_('teacherInfo_14'), each => each.year],
          [_('teacherInfo_15'), each => each.type],
          [_('teacherInfo_16'), each => each.role],
          [_('teacherInfo_17'), each => (each.status ? 'Active' : 'InActive')],
        ]}
      />
    </Card>
  )
}

const Profile = ({ of }: { of: Employee }) => (
  <Card>
    <Texts
      of={[
        [_('teacherInfo_21'), of.otherRole && `${_('teacherInfo_22')}: ${of.otherRole}`],
        [_('teacherInfo_23'), of.address],
        [_('teacherInfo_24'), of.aboutYou],
        [_('teacherInfo_25'), of.yourInterests],
        [_('schlTeacherInfo_25'), pursuit(of.tsportsActParticipate, of.tsportsTrain, of.tsportsPartof)],
        [_('schlTeacherInfo_26'), of.totherAchievements],
        [_('schlTeacherInfo_27'), pursuit(of.textraActParticipate, of.textraTrain, of.textraPartof)],
        [_('schlTeacherInfo_28'), of.tbodyAssociation],
        [_('teacherInfo_26'), of.yourClass],
      ]}
    />
  </Card>
)
