/*
 * Tries the map three ways, one to a card: fixed stops, a bus that moves at the press of a button,
 * and a field for choosing a place. The ride has a single counter, from which the place of the
 * bus, its turn and the trail are all worked out at each render, so one press moves them together.
 * The field gets its value from a signal that its own changes write.
 */
import { useSignal } from '@preact/signals'
import { Button } from '../../client/kit/Button.tsx'
import { Files } from '../../client/kit/files/underWay.tsx'
import PlaceInput from '../../client/kit/form/PlaceInput.tsx'
import { MapView } from '../../client/kit/map/MapView.tsx'
import type { Mark } from '../../client/kit/map/marks.ts'
import { Card } from '../../client/kit/Page.tsx'
import type { Position } from '../../contract/position.ts'

/**
 * Offsets are in hundredths of a degree, north first: near(1, 1) gives 18.5304, 73.8667.
 */
const near = (north: number, east: number): Position => [18.5204 + north / 100, 73.8567 + east / 100]

const stops: Mark[] = [
  { at: near(1, 1), look: { dot: '#fc0505', radius: 7 }, text: 'Market <Gate 2>', open: true },
  { at: near(-1, 2), look: { dot: '#fc0505', radius: 7 }, text: 'Temple Road', open: true },
  { at: near(0, -2), look: { dot: '#fc0505', radius: 7 }, text: 'Lake View', open: true },
]

const bus = 'M8 2h8v20H8z M9 4h6v3H9z'

function Ride() {
  const step = useSignal(0)
  // The first dot lies under the bus, and each later one is a third of a unit further west and
  // half a point smaller, from radius 5 down to 2.5. At step 0 the trail already reaches back to
  // near(0, -5/3).
  const trail = Array.from(
    { length: 6 },
    (_, i): Mark => ({
      at: near(0, (step.value - i) / 3),
      look: { dot: '#a30000', radius: 5 - i / 2 },
    }),
  )
  return (
    <>
      <MapView
        vendor
        follow="bus"
        zoom={15}
        marks={[
          { at: near(0.2, 0.5), look: { pin: '#ea4335' }, text: 'Lake View' },
          { at: near(-0.2, 0.8), look: { pin: '#f06' }, text: 'My Position' },
          ...trail,
          {
            id: 'bus',
            at: near(0, step.value / 3),
            look: { shape: bus, colour: 'red', size: 32, turn: 90 + 15 * step.value },
            text: 'Bus 4',
          },
        ]}
      />
      <Button onClick={() => step.value++}>Drive on</Button>
    </>
  )
}

const look = { label: 'Select your Location', input: 'place', required: false } as const

const noFiles = new Files().of('')

function Home() {
  const value = useSignal<string | undefined>(undefined)
  return (
    <div class="field">
      <label for="home">{look.label}</label>
      <PlaceInput
        id="home"
        look={look}
        value={value.value}
        onValue={next => {
          value.value = next
        }}
        problem={undefined}
        now={() => value.peek()}
        files={noFiles}
      />
    </div>
  )
}

export default function Maps() {
  return (
    <>
      <Card title="Stops">
        <MapView marks={stops} />
      </Card>
      <Card title="Ride">
        <Ride />
      </Card>
      <Card title="Home">
        <Home />
      </Card>
    </>
  )
}
