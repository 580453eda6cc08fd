import {
  type CircleMarker,
  canvas,
  circleMarker,
  control,
  icon,
  latLngBounds,
  type Marker,
  map as newMap,
  marker as newMarker,
  tileLayer,
} from 'leaflet'
import 'leaflet/dist/leaflet.css'
import './tiles.css'
import { config } from '../../core/service/config.ts'
import { drawingOf, type Look, type Mark, markKeeper, type OpenMap, words } from './marks.ts'
import { arrangeNames } from './names.ts'

/** A map of picture tiles. Where they can't be fetched, the marks stand on squared grey, with a scale. */
export const openTiles: OpenMap = (element, { centre, zoom, onPick, onDrag }) => {
  // One finger scrolls the page, two move the map.
  const dragging = !matchMedia('(pointer: coarse)').matches
  const map = newMap(element, { dragging, scrollWheelZoom: false, zoomSnap: 0.25 }).setView(centre, zoom)
  map.attributionControl.setPrefix(false)
  tileLayer(config.mapTiles, { attribution: config.mapTilesBy, maxZoom: 19 }).addTo(map)
  control.scale({ imperial: false }).addTo(map)
  map.on('dragstart', onDrag)
  element.addEventListener('touchmove', ({ touches }) => touches.length > 1 && onDrag(), { passive: true })
  if (onPick) map.on('click', ({ latlng }) => onPick([latlng.lat, latlng.wrap().lng]))
  // The wheel scrolls the page until the map is in use.
  map.on('focus', () => map.scrollWheelZoom.enable())
  map.on('blur', () => map.scrollWheelZoom.disable())
  const size = new ResizeObserver(() => map.invalidateSize())
  size.observe(element)

  // Thousands of dots on one canvas zoom at once; as elements they take seconds. A thumb may miss them by a little.
  const renderer = canvas({ tolerance: 6 })
  const named = new Set<CircleMarker | Marker>()
  const put = (mark: Mark, before: CircleMarker | Marker | undefined, index: number) => {
    const { at, look, text = '', open } = mark
    const one =
      before ??
      ('dot' in look ? circleMarker(at, { renderer }) : newMarker(at, { interactive: !!text, keyboard: !!text }))
    if ('dot' in look) {
      const { dot: fillColor, radius } = look
      ;(one as CircleMarker).setStyle({ radius, fillColor, fillOpacity: 0.8, color: '#000', weight: 1 })
    } else dress(one as Marker, look, index)
    one.setLatLng(at).addTo(map)
    Object.assign(one.getElement() ?? {}, { alt: text, title: text })
    if (one.getPopup()) one.setPopupContent(words(text)).setTooltipContent(words(text))
    else if (text) name(one, text, open)
    if (open) named.add(one)
    // A press on a landmark chooses it.
    if (onPick && !before) one.on('click', () => onPick([one.getLatLng().lat, one.getLatLng().lng]))
    return one
  }
  const keep = markKeeper(put, one => void named.delete(one.remove()))
  map.on('zoomend', () => arrangeNames(map, named))

  return {
    show(marks) {
      keep(marks)
      arrangeNames(map, named)
    },
    lookAt: at => void map.panTo(at),
    // At once: a zoom that is still under way when its screen is left ends in an error.
    lookAtAll: positions =>
      void map.fitBounds(latLngBounds(positions), { padding: [40, 40], maxZoom: 16, animate: false }),
    remove() {
      size.disconnect()
      // The dots may have a frame on its way that Leaflet has lost track of, and that needs their canvas.
      requestAnimationFrame(() => map.remove())
    },
  }
}

function dress(one: Marker, look: Look, index: number) {
  const { url, size, anchor } = drawingOf(look)
  // The same picture anew would blink.
  if (one.options.icon?.options.iconUrl !== url)
    one.setIcon(icon({ iconUrl: url, iconSize: size, iconAnchor: anchor, popupAnchor: [0, -anchor[1]] }))
  one.setZIndexOffset(1000 * index)
}

function name(one: CircleMarker | Marker, text: string, open = false) {
  one.bindPopup(words(text), { closeButton: false, minWidth: 0 })
  if (open) one.bindTooltip(words(text), { permanent: true, opacity: 1 })
}
