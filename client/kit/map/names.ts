import { type Bounds, bounds, type CircleMarker, type Map as LeafletMap, type Marker, type Point, point } from 'leaflet'

/** How far from its mark a name begins, in pixels. */
const gap = 8

/** Where a name may stand, the best side first: the way from its mark, and the share of it that lies left and above. */
const sides = [
  { direction: 'right', away: point(gap, 0), before: point(0, 0.5) },
  { direction: 'left', away: point(-gap, 0), before: point(1, 0.5) },
  { direction: 'top', away: point(0, -gap), before: point(0.5, 1) },
  { direction: 'bottom', away: point(0, gap), before: point(0.5, 0) },
] as const

/**
 * Puts the names that show by themselves each on a side of its mark where it covers nothing, within view if it can. One
 * that finds no room waits until the map is zoomed in; a press on its mark tells it meanwhile.
 */
export function arrangeNames(map: LeafletMap, marks: Iterable<CircleMarker | Marker>) {
  const named = [...marks].flatMap(mark => {
    const name = mark.getTooltip()
    const label = name?.getElement()
    const at = map.latLngToContainerPoint(mark.getLatLng())
    return name && label ? { name, label, at, size: point(label.offsetWidth, label.offsetHeight) } : []
  })
  const taken = named.map(({ at }) => boxAt(at.subtract([gap - 2, gap - 2]), point(gap - 2, gap - 2).multiplyBy(2)))
  const view = boxAt(point(0, 0), map.getSize())
  for (const { name, label, at, size } of named) {
    const free = sides
      .map(side => ({ ...side, box: boxAt(at.add(side.away).subtract(size.scaleBy(side.before)), size) }))
      .sort((one, other) => Number(view.contains(other.box)) - Number(view.contains(one.box)))
      .find(({ box }) => !taken.some(other => other.overlaps(box)))
    label.style.visibility = free ? '' : 'hidden'
    if (!free) continue
    taken.push(free.box)
    Object.assign(name.options, { direction: free.direction, offset: free.away })
    name.update()
  }
}

const boxAt = (corner: Point, size: Point): Bounds => bounds(corner, corner.add(size))
