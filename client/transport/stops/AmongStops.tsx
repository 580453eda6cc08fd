import type { ComponentChildren } from 'preact'
import { Landmarks } from '../../kit/map/landmarks.ts'
import { marksOf, useStops } from './stop.ts'

/** The maps of the forms within show the school's stops. */
export function AmongStops({ children }: { children: ComponentChildren }) {
  const marks = useStops().stops.flatMap(stop => marksOf(stop, true))
  const pale = marks.map(mark => ({ ...mark, look: { dot: '#94a3b8', radius: 5 } }))
  return <Landmarks.Provider value={pale}>{children}</Landmarks.Provider>
}
