/*
 * Lets people enter a position in several ways that all end in one text, the field's value. The
 * map, the search and the device hand over a position, which is written as text; typing passes the
 * text on as it is. Each drawing reads the position back from that text to set the pin and the
 * centre.
 */
import { useSignal } from '@preact/signals'
import { LocateFixed } from 'lucide-preact'
import { useContext, useEffect, useRef } from 'preact/hooks'
import { type Position, readPosition, writePosition } from '../../../contract/position.ts'
import { currentPosition } from '../../core/device/position.ts'
import { bring } from '../../core/navigation/lateCode.ts'
import { school } from '../../core/person/session.ts'
import { useTask } from '../../core/work/tasks.ts'
import { Button } from '../Button.tsx'
import { Landmarks } from '../map/landmarks.ts'
import { MapView } from '../map/MapView.tsx'
import type { Mark } from '../map/marks.ts'
import type { InputProps } from './input.ts'

/** A place: pressed on the map, found by its name where the service has a key for that, taken from the device, or typed. */
export default function PlaceInput({ id, value = '', onValue, problem }: InputProps<string>) {
  const here = useSignal<Position | undefined>(undefined)
  // Empty while the text can't be read as a position; the map then has no pin and falls back on
  // the device's position as its centre.
  const place = readPosition(value)
  const landmarks = useContext(Landmarks)
  const choose = (at: Position) => onValue(writePosition(at))
  const locate = useTask(async () => choose(await currentPosition()), {
    reads: true,
    failed: 'The device does not tell where it is. Please mark the place on the map. ',
  })

  // The map opens around the person. That is no choice yet: a record that others fill in is about another home.
  useEffect(() => {
    // Asked once, on opening, and only without a place. A refusal is passed over here, whereas the
    // button reports it.
    if (!place)
      currentPosition().then(
        at => {
          here.value = at
        },
        () => {},
      )
  }, [])

  return (
    <div class="grid gap-2">
      <PlaceSearch onFound={choose} />
      <div class="flex gap-2">
        <input
          id={id}
          class={`input min-w-0 grow ${problem ? 'input-error' : ''}`}
          placeholder="Latitude, longitude"
          value={value}
          onInput={event => onValue(event.currentTarget.value || undefined)}
        />
        <Button look="soft" busy={locate.busy} onClick={locate}>
          <LocateFixed size={18} />
          My location
        </Button>
      </div>
      <small class="text-base-content/70">Press on the map to mark the place.</small>
      <MapView
        vendor
        class="h-72"
        zoom={14}
        centre={place ?? here.value}
        marks={place ? [{ at: place, look: { pin: '#c9372c' } }] : []}
        landmarks={[...schoolMark(), ...landmarks]}
        onPick={choose}
      />
    </div>
  )
}

/**
 * A list, so that it can be spread among the landmarks: without a readable location it is empty.
 */
function schoolMark(): Mark[] {
  const at = readPosition(school()?.location)
  return at ? [{ id: 'school', at, look: { dot: '#1d6fe0', radius: 6 }, text: 'School', open: true }] : []
}

function PlaceSearch({ onFound }: { onFound: (at: Position) => void }) {
  const line = useRef<HTMLDivElement>(null)
  const found = useRef(onFound)
  // The search box is made once and would keep the first onFound; through the ref it calls the
  // latest.
  found.current = onFound
  useEffect(() => {
    bring(() => import('../map/vendor.ts'))
      .then(({ placeSearch }) => placeSearch(at => found.current(at)))
      .then(box => box && line.current?.replaceChildren(box))
  }, [])
  // Has no children of its own, since the box is put in by hand. Without a box it stays empty and
  // hidden.
  return <div ref={line} class="empty:hidden" />
}
