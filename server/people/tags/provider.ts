/*
 * Serves a live page on which a tag is swiped by pressing a button. The ticket in the path is
 * checked against the school first; then `mac` is tried as a receiver and after that as an active
 * tag. A receiver's page lists the tags that passed it today, a tag's page the movements of its
 * holder. Pressing a button posts the place's code, which stores a swipe through `recordSwipe` and
 * leads back to the tag's page.
 */
import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto'
import type { IncomingMessage, ServerResponse } from 'node:http'
import { today } from '../../../contract/days.ts'
import { IdTags } from '../../../contract/people/kinds.ts'
import type { IdTag } from '../../../contract/people/tags.ts'
import { Locations } from '../../../contract/setup/kinds.ts'
import type { SchlLocation } from '../../../contract/setup/masters.ts'
import type { School } from '../../../contract/setup/school.ts'
import { heading, html, type Markup, paragraph, table } from '../../core/outgoing/markup.ts'
import type { Store } from '../../core/records/store.ts'
import { movementsOf, recordSwipe, swipesOn, timeOf } from './swipes.ts'

/**
 * A stand-in for the company that runs the tags: its live page, with buttons in place of the receivers. A school uses it
 * by having this as its "Tag Company URL".
 */
export const standIn = '/tag-provider'

/**
 * Drawn anew whenever the process starts, so a restart ends the addresses given out earlier that
 * day.
 */
const secret = randomBytes(32)

/** The page tells where a child is and has no sign-in, so its address can't be guessed, and holds for the day only. */
const ticketOf = (school: string) => createHmac('sha256', secret).update(`${school} ${today()}`).digest('hex')

/**
 * Only a school whose `turl` is exactly `standIn` gets an address with a ticket; any other value
 * is passed on unchanged.
 */
export const liveAddressOf = ({ _id, turl }: School) => (turl === standIn ? `${standIn}/${_id}/${ticketOf(_id)}` : turl)

/**
 * The pattern has to come first: `timingSafeEqual` throws on buffers of unequal length, and a
 * SHA-256 digest in hex has 64 characters.
 */
const isTicket = (school: string, ticket: string) =>
  /^[0-9a-f]{64}$/.test(ticket) && timingSafeEqual(Buffer.from(ticket), Buffer.from(ticketOf(school)))

async function answer(request: IncomingMessage, response: ServerResponse, store: Store) {
  // `request.url` has only path and query, so `URL` needs some base to parse it; the host is not
  // used.
  const { pathname, searchParams } = new URL(request.url!, 'http://localhost')
  // "/tag-provider/GRN/ab12" splits into "", "tag-provider", "GRN" and "ab12"; the first two are
  // skipped.
  const [, , schoolId = '', ticket = ''] = pathname.split('/')
  if (!isTicket(schoolId, ticket))
    return show(response, 403, paragraph('This page opens from “Live Tracking” under “Tracking”, and holds for a day.'))

  const macId = searchParams.get('mac') ?? ''
  // Dropping places without a receiver keeps a missing `mac` from matching one, and lets
  // `passed.recvId!` hold below.
  const places = store.find(Locations, { schoolID: schoolId }).filter(place => place.recvId)
  const watched = places.find(place => place.recvId === macId)
  if (watched) return show(response, 200, placePage(store, watched))
  const tag = store.first(IdTags, { schoolId, macId, active: 'Y' })
  if (!tag || tag.sDt > today()) return show(response, 404, paragraph(`No tag ${macId} is in use today.`))

  // False for a GET and undefined for an unknown code; both just show the tag's page.
  const passed = request.method === 'POST' && places.find(place => place.code === searchParams.get('at'))
  if (!passed) return show(response, 200, tagPage(store, tag, places))
  await store.change(() => recordSwipe(store, tag, passed.recvId!, new Date()))
  // The 303 makes the browser fetch the page with GET, so its timed refresh does not post the
  // swipe again. A location that begins with "?" keeps the path, and with it the ticket.
  response.writeHead(303, { location: `?${new URLSearchParams({ mac: macId })}` }).end()
}

const tagPage = (store: Store, { schoolId, macId }: IdTag, places: SchlLocation[]) =>
  html`${heading(`Tag ${macId} today`)}${table(
    movementsOf(store, schoolId, macId, today()),
    [
      ['Place', stay => stay.topic],
      ['In', stay => stay.inTimestamp],
      ['Out', stay => stay.outTimestamp],
    ],
    'No receiver has seen it yet.',
  )}<form method="post">${paragraph('Swipe it at')}${places.map(
    ({ code = '', desc }) =>
      html`<button formaction="?${String(new URLSearchParams({ mac: macId, at: code }))}">${desc}</button>`,
  )}</form>`

const placePage = (store: Store, { schoolID, desc, recvId }: SchlLocation) =>
  html`${heading(`${desc} today`)}${table(
    swipesOn(store, schoolID, today())
      .filter(swipe => swipe.recvId === recvId)
      .reverse(),
    [
      ['Time', swipe => timeOf(swipe.at)],
      ['Tag', swipe => swipe.macId],
    ],
    'No tag has passed yet.',
  )}`

function show(response: ServerResponse, status: number, content: Markup) {
  response.writeHead(status, { 'content-type': 'text/html; charset=utf-8', 'cache-control': 'no-store', refresh: '15' })
  response.end(
    String(html`<!doctype html><html lang="en"><meta name="viewport" content="width=device-width"><title>Live tracking</title>
<style>
  body { font: 16px system-ui, sans-serif; max-width: 32rem; margin: 1rem auto; padding: 0 1rem }
  table { width: 100%; border-collapse: collapse }
  th, td { padding: .5rem 0; border-bottom: 1px solid #ddd; text-align: left }
  button { font: inherit; min-height: 40px; margin: 0 .5rem .5rem 0 }
</style>
<main>${content}<p><small>This page stands in for that of a tag provider.</small></p></main></html>`),
  )
}

export const pages = { [standIn]: answer }
