/*
 * Default page that hands "Staff" as `of` to what it renders.
 */
import { TagList } from './TagList.tsx'

export default function IdListEmp() {
  return <TagList of="Staff" />
}
