/// <reference types="google.maps" />
import { importLibrary, setOptions } from '@googlemaps/js-api-loader'
import type { Position } from '../../../contract/position.ts'
import { call } from '../../core/service/connection.ts'
import { drawingOf, type Mark, markKeeper, type OpenMap, words } from './marks.ts'

/**
 * Shared by all maps and the search box, so that the key is asked for and the libraries are loaded
 * once.
 */
let loading: Promise<OpenMap | undefined> | undefined

/** The vendor's map, if the service has a key for it and the vendor can be reached. */
export const vendorMap = () => {
  // A failure is forgotten, so the next call tries again. An answer without a key is no failure:
  // it is kept, and later calls get undefined at once.
  loading ??= load().catch(() => {
    loading = undefined
    return undefined
  })
  return loading
}

async function load() {
  const key = await call('gapu')
  if (!key) return undefined
  setOptions({ key })
  // Both must have arrived before `openVendorMap` runs, which uses their classes without waiting.
  await Promise.all([importLibrary('maps'), importLibrary('marker')])
  return openVendorMap
}

const latLng = ([lat, lng]: Position) => ({ lat, lng })

/**
 * What `markKeeper` holds for each mark between two calls of `show`; `url` is the picture drawn
 * last.
 */
interface Kept {
  marker: google.maps.Marker
  info: google.maps.InfoWindow
  url: string
}

const openVendorMap: OpenMap = (element, { centre, zoom, onPick, onDrag }) => {
  const map = new google.maps.Map(element, {
    center: latLng(centre),
    zoom,
    mapTypeControl: false,
    streetViewControl: false,
  })
  map.addListener('dragstart', onDrag)
  if (onPick)
    map.addListener('click', ({ latLng: at }: google.maps.MapMouseEvent) => at && onPick([at.lat(), at.lng()]))

  const add = ({ at, text, open }: Mark): Kept => {
    const marker = new google.maps.Marker({ map, position: latLng(at), clickable: !!text })
    const info = new google.maps.InfoWindow()
    marker.addListener('click', () => info.open({ map, anchor: marker }))
    // Opens without taking the focus from where the person is on the page.
    if (text && open) info.open({ map, anchor: marker, shouldFocus: false })
    return { marker, info, url: '' }
  }
  // Runs for each mark at every `show`. A mark seen before comes with what was kept of it, so its
  // marker is moved rather than made anew.
  const put = (mark: Mark, before: Kept | undefined, place: number) => {
    const kept = before ?? add(mark)
    const { url, size, anchor } = drawingOf(mark.look)
    kept.marker.setPosition(latLng(mark.at))
    // Later marks in the list lie above earlier ones.
    kept.marker.setZIndex(place)
    kept.marker.setTitle(mark.text)
    kept.info.setContent(words(mark.text ?? ''))
    if (kept.url !== url)
      kept.marker.setIcon({ url, scaledSize: new google.maps.Size(...size), anchor: new google.maps.Point(...anchor) })
    // The new address has to be handed back, since the next `put` compares with it. A mark that
    // merely moves keeps its icon, while a shape that turns has a new address and gets a new one.
    return { ...kept, url }
  }

  return {
    show: markKeeper(put, ({ marker }) => marker.setMap(null)),
    lookAt: at => map.panTo(latLng(at)),
    lookAtAll(positions) {
      // One point alone would be looked at from as near as can be.
      if (positions.length === 1) return map.panTo(latLng(positions[0]!))
      const bounds = new google.maps.LatLngBounds()
      for (const position of positions) bounds.extend(latLng(position))
      map.fitBounds(bounds, 40)
    },
    remove: () => google.maps.event.clearInstanceListeners(map),
  }
}

/** The vendor's box to search for a place; what is chosen in it is handed on. */
export async function placeSearch(onFound: (at: Position) => void): Promise<HTMLElement | undefined> {
  // Waiting for the map first makes sure that the key is set before another library is asked for.
  // Without a vendor's map there is no box either.
  if (!(await vendorMap())) return undefined
  const { PlaceAutocompleteElement } = await importLibrary('places')
  const box = new PlaceAutocompleteElement({})
  box.addEventListener('gmp-select', async event => {
    // The prediction that was chosen has to be turned into a place and its location fetched; a
    // place that has none is passed over.
    const { place } = await (event as google.maps.places.PlacePredictionSelectEvent).placePrediction
      .toPlace()
      .fetchFields({ fields: ['location'] })
    if (place.location) onFound([place.location.lat(), place.location.lng()])
  })
  return box
}
