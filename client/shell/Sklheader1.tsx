import { state } from '../core/person/state.ts'
import { SklWeb } from '../core/service/caches.ts'
import { Html } from '../kit/Html.tsx'

/** The short top bar of the public admission pages: the school's colour and name. */
export default function Sklheader1() {
  const web = SklWeb.findOne({ sklID: state.school })
  return (
    <header class="top-bar justify-center font-semibold">
      <Html of={web?.sklNameShort} />
    </header>
  )
}
