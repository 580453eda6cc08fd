/*
 * Greets visitors with the picture, name, slogan and news of the school whose id is in state, and
 * leads them to the sign-in or to the school's site. What it shows about the school is read from
 * the client's caches, so nothing is asked of the server here. The button for the site decides its
 * target only when it is pressed.
 */
import { Globe, LogIn } from 'lucide-preact'
import { formatDay } from '../../../contract/days.ts'
import { linkTo } from '../../core/navigation/addresses.ts'
import { openLink } from '../../core/navigation/links.ts'
import { go } from '../../core/navigation/router.ts'
import { school } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { smallNameOf } from '../../core/school/helpers.ts'
import { ownSite } from '../../core/school/ownSite.ts'
import { SchoolNews, SklWeb } from '../../core/service/caches.ts'
import { _ } from '../../core/texts/index.ts'
import { Button } from '../../kit/Button.tsx'
import { Html } from '../../kit/Html.tsx'
import { Thoughts } from '../../kit/Thoughts.tsx'
import Inlogin from './inlogin.tsx'

/** How a school greets those who are not signed in; the plain sign-in where it has no page of its own. */
export default function Skllogin() {
  // The same lookup decides between this page and the plain sign-in, which therefore also appears
  // while the record isn't in the cache.
  const web = SklWeb.findOne({ sklID: state.school })
  if (!web) return <Inlogin />
  // Newest first. An empty result leaves out the whole section, heading included.
  const news = SchoolNews.find({ schoolId: state.school, recType: 'news' }, { sort: { creationDate: -1 } })
  return (
    <article class="mx-auto grid w-full max-w-lg grid-cols-1 gap-4 bg-base-100 pb-8 sm:my-6 sm:overflow-hidden sm:rounded-box sm:shadow-sm">
      <img src={web.sklMainImg || '/i1.png'} alt="" class="h-48 w-full object-cover" />
      <header class="grid gap-1 px-4 text-center">
        <h1 class="font-semibold text-2xl">
          <Html of={smallNameOf(web)} />
        </h1>
        <div class="text-base-content/70">
          <Html of={web.sklSlogan} />
        </div>
      </header>
      <Thoughts class="bg-accent/15 pl-4 text-sm" />
      <div class="grid gap-3 px-4">
        <p class="text-center">
          {_('skllogin_0', 'Welcome to')} <Html of={smallNameOf(web)} class="inline" /> {_('skllogin_1', 'mobile app')}
        </p>
        <a class="btn btn-primary" href="/sign-in2">
          <LogIn size={18} />
          {_('skllogin_3', 'Sign in')}
        </a>
        <Button look="soft" onClick={openSite}>
          <Globe size={18} />
          {_('skllogin_5', 'School site')}
        </Button>
      </div>
      {news.length > 0 && (
        <section class="grid gap-4 px-4">
          <h2 class="text-center font-semibold text-lg">{_('skllogin_6', 'School News')}</h2>
          {news.map(({ _id, creationDate, msgSubject, msg }) => (
            <article key={_id}>
              <h3 class="font-medium">
                {formatDay(creationDate)} {msgSubject}
              </h3>
              <Html of={msg} class="text-base-content/70" />
            </article>
          ))}
        </section>
      )}
    </article>
  )
}

/** The school's own website, or its pages here. */
function openSite() {
  // May be missing, so the steps below have to work without it.
  const of = school()
  // Stays empty both when there is no school record and when the school has no site of its own;
  // either way the pages here are opened.
  const address = of && ownSite(of)
  // A site of its own wins over the pages here. Among those, optSklMini picks '/b/:id', and
  // without it or without a record it is '/a/:id', filled with the id from state.
  if (address) openLink({ address, in: 'app' })
  else go(linkTo(of?.optSklMini ? '/b/:id' : '/a/:id', state.school!))
}
