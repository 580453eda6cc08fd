/** Latitude and longitude, in degrees. */
export type Position = [latitude: number, longitude: number]

/** Reads a position as records keep it: "12.9716,77.5946". Nothing when it is no place on earth. */
export function readPosition(text: string | undefined): Position | undefined {
  const [latitude = Number.NaN, longitude = Number.NaN] = (text ?? '').split(',').map(Number.parseFloat)
  return Math.abs(latitude) <= 90 && Math.abs(longitude) <= 180 ? [latitude, longitude] : undefined
}

/** A position as records keep it, exact to a hand's breadth. */
export const writePosition = (position: Position) => position.map(degrees => Number(degrees.toFixed(6))).join(',')

/** In kilometres, of a globe on which a minute of arc is 1.1515 miles. */
const earthRadius = (60 * 1.1515 * 1.609344 * 180) / Math.PI

/** As the crow flies. By haversines: the law of cosines says the same, but fails for places that are very near. */
export function kilometresBetween([fromNorth, fromEast]: Position, [toNorth, toEast]: Position) {
  const radians = (degrees: number) => (degrees * Math.PI) / 180
  const haversine = (degrees: number) => Math.sin(radians(degrees) / 2) ** 2
  const across = Math.cos(radians(fromNorth)) * Math.cos(radians(toNorth)) * haversine(toEast - fromEast)
  return 2 * earthRadius * Math.asin(Math.sqrt(Math.min(1, haversine(toNorth - fromNorth) + across)))
}
