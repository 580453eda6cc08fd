/*
 * Shows newsletters as HTML with one shared rule for clicks on links, whether the text is the
 * school's current one or an archived one handed in by a page.
 */
import { openLinkRule } from '../../core/navigation/links.ts'
import { school } from '../../core/person/session.ts'
import type { Asked } from '../../core/service/answers.ts'
import { Html } from '../../kit/Html.tsx'
import { Missing } from '../../kit/states.tsx'

const openLinks = openLinkRule({ leave: ['#', '#a'], meetings: true })

/** The text of a newsletter. Its links open beside the application. */
export const Newsletter = ({ of }: { of: string | undefined }) => (
  <Html class="overflow-x-auto" of={of} onClick={openLinks} />
)

export function CurrentNewsletter({ asked }: { asked: Asked }) {
  // No school and an empty announcement both end in the notice below.
  const text = school()?.announce
  return text ? <Newsletter of={text} /> : <Missing of={asked}>There is no newsletter at present.</Missing>
}
