/*
 * Shows the absence charts on a wide page, with a link among the page's actions that leads on to
 * the report page.
 */
import { ChartColumn } from 'lucide-preact'
import { Page } from '../../kit/Page.tsx'
import { AbsenceCharts } from './AbsenceCharts.tsx'

export default function AdminAbs() {
  const reports = (
    <a class="btn btn-soft" href="/repAdminAbsReport">
      Absence Reports
    </a>
  )
  return (
    <Page title="Absence DashBoard" icon={ChartColumn} actions={reports} wide>
      <h2 class="font-semibold">Absence Overview</h2>
      <AbsenceCharts />
    </Page>
  )
}
