/*
 * Draws the banner at the top of the home page. The school's picture fills the background, with a
 * dark gradient over it that keeps the white text readable, and the person's photo, the school's
 * small name and the welcome lie on top.
 */
import { displayName, school, user } from '../core/person/session.ts'
import { state } from '../core/person/state.ts'
import { smallNameOf } from '../core/school/helpers.ts'
import { SklWeb } from '../core/service/caches.ts'
import { _ } from '../core/texts/index.ts'
import { Html } from '../kit/Html.tsx'
import { orPlaceholder, Photo } from '../kit/Photo.tsx'

/** The school's picture and name, and a welcome. */
export function TopHeader() {
  // May find nothing, and then there is no picture and the primary colour shows through. If the
  // school is found but its sklMainImgS is empty, /i1.png is used.
  const web = SklWeb.findOne({ sklID: state.school })
  // Without a logo the small image is left out altogether; orPlaceholder is only for one that
  // fails to load.
  const logo = school()?.pcloudlogo
  return (
    <header class="relative flex h-38 items-end gap-3 overflow-hidden bg-primary p-3 text-white">
      {web && <img src={web.sklMainImgS || '/i1.png'} alt="" class="absolute inset-0 size-full object-cover" />}
      <div class="absolute inset-0 bg-linear-to-t from-black/85 via-black/50 via-45% to-80%" />
      <div class="relative rounded-full bg-white">
        <Photo of={user.value?.profile?.picture} name={displayName()} />
      </div>
      <div class="relative min-w-0 grow">
        <div class="flex h-5 items-center gap-1.5 text-sm">
          {logo && (
            <img src={logo} alt="" class="size-5 rounded-full bg-white object-contain" onError={orPlaceholder} />
          )}
          <Html of={smallNameOf(web)} class="truncate **:text-inherit!" />
        </div>
        <h1 class="line-clamp-2 text-lg leading-snug">
          {_('schlHomeWelcome', 'Welcome')} <b>{displayName()}</b>
        </h1>
      </div>
    </header>
  )
}
