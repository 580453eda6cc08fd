/*
 * Shows the staff's moods by passing `rtype` 'Staff'.
 */
import { SchoolMoods } from './Moods.tsx'

export default function GdfReportHappy2() {
  return <SchoolMoods title="Happiness Report - School Staff" rtype="Staff" />
}
