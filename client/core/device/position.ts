import type { Position } from '../../../contract/position.ts'
import { personal } from '../person/state.ts'
import { inPhone } from './index.ts'

/** Where the person last had the device say it is. */
export const lastPosition = personal<Position | undefined>(undefined)

/** A fix from before is no answer to where somebody is now. */
const options = { enableHighAccuracy: true, maximumAge: 0 }

interface Fix {
  coords: { latitude: number; longitude: number }
}
const positionOf = ({ coords }: Fix): Position => [coords.latitude, coords.longitude]

/** Where the device is now. Fails when it isn't allowed to tell, or doesn't know within so many milliseconds. */
export async function currentPosition(timeout?: number): Promise<Position> {
  const wanted = { ...options, timeout }
  if (inPhone) {
    const { Geolocation } = await import('@capacitor/geolocation')
    return positionOf(await Geolocation.getCurrentPosition(wanted))
  }
  return new Promise((resolve, reject) =>
    navigator.geolocation.getCurrentPosition(
      fix => resolve(positionOf(fix)),
      ({ message }) => reject(new Error(message)),
      wanted,
    ),
  )
}
