/*
 * Puts a school's public page together from its web record, the answer about admissions and what
 * the caller adds around the school's own text. The states come in a fixed order: a placeholder, a
 * notice for an unknown school, a bare footer without a web record, then the full page. The full
 * page itself comes in two steps, banners and thoughts first and the rest once the admissions
 * question is settled.
 */
import type { ComponentChildren } from 'preact'
import type { SklWeb as WebPage } from '../../contract/website/webPage.ts'
import { linkTo } from '../core/navigation/addresses.ts'
import { school } from '../core/person/session.ts'
import { state } from '../core/person/state.ts'
import { useAnswer } from '../core/service/answers.ts'
import { SklWeb } from '../core/service/caches.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { _ } from '../core/texts/index.ts'
import { Html } from '../kit/Html.tsx'
import { Missing } from '../kit/states.tsx'
import { Thoughts } from '../kit/Thoughts.tsx'
import { NarrowBanner, WideBanner } from './Banner.tsx'
import { NewsTab } from './News.tsx'
import { Section } from './Section.tsx'
import { Sklfooter } from './Sklfooter.tsx'

interface Props {
  /** What stands above and below the words that the school says about itself. */
  above?: (web: WebPage) => ComponentChildren
  below?: (web: WebPage) => ComponentChildren
}

/** What a school shows to everyone, from its web record and its news. */
export function SchoolSite({ above, below }: Props) {
  // Kept for the notice about a missing school; the placeholder waits for the second subscription
  // instead.
  const known = useSubscription('sklweb', state.school)
  const { ready } = useSubscription('sklwebfull', state.school)
  // An error counts as settled below: the rest of the page then appears without the link, and a
  // failed call doesn't hold it back.
  const admissions = useAnswer('chkAdm', state.school)
  const web = SklWeb.findOne({ sklID: state.school })
  // This has to come before the two checks below. Until the data is ready, a missing school or
  // record may simply not have arrived.
  if (!ready)
    return (
      <div class="skeleton h-[max(30vh,200px)] rounded-none min-[36rem]:h-[80vh]" role="status">
        <span class="sr-only">..Loading..</span>
      </div>
    )
  if (!school()) return <Missing of={known}>There is no school at this address.</Missing>
  // The footer copes without a web record, so it can stand alone here.
  if (!web) return <Sklfooter />
  return (
    <>
      <WideBanner web={web} class="max-[36rem]:hidden" />
      <NarrowBanner web={web} pans class="min-[36rem]:hidden" />
      <Thoughts class="mx-auto max-w-6xl px-7 md:px-10 py-2" />
      {/* What stands below the link waits for it, so that nothing moves down. */}
      {(admissions.value || admissions.error) && (
        <>
          {admissions.value?.open && (
            <p class="p-4 text-center">
              <a class="btn btn-error" href={linkTo('/applyadmission/:id', state.school!)}>
                {_('skl2_1', 'Admissions open - Click to know more')}
              </a>
            </p>
          )}
          <NewsTab />
          {above?.(web)}
          <Section id="vision" title={_('skl2_0', 'About Us')} background={web.mbackgroundColor}>
            <Html class="mx-auto w-full max-w-3xl" of={web.sklMainMsg} />
          </Section>
          {below?.(web)}
          <Sklfooter />
        </>
      )}
    </>
  )
}
