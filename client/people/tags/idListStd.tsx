import { TagList } from './TagList.tsx'

export default function IdListStd() {
  return <TagList of="Student" />
}
