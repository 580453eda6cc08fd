/*
 * Shows the full record of the employee in context, with ways to edit it and to take a new photo.
 * TeacherInfo subscribes to the record and to the awards, and hands the record to Sections once
 * the cache has it. The awards are kept apart from the record, so Sections reads them from a cache
 * of their own.
 */
import { Camera, IdCard, Pencil } from 'lucide-preact'
import type { Teacher as Employee } from '../../../contract/people/employee.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { state } from '../../core/person/state.ts'
import { Teacher, TeacherOther } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Button } from '../../kit/Button.tsx'
import { Details } from '../../kit/Details.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Photo } from '../../kit/Photo.tsx'
import { Missing } from '../../kit/states.tsx'
import { Awards } from '../Achievements.tsx'
import { UserIds } from '../UserIds.tsx'
import { EmployeeClasses, Profile } from './Sections.tsx'

/** All that is known of the employee in context. */
export default function TeacherInfo() {
  const asked = useSubscription('teacherSingle', state.employee)
  // Its state is not looked at: the page does not wait for the awards, and their card appears when
  // they come.
  useSubscription('awardsTeach', state.employee)
  const employee = Teacher.findOne(state.employee)
  // Made here but passed on only if there is an employee, so there is no edit button over an empty
  // page.
  const edit = (
    <Button look="soft" onClick={() => slidePanel.showPanel('teacherFormSelf')}>
      <Pencil size={16} /> Edit
    </Button>
  )
  // The first subscription decides what Missing shows as long as there is no record. The cache is
  // read without regard to asked.ready, so a record loaded elsewhere appears at once.
  return (
    <Page title={_('teacherInfo_1', 'Employee Info')} icon={IdCard} actions={employee && edit}>
      {employee ? <Sections of={employee} /> : <Missing of={asked} rows={6} />}
    </Page>
  )
}

function Sections({ of }: { of: Employee }) {
  // Awards are the messages of type 'Appreciation' about this employee, newest first. The panel
  // for colleagues takes them from tbadge in the record instead, so the two views draw on
  // different data.
  const awards = TeacherOther.find({ teacherId: of._id, msgType: 'Appreciation' }, { sort: { creationDate: -1 } })
  // Each message is reshaped into what Awards takes: the fields of its badge, with the message's
  // creationDate as awardDt. As awardDt comes after the spread, it replaces one the badge may
  // carry. With no awards the whole card is left out, heading included.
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
            <UserIds of={of.idWithAccess} />
          </div>
        </div>
      </Card>
      <EmployeeClasses of={of} />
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
