/*
 * Shows the roll of one class beside its student meetings and lets the user set up another. The
 * page subscribes to the class and to its meetings, then reads both from the local caches on each
 * render. Students groups the cached meetings by student and derives a connect label for each row,
 * and MeetingLink colours each meeting by its standing. History and edits open in slide panels,
 * which get ids rather than records.
 */
import { CalendarPlus, Handshake } from 'lucide-preact'
import type { Classyear as ClassRecord, RollLine } from '../../../contract/classes/classyear.ts'
import { presentIn, presentOr } from '../../../contract/classes/stays.ts'
import { type StudentMeeting, StudentMeetingSchema } from '../../../contract/meetings/oneOnOne.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { groupBy } from '../../../contract/sums.ts'
import { withId } from '../../../contract/words.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { state } from '../../core/person/state.ts'
import { formatcls, ldate } from '../../core/school/helpers.ts'
import { Classyear, OneOnOne } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { Badge } from '../../kit/Badge.tsx'
import { Button } from '../../kit/Button.tsx'
import { Dot } from '../../kit/Dot.tsx'
import { FormButton } from '../../kit/form/FormDialog.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Arrived } from '../../kit/states.tsx'
import { Table } from '../../kit/Table.tsx'
import { appointment, useSetUp } from './forms.ts'
import { colours, connectOf, standingOf } from './standing.ts'

/** The meetings with each student of a class. */
export default function OneMain() {
  const classId = state.class
  const asked = [useSubscription('classesone', classId), useSubscription('oneononecls', state.school, classId)]
  const aClass = Classyear.findOne(classId)
  // The form stores the _id as studentIdKey, the same key by which Students groups the meetings;
  // the studentID in the label is only for reading. aClass can still be undefined here, before the
  // class has arrived.
  const choices = presentIn(aClass).map(each => ({
    value: each._id!,
    label: `${studentCalled(each)}(${each.studentID})`,
  }))
  return (
    <Page title={`${formatcls(classId)} - One on One Meetings`} icon={Handshake}>
      <FormButton
        {...useSetUp()}
        label="Setup a Meeting"
        icon={CalendarPlus}
        class="justify-self-start"
        schema={StudentMeetingSchema}
        fields={['studentIdKey', ...appointment]}
        looks={{ studentIdKey: { choices } }}
        stamp={{ classId, schoolId: state.school, status: 'Scheduled' }}
        save={meeting => OneOnOne.insert(meeting)}
      />
      <p class="flex flex-wrap gap-x-4 gap-y-1 text-sm">
        Meetings Color code legend:
        {Object.entries(colours).map(([name, colour]) => (
          <Dot key={name} colour={colour} name={name}>
            {name}
          </Dot>
        ))}
      </p>
      <Arrived of={asked}>{aClass && <Students of={aClass} />}</Arrived>
    </Page>
  )
}

/**
 * The keys must match the strings that connectOf returns, since the badge looks its tone up by
 * them.
 */
const tones = { 'Healthy Connect': 'good', 'No Recent Connect': 'waiting', 'No Connect': 'plain' } as const

function Students({ of }: { of: ClassRecord }) {
  const classId = of._id
  // Newest first. Nothing sorts the meetings again, so the order of the links in a row rests on
  // this query.
  const byStudent = groupBy(OneOnOne.find({ classId }, { sort: { startDtTime: -1 } }), each => each.studentIdKey)
  const rows = presentOr(of, each => byStudent.has(each._id!)).map(student => {
    // A student without meetings gets an empty list, which connectOf turns into 'No Connect' and a
    // plain badge. One whose only meeting was 70 days ago gets 'No Recent Connect' and the waiting
    // tone.
    const meetings = byStudent.get(student._id!) ?? []
    return { ...student, meetings, connect: connectOf(meetings) } as const
  })
  // The classId goes along because OneMainView asks for the student's meetings in this class only.
  const view = ({ _id, studentID, studentName }: RollLine) =>
    slidePanel.showPanel('oneMainView', { id: _id!, name: withId(studentName, studentID, 'Id:'), classId })
  return (
    <Card>
      <Table
        rows={rows}
        named={1}
        columns={[
          ['Student ID', row => row.studentID],
          ['Student Name', row => row.studentName],
          ['Status', ({ connect }) => <Badge tone={tones[connect]}>{connect}</Badge>],
          ['Meetings', row => row.meetings.map(meeting => <MeetingLink key={meeting._id} to={meeting} />)],
          [
            'Action',
            row => (
              <Button look="soft" class="sm:-my-1.5" onClick={() => view(row)}>
                View
              </Button>
            ),
          ],
        ]}
      />
    </Card>
  )
}

function MeetingLink({ to: meeting }: { to: StudentMeeting }) {
  // Judged against the clock at render time, so a link turns from 'To be done' to 'Meeting missed'
  // only when it is rendered again.
  const standing = standingOf(meeting)
  return (
    <Button
      look="ghost"
      class="printed px-2 sm:-my-1"
      onClick={() => slidePanel.showPanel('oneMainUpd', { id: meeting._id })}
    >
      <Dot colour={colours[standing]} name={standing}>
        {ldate(meeting.startDtTime)}
      </Dot>
    </Button>
  )
}
