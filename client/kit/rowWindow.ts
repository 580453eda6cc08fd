import { useSignal } from '@preact/signals'
import { useLayoutEffect, useRef } from 'preact/hooks'
import { onPaper } from '../core/device/paper.ts'

/** Whoever touches the screen needs taller rows than a pointer. */
export const rowHeight = globalThis.matchMedia?.('(pointer: coarse)').matches ? 44 : 34
export const rowStyle = { height: `${rowHeight}px` }

/** Cells are drawn this many pixels ahead, and drawn anew as often. */
const ahead = 250

/**
 * Which rows of a long table to draw: those in view and some around them. `before` and `after` are the pixels that the
 * others take. How tall a row turned out is remembered by its key. Paper gets them all.
 */
export function useRowWindow(count: number, height: number, keyOf = (index: number) => index) {
  const body = useRef<HTMLTableSectionElement>(null)
  const step = useSignal(0)
  const left = useSignal(0)
  const heights = useRef(new Map<number, number>()).current
  const heightOf = (index: number) => heights.get(keyOf(index)) ?? rowHeight

  const top = (step.value - 1) * ahead
  let first = 0
  let before = 0
  while (first < count && before + heightOf(first) < top) before += heightOf(first++)
  let last = first
  for (let y = before; last < count && y < top + height + 3 * ahead; ) y += heightOf(last++)
  let after = 0
  for (let index = last; index < count; index++) after += heightOf(index)

  useLayoutEffect(() => {
    if (onPaper.peek()) return
    for (const row of body.current!.querySelectorAll<HTMLElement>(':scope > [data-key]'))
      heights.set(Number(row.dataset.key), row.offsetHeight)
  })

  const onScroll = (event: { currentTarget: HTMLElement }) => {
    step.value = Math.floor(event.currentTarget.scrollTop / ahead)
    left.value = Math.floor(event.currentTarget.scrollLeft / ahead) * ahead
  }
  const rows = onPaper.value ? { first: 0, last: count, before: 0, after: 0 } : { first, last, before, after }
  return { ...rows, left: left.value, body, onScroll }
}

export type RowWindow = ReturnType<typeof useRowWindow>

/** Cells of a row: one column's, or a gap in place of several that are out of view. */
export interface Span {
  column?: number
  span: number
}

/** Which columns of a wide table to draw: those in view from `left` on, some around them, and those always kept. */
export function spansInView(widths: number[], left: number, kept = (_column: number) => false): Span[] {
  const spans: Span[] = []
  let x = 0
  widths.forEach((width, column) => {
    const near = onPaper.value || (x + width > left - ahead && x < left + innerWidth + 2 * ahead)
    x += width
    const gap = spans.at(-1)
    if (near || kept(column)) spans.push({ column, span: 1 })
    else if (gap && gap.column === undefined) gap.span++
    else spans.push({ span: 1 })
  })
  return spans
}
