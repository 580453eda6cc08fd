import { type ComponentChildren, toChildArray } from 'preact'
import { useEffect, useState } from 'preact/hooks'
import { onPaper } from '../core/device/paper.ts'

/** Draws its children `step` at a time, with a frame between, where all at once would hold the page. A new key begins anew. */
export function Gradually({ step, children }: { step: number; children: ComponentChildren }) {
  const all = toChildArray(children)
  const [drawn, setDrawn] = useState(step)
  useEffect(() => {
    if (drawn < all.length) setDrawn(drawn + step)
  }, [drawn, all.length])
  return onPaper.value ? all : all.slice(0, drawn)
}
