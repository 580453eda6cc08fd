import { SchoolReport } from './AccessReport.tsx'

export default function Usremprep() {
  return <SchoolReport title="Staff User Id Access Report" method="usremprep" />
}
