/*
 * Shows the class in context in three tabs: students, staff, and the class itself. useClass()
 * supplies the record along with the state of its subscription, which Missing takes while there is
 * no record. About puts the third tab together from that record, except for the gender numbers,
 * which Genders asks for by the class id.
 */
import { Info } from 'lucide-preact'
import type { Classyear } from '../../contract/classes/classyear.ts'
import { roleIn } from '../../contract/classes/names.ts'
import { servingIn, teacherOf } from '../../contract/classes/stays.ts'
import { useClass } from '../core/school/classInContext.ts'
import { useAnswer } from '../core/service/answers.ts'
import { _ } from '../core/texts/index.ts'
import { Chart } from '../kit/charts/Chart.tsx'
import { Card, Page } from '../kit/Page.tsx'
import { Missing, Shown } from '../kit/states.tsx'
import { Table } from '../kit/Table.tsx'
import { Tabs } from '../kit/Tabs.tsx'
import { ClassStaff, ClassStudents } from '../people/index.ts'
import { ClassCard } from './ClassCard.tsx'
import { ClsFeeInfo } from './ClsFeeInfo.tsx'

/** The class in context: who is in it, who works with it, and what it is. */
export default function ClsInfo() {
  // The tabs get functions, not finished elements, so Tabs decides when a pane is built. A class
  // without a kind leaves that part of the third label empty instead of printing "undefined".
  const { asked, of, heading } = useClass()
  return (
    <Page title={`${heading} ${_('clsInfo_0', 'Information')}`} icon={Info}>
      {of ? (
        <Tabs
          tabs={[
            [_('clsInfo_17', 'Students'), () => <ClassStudents />],
            [_('clsInfo_18', 'Staff/Teachers'), () => <ClassStaff />],
            [`${of.typeOfClass ?? ''} ${_('clsInfo_19', 'Info')}`, () => <About of={of} />],
          ]}
        />
      ) : (
        <Missing of={asked} />
      )}
    </Page>
  )
}

/**
 * The kind picks the last part: a 'BusRoute' gets its stops, a 'Main' class its teachers and
 * subjects, and another kind, such as 'Sport', ends with the fees.
 */
const About = ({ of }: { of: Classyear }) => (
  <>
    <ClassCard
      of={of}
      more={[
        [_('clsInfo_6', 'Max Seats'), of.maxSeats],
        [_('clsInfo_7', 'Filled Seats'), of.currFilledSeat],
      ]}
    >
      <Genders of={of._id} />
    </ClassCard>
    <ClsFeeInfo of={of} />
    {of.typeOfClass === 'BusRoute' && <Stops of={of} />}
    {of.typeOfClass === 'Main' && <Teaching of={of} />}
  </>
)

/**
 * A component of its own, so that a slow or failing answer affects this part and not the rest of
 * the card. When show is false the counts still appear, marked as an error, but the chart is left
 * out. Comparing other with 0 also matters for the output: a bare 0 before && would be printed.
 */
const Genders = ({ of }: { of: string }) => (
  <Shown of={useAnswer('getGenderRatio', of)}>
    {({ show, gender, graph1 }) => (
      <>
        <p class="mt-4 mb-2 text-sm">
          {_('clsInfo_8', 'Gender Distribution')}: {!show && '( Error! ) '}
          {_('clsInfo_9', 'Male')}:<b>{gender.male}</b> {_('clsInfo_10', 'Female')}:<b>{gender.female}</b>
          {gender.other > 0 && (
            <>
              {' '}
              Other:<b>{gender.other}</b>
            </>
          )}
        </p>
        {show && <Chart of={graph1} id="GenderRatio" />}
      </>
    )}
  </Shown>
)

/**
 * A route whose record has no busStop field is treated like one with an empty list, so Table gets
 * an array and shows its words for no stops.
 */
const Stops = ({ of: { busStop = [] } }: { of: Classyear }) => (
  <Card title="Route Information">
    <Table
      rows={busStop}
      empty="This route has no stops yet."
      columns={[
        ['Stop Name', stop => stop.stopName],
        ['Pick Up time', stop => stop.pickUp],
        ['Drop time', stop => stop.drop],
        ['Fee', stop => stop.chrg],
      ]}
    />
  </Card>
)

/**
 * Both tables rest on the same classTeacher list: servingIn() picks the rows of the first from it,
 * and teacherOf() finds in it the teacher of each subject. Only entries of subList with
 * assessmentType 'test' count as subjects here. A subject for which no teacher is found keeps its
 * row, with nothing in the second column.
 */
const Teaching = ({ of: { classTeacher, validStDt, subList = [] } }: { of: Classyear }) => (
  <>
    <Card title={_('clsInfo_11', 'Teacher and Support Staff for class')}>
      <Table
        rows={servingIn({ classTeacher })}
        empty="Nobody works with this class yet."
        columns={[
          [_('clsInfo_13', 'Teacher Name'), each => each.teacherName],
          [_('clsInfo_14', 'Role'), each => roleIn({ validStDt }, each)],
        ]}
      />
    </Card>
    <Card title={_('clsInfo_12', 'Subject - Teacher Info')}>
      <Table
        rows={subList.filter(each => each.assessmentType === 'test')}
        empty="This class has no subjects yet."
        columns={[
          [_('clsInfo_15', 'Subject'), each => each.subject],
          [_('clsInfo_16', 'Teacher'), each => teacherOf({ classTeacher }, each)?.teacherName],
        ]}
      />
    </Card>
  </>
)
