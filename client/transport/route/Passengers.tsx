/*
 * Lists who rides a route today, ordered by stop, with attendance, notes and the times of getting
 * on and off. The riders come from the route itself and their attendance from a separate answer,
 * gpsStd, joined by student id. The list therefore shows before the attendance is there, with
 * plain names and a line saying that it isn't known yet. Crew also get the buttons of PickAndDrop.
 */
import dayjs from 'dayjs'
import { useEffect } from 'preact/hooks'
import type { Classyear, RollLine } from '../../../contract/classes/classyear.ts'
import { presentOn } from '../../../contract/classes/stays.ts'
import { dayAt, today } from '../../../contract/days.ts'
import { groupBy } from '../../../contract/sums.ts'
import { stopOn } from '../../../contract/transport/busStops.ts'
import { crew } from '../../../contract/transport/roles.ts'
import { allowed } from '../../core/person/session.ts'
import { useAnswer } from '../../core/service/answers.ts'
import { connected } from '../../core/service/connection.ts'
import { _ } from '../../core/texts/index.ts'
import { Dot } from '../../kit/Dot.tsx'
import { Card } from '../../kit/Page.tsx'
import { type Column, Table } from '../../kit/Table.tsx'
import { useTicks } from '../clock.ts'
import { green, red } from '../colours.ts'
import { PickAndDrop } from '../pickUps/PickAndDrop.tsx'

/**
 * The keys are the values of present in the attendance answer. It is a function so that the texts
 * are looked up at each drawing and not once on loading.
 */
const presence = () => ({
  0: { colour: 'orange', name: _('gpsshow_28', 'Not taken') },
  1: { colour: green, name: _('gpsshow_29', 'Present') },
  2: { colour: red, name: _('gpsshow_30', 'Absent') },
})

/** Who rides today, whether they are in school, and when they got on and off. */
export function Passengers({ of }: { of: Classyear }) {
  const day = today()
  const attendance = useAnswer('gpsStd', of._id, day)
  // Empty until the answer has come, so each lookup below has to do with undefined.
  const states = new Map(attendance.value?.map(each => [each.id, each]))
  // Classes correct who came late or was sent home, while this page stays open from morning to afternoon.
  const ticks = useTicks(30)
  useEffect(() => {
    // Nothing is asked while ticks is 0 or the connection is down. As connected is among the
    // dependencies, a connection that returns asks at once instead of waiting for the next tick.
    if (ticks && connected.value) attendance.again()
  }, [ticks, connected.value])
  const marks = presence()
  // As the bus comes by. Who has no stop yet stands below.
  const byStop = groupBy(presentOn(of, day), line => stopOn(day, of, line), of.busStop)
  // The line of a student may still hold the time of an earlier day, which must not pass for
  // today's. A pick at a quarter to eight this morning gives "Pick: 07:45 am"; yesterday's gives
  // nothing.
  const timeToday = (label: string, at: Date | undefined) =>
    at && dayAt(at) === day && <b class="block whitespace-nowrap">{label + dayjs(at).format('hh:mm a')}</b>

  const name: Column<RollLine> = [
    `${_('gpsshow_22', 'Name')}/\u200bAttendance`,
    each => {
      const called = `${each.studentName} (${each.studentID})`
      // Once the answer is there, a student missing from it counts as 0, Not taken. Before that no
      // dot is drawn, since orange would claim something not yet known.
      return attendance.value ? <Dot {...marks[states.get(each._id!)?.present ?? 0]}>{called}</Dot> : called
    },
  ]
  const action: Column<RollLine> = [_('gpsshow_23', 'Action'), each => <PickAndDrop student={each} of={of} />]
  // Class and notes come from the attendance, stop and times from the route, so this column fills
  // in two steps.
  const more: Column<RollLine> = [
    _('gpsshow_24', 'Other Info'),
    each => (
      <>
        <div>{states.get(each._id!)?.class1}</div>
        {states.get(each._id!)?.notes.map(note => (
          <b key={note} class="block">
            {note}
          </b>
        ))}
        {stopOn(day, of, each) && <div>Stop: {stopOn(day, of, each)!.stopName}</div>}
        {timeToday('Pick: ', each.pick)}
        {timeToday('Drop: ', each.drop)}
      </>
    ),
  ]
  // The groups are laid end to end into one table, without headings between stops; the stop is
  // named in the last column. The legend uses the same marks as the dots, so the two can't drift
  // apart.
  return (
    <Card title={_('gpsshow_20', 'Bus passengers')}>
      <h3 class="mb-2 text-base-content/70 text-sm">
        {_('gpsshow_21', 'Student List')} · Working date is {day}
      </h3>
      {!attendance.value && <p class="mb-2">Who is in school or on leave isn’t known yet.</p>}
      <Table
        rows={[...byStop.values()].flat()}
        keyOf={each => each._id!}
        empty="This route has no passengers yet."
        columns={allowed(crew) ? [name, action, more] : [name, more]}
      />
      <p class="mt-3 flex flex-wrap gap-x-4 gap-y-1 text-sm">
        {_('gpsshow_27', 'Legend:')}
        {Object.values(marks).map(mark => (
          <Dot key={mark.name} {...mark}>
            {mark.name}
          </Dot>
        ))}
      </p>
    </Card>
  )
}
