/*
 * Shows the students' moods by leaving out `rtype`.
 */
import { SchoolMoods } from './Moods.tsx'

export default function GdfReportHappy1() {
  return <SchoolMoods title="Happiness Report - School Students" />
}
