import { SchoolReport } from './AccessReport.tsx'

export default function Usrstdrep() {
  return <SchoolReport title="Student/Parent Access Report" method="usrstdrep" />
}
