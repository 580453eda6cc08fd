import { useSignal } from '@preact/signals'
import { useEffect, useRef } from 'preact/hooks'
import { type Position, readPosition } from '../../../contract/position.ts'
import { bring, type Hindrance } from '../../core/navigation/lateCode.ts'
import { allowed, school } from '../../core/person/session.ts'
import { config } from '../../core/service/config.ts'
import { NotLoaded } from '../late.tsx'
import type { DrawnMap, Mark } from './marks.ts'

interface Props {
  marks?: readonly Mark[]
  /** Stand in for the roads where the vendor's map can't be had. */
  landmarks?: readonly Mark[]
  /** Looked at whenever it changes. Without it, the map shows all its marks, or the school when it has none. */
  centre?: Position
  /** The id of a mark that stays in the middle while it moves, but for a while after the person has moved the map. */
  follow?: string
  zoom?: number
  /** Drawn by the vendor of the road maps where the service has a key, and of tiles otherwise. */
  vendor?: boolean
  /** A press on the map itself. */
  onPick?: (at: Position) => void
  /** Its height, as a class. */
  class?: string
}

/** In milliseconds: a press is only a press when no second one follows, which looks closer. */
const doublePress = 300

/** In milliseconds: so long after the person has moved the map, it goes on following. */
const untouched = 30_000

/** A map with marks. */
export function MapView(props: Props) {
  const { marks = [], landmarks = [], centre, follow, zoom = 13, vendor, onPick, class: more = 'h-96' } = props
  const element = useRef<HTMLDivElement>(null)
  const map = useSignal<DrawnMap | undefined>(undefined)
  const lacksKey = useSignal(false)
  const missing = useSignal<Hindrance | undefined>(undefined)
  const moved = useRef(0)
  const pick = useRef(onPick)
  pick.current = onPick
  const pressed = useRef<ReturnType<typeof setTimeout>>(undefined)
  const choose = (at: Position) => {
    const isSecond = pressed.current !== undefined
    clearTimeout(pressed.current)
    pressed.current = setTimeout(() => {
      pressed.current = undefined
      if (!isSecond) pick.current?.(at)
    }, doublePress)
  }
  const start = centre ?? readPosition(school()?.location) ?? readPosition(config.defaultMapCentre)!

  useEffect(() => {
    let gone = false
    const draw = async () => {
      const tell = (why: Hindrance) => (missing.value = why)
      const theirs = vendor ? await (await bring(() => import('./vendor.ts'), tell)).vendorMap() : undefined
      const open = theirs ?? (await bring(() => import('./tiles.ts'), tell)).openTiles
      if (gone) return
      missing.value = undefined
      lacksKey.value = !!vendor && !theirs
      map.value = open(element.current!, {
        centre: start,
        zoom,
        onPick: onPick && choose,
        onDrag: () => {
          moved.current = Date.now()
        },
      })
    }
    void draw()
    return () => {
      gone = true
      map.peek()?.remove()
    }
  }, [])

  const drawn = map.value
  const all = lacksKey.value ? [...marks, ...landmarks] : marks
  useEffect(() => drawn?.show(all), [drawn, JSON.stringify(all)])

  useEffect(() => {
    if (centre) drawn?.lookAt(centre)
  }, [drawn, centre?.join()])

  const followed = marks.find(mark => follow && mark.id === follow)?.at
  useEffect(() => {
    if (followed && Date.now() - moved.current > untouched) drawn?.lookAt(followed)
    else if (!moved.current && !followed && !centre && (marks.length || all.length > 1))
      drawn?.lookAtAll(all.map(mark => mark.at))
  }, [drawn, followed?.join(), all.length])

  return (
    <>
      {missing.value && <NotLoaded why={missing.value} class="mb-2" />}
      <section
        ref={element}
        aria-label="Map"
        class={`isolate w-full overflow-hidden rounded-field bg-base-300 ${more}`}
      />
      {lacksKey.value && !onPick && allowed(['admin']) && (
        <small class="text-base-content/70">
          The road map needs a key that the school has yet to set. This is a plain one.
        </small>
      )}
    </>
  )
}
