/*
 * Tests the maps in two settings: without a key, where marks and the choice of a home must work by
 * themselves, and with a key, where requests to the vendor are answered by a small script in this
 * file. The home is checked through its text field, which typing, the "My location" button, a
 * click on the map and a search for a place all lead to. The last test restarts the school with a
 * key in its environment.
 */
import { expect, test } from 'vitest'
import { journey, open, phone } from './school.ts'

const { school, visit, workshop } = journey()

test('without a key and without tiles, the marks stand in their places and a home can be chosen', async () => {
  const page = await workshop('maps', phone)
  // The angle brackets must appear as text. If the name were put into the page as markup, this
  // exact text wouldn't be found.
  await page.getByText('Market <Gate 2>', { exact: true }).waitFor()

  const home = page.getByLabel('Select your Location')
  const pin = page.locator('.card-box', { hasText: 'Home' }).locator('.leaflet-marker-icon')
  await home.fill('18.6, 73.9')
  await pin.waitFor()
  // A text that is no pair of numbers takes the pin away, so no earlier place stays marked beside
  // it.
  await home.fill('18.6, north')
  await pin.waitFor({ state: 'detached' })

  // Permission and position are set before the button is pressed, since the page asks for them at
  // that moment.
  await page.context().grantPermissions(['geolocation'])
  await page.context().setGeolocation({ latitude: 18.51, longitude: 73.8 })
  await page.getByRole('button', { name: 'My location' }).click()
  await pin.waitFor()
  expect(await home.inputValue()).toBe('18.51,73.8')

  await page
    .getByLabel('Map')
    .last()
    .click({ position: { x: 50, y: 150 } })
  // The click is near the left edge of the map, so the longitude falls from 73.8 to one that
  // begins with 73.7, which is further west.
  await expect.poll(() => home.inputValue()).toMatch(/^18\.\d+,73\.7\d+$/)
})

test('a double tap looks closer, and leaves the home where it is', async () => {
  const page = await workshop('maps', phone)
  const home = page.getByLabel('Select your Location')
  await home.fill('18.6, 73.9')
  await page
    .getByLabel('Map')
    .last()
    .dblclick({ position: { x: 50, y: 150 } })
  // A double tap also consists of two clicks, and one click would choose a home. The pause gives a
  // delayed choice time to happen, as there is nothing to wait for when nothing should change.
  await page.waitForTimeout(500)
  expect(await home.inputValue()).toBe('18.6, 73.9')
})

test('a map that is left before its first frame ends without an error', async () => {
  const page = await visit('principal', phone)
  // Holds back the frames that the page asks for, so the map can't draw. The numbers start above a
  // million to keep clear of those the browser has already given out, and a cancelled frame is
  // dropped from the list.
  await page.evaluate(`
    const frames = (window.heldFrames = new Map())
    let count = 1e6
    window.requestAnimationFrame = draw => (frames.set(++count, draw), count)
    window.cancelAnimationFrame = number => frames.delete(number)`)
  await open(page, '/school1')
  await page.locator('.leaflet-container canvas').waitFor({ state: 'attached' })
  await open(page, '/minst')
  await page.locator('[data-screen=menuSchool]').waitFor()
  await page.waitForTimeout(500)
  // Draws whatever was not cancelled, after the map has gone. An error in one of these makes
  // evaluate fail and so the test. The list is copied first, so frames requested meanwhile aren't
  // drawn in an endless loop.
  await page.evaluate('for (const draw of [...heldFrames.values()]) draw(performance.now())')
})

/** Does as much of the vendor's library as our maps use, and remembers what it was asked to draw. */
const standIn = `{
  const created = window.created = { markers: [], maps: 0 }
  class Marker {
    constructor(options) { this.position = options.position; created.markers.push(this) }
    addListener() {} setTitle(title) { this.title = title } setPosition(at) { this.position = at }
    setIcon({ url }) { this.url = decodeURIComponent(url) } setZIndex() {} setMap() {}
  }
  class Map { constructor() { created.maps++ } addListener() {} panTo(at) { created.centre = at } fitBounds() {} }
  class InfoWindow { setContent() {} }
  class PlaceAutocompleteElement extends HTMLElement {
    connectedCallback() {
      this.innerHTML = '<button type="button">Find Lake View</button>'
      this.onclick = () => {
        const place = { location: { lat: () => 18.55, lng: () => 73.81 }, fetchFields: async () => ({ place }) }
        this.dispatchEvent(Object.assign(new Event('gmp-select'), { placePrediction: { toPlace: () => place } }))
      }
    }
  }
  customElements.define('place-search', PlaceAutocompleteElement)
  const library = { Map, Marker, InfoWindow, PlaceAutocompleteElement, Size: Array, Point: Array }
  Object.assign(google.maps, library, { event: { clearInstanceListeners() {} }, importLibrary: async () => library })
  google.maps.__ib__()
}`

test('with a key, the vendor draws the roads: the bus turns and moves, and places are found by name', async () => {
  // The school is stopped, given the key and started again, in this order, so that it starts with
  // the key in its environment.
  await school.kill()
  process.env.ORBILANE_MAPS_KEY = 'a-key'
  await school.start()
  const page = await visit(undefined)
  let asked = ''
  // The route has to be set before the page is opened, or the first request would go out to the
  // vendor. It notes the key that was sent and answers with the script above.
  await page.route('https://maps.googleapis.com/**', route => {
    asked = new URL(route.request().url()).searchParams.get('key') ?? ''
    return route.fulfill({ contentType: 'text/javascript', body: standIn })
  })
  await page.goto(`${school.address}/workshop.html?piece=maps`)
  // This button is drawn by the script above. Clicking it reports a place at 18.55 and 73.81,
  // which must arrive in the text field.
  await page.getByRole('button', { name: 'Find Lake View' }).click()
  expect(asked).toBe('a-key')
  await expect.poll(() => page.getByLabel('Select your Location').inputValue()).toBe('18.55,73.81')

  const bus = async () => {
    // The markers live in the page, so they are turned into JSON there and read here. The angle is
    // taken from the rotate( in the icon's address and stays a string.
    const asked = '[created.markers.length, created.markers.find(one => one.title === "Bus 4")]'
    const [count, { url, position }] = JSON.parse(await page.evaluate(`JSON.stringify(${asked})`))
    return { count, turn: url.match(/rotate\((\d+)/)[1], east: position.lng }
  }
  const before = await bus()
  await page.getByRole('button', { name: 'Drive on' }).click()
  // An unchanged count shows that the bus's own marker was turned and moved, and that no second
  // one was added at the new place.
  await expect.poll(bus).toMatchObject({ count: before.count, turn: '105' })
  const { east } = await bus()
  expect(east).toBeGreaterThan(before.east)
  // The map must have followed the bus: the centre last asked for has the same longitude as the
  // marker.
  expect(await page.evaluate('created.centre.lng')).toBe(east)
})
