import { state } from '../core/person/state.ts'
import { SchoolNews } from '../core/service/caches.ts'
import { Ticker } from './Ticker.tsx'

interface Props {
  class?: string
  /** What stands between two of them. */
  between?: string
}

/** The school's thoughts of the day. They pile up over the year, so they pass by in one line. */
export function Thoughts({ class: look = 'rounded-box bg-amber-100 pl-4 text-sm', between = ' ' }: Props) {
  const thoughts = SchoolNews.find({ schoolId: state.school, recType: 'thought' })
  if (!thoughts.length) return null
  return (
    <div class={look}>
      <Ticker of={thoughts.map(each => each.msg).join(between)} />
    </div>
  )
}
