import { useSignal } from '@preact/signals'
import { type ComponentChildren, Fragment } from 'preact'
import { useRef } from 'preact/hooks'
import { Pager } from '../../kit/Pager.tsx'
import { NoData } from '../../kit/states.tsx'

interface Props<T> {
  title: string
  of: T[]
  /** How many lines a block takes. */
  linesOf: (block: T) => number
  children: (block: T) => ComponentChildren
}

/** As many as a phone draws without a wait. */
const linesOnAPage = 400

/** The blocks of a report, a class or a date each. A year of a large school has too many to draw at once. */
export function Pages<T>({ title, of, linesOf, children }: Props<T>) {
  const top = useRef<HTMLHeadingElement>(null)
  const turned = useSignal({ of, page: 0 })
  const page = turned.value.of === of ? turned.value.page : 0
  const size = Math.max(1, Math.floor(linesOnAPage / Math.max(1, ...of.map(linesOf))))
  const rows = of.slice(page * size, (page + 1) * size)
  const moveTo = (page: number) => {
    turned.value = { of, page }
    top.current!.scrollIntoView()
  }
  return (
    <>
      <h2 ref={top} class="scroll-mt-20 font-semibold text-lg">
        {title}
      </h2>
      {!of.length && <NoData>No attendance was taken in this period</NoData>}
      {rows.map((block, place) => (
        <Fragment key={page * size + place}>{children(block)}</Fragment>
      ))}
      <Pager of={{ page, pages: Math.ceil(of.length / size), moveTo }} />
    </>
  )
}
