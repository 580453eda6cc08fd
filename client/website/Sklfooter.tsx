/*
 * Closes a school's pages with its contact details, a button for asking a query, and a map where
 * there is a position to show. Text and colour come from the web record and the position from the
 * school itself, so either can be absent without the other. The map begins as an empty box, and an
 * observer fills it when the box comes into view.
 */
import { useSignal } from '@preact/signals'
import { useEffect, useRef } from 'preact/hooks'
import { type Position, readPosition } from '../../contract/position.ts'
import { slidePanel } from '../core/navigation/slidePanel.ts'
import { school } from '../core/person/session.ts'
import { state } from '../core/person/state.ts'
import { SklWeb } from '../core/service/caches.ts'
import { _ } from '../core/texts/index.ts'
import { Html } from '../kit/Html.tsx'
import { MapView } from '../kit/map/MapView.tsx'
import { colours } from './looks.ts'

/** The end of a school's pages: how to reach the school, and where it is. */
export function Sklfooter() {
  const web = SklWeb.findOne({ sklID: state.school })
  // Without a readable position the whole map section is left out, its heading too.
  const at = readPosition(school()?.location)
  return (
    <footer class="school-colours" style={colours(web?.sklContactClr)}>
      <div class="mx-auto grid max-w-6xl gap-8 px-7 md:px-10 py-10 md:grid-cols-2">
        <section class="grid content-start justify-items-start gap-4">
          <h2 class="font-bold text-xl">{_('sklfooter_0', 'Contact Details')}</h2>
          <Html of={web?.sklContact} />
          <button type="button" class="btn" onClick={() => slidePanel.showPanel('contactFormTemplate')}>
            {_('sklfooter_1', 'Ask a Query?')}
          </button>
        </section>
        {at && (
          <section class="grid gap-4">
            <h2 class="font-bold text-xl">{_('sklfooter_2', 'Location Map')}</h2>
            <LocationMap at={at} />
          </section>
        )}
      </div>
      <div class="border-current/20 border-t">
        <p class="mx-auto flex min-h-12.5 max-w-6xl items-center justify-between gap-4 px-7 md:px-10 text-sm">
          <span>Orbilane © {new Date().getFullYear()}</span>
          <a class="link link-hover py-3" href="/aboutorbilane">
            {_('sklfooter_4', 'About')} Orbilane
          </a>
        </p>
      </div>
    </footer>
  )
}

/** Maps are heavier than the rest of the page: this one comes when somebody gets that far. */
function LocationMap({ at }: { at: Position }) {
  const frame = useRef<HTMLDivElement>(null)
  // Goes from false to true and never back, so scrolling away doesn't take the map down again.
  const seen = useSignal(false)
  // The empty dependency list sets up one observer for the life of the component, and the cleanup
  // ends it on unmount.
  useEffect(() => {
    const watch = new IntersectionObserver(entries => {
      if (entries.some(entry => entry.isIntersecting)) seen.value = true
    })
    // The box below is rendered without a condition, so the ref is set by the time the effect
    // runs.
    watch.observe(frame.current!)
    return () => watch.disconnect()
  }, [])
  // The box has the map's height from the start, so the page doesn't move when the map comes in.
  return (
    <div ref={frame} class="h-64">
      {seen.value && <MapView class="h-64" centre={at} zoom={15} marks={[{ at, look: { dot: '#f03', radius: 5 } }]} />}
    </div>
  )
}
