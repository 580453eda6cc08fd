/*
 * Lists who has asked for help, in one card for each kind of help, with how often and on which
 * days. The answer's groups are filtered by `titles` before `Groups` draws them.
 */
import { HeartHandshake } from 'lucide-preact'
import type { HelpGroup } from '../../../contract/wellbeing/reports.ts'
import { useAnswer } from '../../core/service/answers.ts'
import { Card, Page } from '../../kit/Page.tsx'
import { NoData, Shown } from '../../kit/states.tsx'
import { type Column, Table } from '../../kit/Table.tsx'
import { useSchoolNow } from './Moods.tsx'

/**
 * Also serves as the filter: a group whose `_id` has no title here is not shown.
 */
const titles: Record<string, string> = { Yes1: 'School Help Requested', Yes2: 'External Help Requested' }

/**
 * Each day but the last gets a comma, and no day breaks across lines.
 */
const columns: Column<HelpGroup['rec'][number]>[] = [
  ['Id', person => person.id],
  ['Times asked', person => person.dt.length],
  [
    'Dates asked',
    ({ dt }) =>
      dt.map((day, index) => (
        <span key={day} class="inline-block whitespace-nowrap">
          {index < dt.length - 1 ? `${day},` : day}
        </span>
      )),
  ],
]

export default function GdfReportHappy3() {
  return (
    <Page
      title="Happiness Report - Asking for Help"
      icon={HeartHandshake}
      actions={
        <a class="btn btn-soft" href="/gdffeedback">
          Manage Happiness
        </a>
      }
    >
      <p class="-mt-3 text-base-content/70 text-sm">Last 60 days report by default</p>
      <Shown of={useAnswer('gdfSchoolData3', useSchoolNow())}>
        {({ data1 }) => <Groups of={data1.filter(group => titles[group._id])} />}
      </Shown>
    </Page>
  )
}

function Groups({ of }: { of: HelpGroup[] }) {
  // The list is already filtered, so this also appears when the answer holds only groups without a
  // title.
  if (!of.length) return <NoData>Nobody has asked for help</NoData>
  return of.map(({ _id, rec }) => (
    <Card key={_id} title={titles[_id]}>
      <Table columns={columns} rows={rec} />
    </Card>
  ))
}
