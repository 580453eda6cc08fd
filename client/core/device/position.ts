import type { Position } from '../../../contract/position.ts'
import { inPhone } from './index.ts'

/** A fix from before is no answer to where somebody is now. */
const options = { enableHighAccuracy: true, maximumAge: 0 }

interface Fix {
  coords: { latitude: number; longitude: number }
}
const placeOf = ({ coords }: Fix): Position => [coords.latitude, coords.longitude]

/** Where the device is now. Fails when it isn't allowed to tell, or doesn't know within so many milliseconds. */
export async function currentPosition(timeout?: number): Promise<Position> {
  const wanted = { ...options, timeout }
  if (inPhone) {
    const { Geolocation } = await import('@capacitor/geolocation')
    return placeOf(await Geolocation.getCurrentPosition(wanted))
  }
  return new Promise((resolve, reject) =>
    navigator.geolocation.getCurrentPosition(
      fix => resolve(placeOf(fix)),
      ({ message }) => reject(new Error(message)),
      wanted,
    ),
  )
}

/** Tells each new position until the function it returns is called. */
export function followPosition(onMove: (at: Position) => void): () => void {
  if (!inPhone) {
    const watch = navigator.geolocation.watchPosition(fix => onMove(placeOf(fix)), undefined, options)
    return () => navigator.geolocation.clearWatch(watch)
  }
  const stop = import('@capacitor/geolocation').then(async ({ Geolocation }) => {
    const id = await Geolocation.watchPosition(options, fix => fix && onMove(placeOf(fix)))
    return () => Geolocation.clearWatch({ id })
  })
  return () => void stop.then(end => end())
}
