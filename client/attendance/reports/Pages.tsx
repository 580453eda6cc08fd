import { type ComponentChildren, Fragment } from 'preact'
import { useRef } from 'preact/hooks'
import { Pager, usePages } from '../../kit/Pager.tsx'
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
  const size = Math.max(1, Math.floor(linesOnAPage / Math.max(1, ...of.map(linesOf))))
  const shown = usePages(of, size, of)
  const moveTo = (page: number) => {
    shown.moveTo(page)
    top.current!.scrollIntoView()
  }
  return (
    <>
      <h2 ref={top} class="scroll-mt-20 font-semibold text-lg">
        {title}
      </h2>
      {!of.length && <NoData>No attendance was taken in this period</NoData>}
      {shown.rows.map((block, index) => (
        <Fragment key={shown.page * size + index}>{children(block)}</Fragment>
      ))}
      <Pager of={{ ...shown, moveTo }} />
    </>
  )
}
