/*
 * Draws two cards about an employee, one with the classes and groups and one with free-text
 * details. Both work from the record handed in and subscribe to nothing, so the page around them
 * must load the employee and pass the current record. The only request made from here is the
 * refresh of the class list.
 */
import { RefreshCw } from 'lucide-preact'
import type { Teacher as Employee } from '../../../contract/people/employee.ts'
import { call } from '../../core/service/connection.ts'
import { _ } from '../../core/texts/index.ts'
import { toast } from '../../core/work/notices.ts'
import { useTask } from '../../core/work/tasks.ts'
import { Button } from '../../kit/Button.tsx'
import { Texts } from '../../kit/Details.tsx'
import { Card } from '../../kit/Page.tsx'
import { Table } from '../../kit/Table.tsx'
import { activity } from '../Achievements.tsx'

// What an employee's page and the panel for colleagues have in common

export function EmployeeClasses({ of: { _id, teacherName, clsList = [] } }: { of: Employee }) {
  // Runs as a task, so that the button can show it as busy and a failure is reported with the text
  // below.
  const refresh = useTask(
    async () => {
      // The answer is not used: the table keeps showing clsList of the record passed in, and
      // changes only when the parent hands over a newer one. The notice waits for the call, so a
      // failed refresh never says 'Refreshed'.
      await call('getTeachClassList', _id)
      toast.info('Refreshed', 'Info')
    },
    { failed: 'Some problem refreshing: ' },
  )
  // An employee without clsList gets an empty list by default, which leads to the text for no
  // classes. The icon gives way while the button is busy.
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
 * Each entry pairs a heading with its text. The category is put together only if otherRole is
 * filled, since the template would otherwise print 'undefined' after the label. The two activity
 * entries each condense three fields, on taking part, training and membership, into one text.
 */
export const Profile = ({ of }: { of: Employee }) => (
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
        [_('schlTeacherInfo_25', 'Sports'), activity(of.tsportsActParticipate, of.tsportsTrain, of.tsportsPartof)],
        [_('schlTeacherInfo_26', 'Achievements-Academic or Non-Academic outside of School'), of.totherAchievements],
        [
          _('schlTeacherInfo_27', 'Extra-Curricular'),
          activity(of.textraActParticipate, of.textraTrain, of.textraPartof),
        ],
        [_('schlTeacherInfo_28', 'Professional Body Association'), of.tbodyAssociation],
        [_('teacherInfo_26', 'What you do'), of.yourClass],
      ]}
    />
  </Card>
)
