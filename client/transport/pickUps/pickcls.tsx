/*
 * Lists the students of the class in context with their usual way, the buttons for recording a
 * coming or going, and what is recorded for today. Pickcls subscribes to the class, its students
 * and the day's passages, and draws Roll only once a class is found. Roll joins the three by
 * student id, out of the caches. The day is taken once in Pickcls and handed down, so that the
 * subscription and the table speak of the same one.
 */
import { CarFront, Plus } from 'lucide-preact'
import type { Classyear as Class, RollLine } from '../../../contract/classes/classyear.ts'
import { presentOn } from '../../../contract/classes/stays.ts'
import { withYear } from '../../../contract/classes/years.ts'
import { type Day, today } from '../../../contract/days.ts'
import { isOfKind } from '../../../contract/kind.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import { isComing, Passages, UsualWay, usualWaysOf } from '../../../contract/transport/pickUps.ts'
import { state } from '../../core/person/state.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { Classyear, Student, StudentAbs } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { FormButton } from '../../kit/form/FormDialog.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Arrived, NoData } from '../../kit/states.tsx'
import { Table, TwoLines } from '../../kit/Table.tsx'
import { PickAndDrop } from './PickAndDrop.tsx'

/** How the students of the class in context came and went today. */
export default function Pickcls() {
  const day = today()
  const asked = [
    useSubscription('classesone', state.class),
    useSubscription('studentsbasic', state.class),
    useSubscription('clspickdrop', state.class, day),
  ]
  const aClass = Classyear.findOne(state.class)
  return (
    <Page title="Pick up and Drop Entry for the Class" icon={CarFront} about={formatcls(state.class)} wide>
      <Arrived of={asked}>
        {aClass ? <Roll key={aClass._id} of={aClass} day={day} /> : <NoData>No class is chosen.</NoData>}
      </Arrived>
    </Page>
  )
}

/** Bus routes come before what the class has noted. */
function usualWay({ _id, pickDropType }: RollLine) {
  // A student who is not in the cache, or has no classes there, counts as having no routes.
  const routes = Student.findOne(_id)?.currClasses?.filter(each => each.type === 'BusRoute') ?? []
  // Two routes are joined by a comma. With none the joined text is empty, and so the way noted on
  // the class's own line shows instead.
  return routes.map(route => withYear(route.classDescription ?? '', route, routes)).join(',') || pickDropType
}

function Roll({ of, day }: { of: Class; day: Day }) {
  // Being on the roll today is not enough: the student's own record must be in the cache with a
  // truthy status. Until that record has come, the student is missing from both the table and the
  // choices.
  const students = presentOn(of, day).filter(each => Student.findOne(each._id)?.status)
  // Comings go before goings. For a coming against a going the difference is 0 - 1 = -1, which
  // puts the coming first; two of a kind give 0 and keep their order by createdDt, as the sort is
  // stable.
  const passages = StudentAbs.find({ recordDt: day }, { sort: { createdDt: 1 } })
    .filter(each => isOfKind(Passages, each))
    .sort((one, other) => Number(isComing(other)) - Number(isComing(one)))
  const todayOf = ({ _id }: RollLine) =>
    passages.filter(each => each.studentId === _id).map(each => <div key={each._id}>{each.info}</div>)
  // The value is the record's _id, while the label shows the studentID, the number people see. The
  // form's field is named studentID but carries the _id, and usualWaysOf gets it as such.
  const choices = students.map(each => ({ value: each._id!, label: `${each.studentID} ${studentCalled(each)}` }))
  return (
    <>
      <FormButton
        look="soft"
        class="justify-self-start"
        icon={Plus}
        label="Add Pick Drop Type for Student"
        title="Add Pick and Drop Type for Student"
        schema={UsualWay}
        looks={{ studentID: { input: 'select', choices } }}
        stamp={{ schoolID: state.school, class1: of._id }}
        save={way => call('insertTransToStudentInClass', way, { ways: usualWaysOf(of, way.studentID) })}
        submit="Update"
        stays
      />
      <Card>
        <Table
          rows={students}
          keyOf={each => each._id!}
          empty="This class has no students."
          columns={[
            ['Name', each => `${studentCalled(each)} (${each.studentID})`],
            [<TwoLines of={['Pick & Drop', 'Type']} />, usualWay],
            ['Action', each => <PickAndDrop student={each} of={of} />],
            ['Pick/Drop', todayOf],
          ]}
        />
      </Card>
    </>
  )
}
