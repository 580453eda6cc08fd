/*
 * Renders the tiles with which a school presents itself. Pages of the application come from
 * tile(); the website and the social networks are written as objects, into which website() and
 * social() spread how the tile acts. The school's record decides at rendering which network tiles
 * show, and is read again when one of them is pressed.
 */
import {
  AtSign,
  BookOpenText,
  Camera,
  Clapperboard,
  FolderOpen,
  Globe,
  LibraryBig,
  MapPinned,
  Megaphone,
  MessageCircle,
  Newspaper,
  PartyPopper,
  ThumbsUp,
} from 'lucide-preact'
import type { School } from '../../contract/setup/school.ts'
import { inPhone } from '../core/device/index.ts'
import { linkTo } from '../core/navigation/addresses.ts'
import { escapeAddress, openLink, withScheme } from '../core/navigation/links.ts'
import { school } from '../core/person/session.ts'
import { shows } from '../core/school/features.ts'
import { ownSite } from '../core/school/ownSite.ts'
import { _ } from '../core/texts/index.ts'
import { toast } from '../core/work/notices.ts'
import { type Tile, Tiles, tile } from '../kit/Tiles.tsx'

/** What the school tells everybody about itself. */
export function TopHeaderSchl() {
  // No record, no section: website() needs the school's _id for its fallback address.
  const record = school()
  if (!record) return null
  return (
    <section class="grid gap-3">
      <h2 class="home-heading">Know your School</h2>
      <Tiles
        of={[
          { icon: Globe, lines: [_('schlHomeTile_info', 'Website')], when: shows('website'), ...website(record) },
          tile(BookOpenText, '/schlonboardlist', [_('schlHomeTile_30', 'School handbook')]),
          tile(PartyPopper, '/schleventlist', [_('schlHomeTile_38', 'Events Celebrations')]),
          tile(FolderOpen, '/resschl', [_('schlHomeTile_4', 'School Res.')]),
          tile(Newspaper, '/schoolnewsSmall', [_('schlHomeTile_10', 'Newsletter')]),
          tile(Megaphone, '/schlAnnounce', [_('schlHomeTile_11', 'Announcement')]),
          tile(MapPinned, '/schlDemo', [_('schlHomeTile_12', 'Demography')]),
          { icon: ThumbsUp, lines: [_('schlHomeTile_48', 'Facebook')], ...social('facebook') },
          { icon: Clapperboard, lines: [_('schlHomeTile_49', 'Youtube')], ...social('youtube', 'app') },
          { icon: MessageCircle, lines: ['Whatsapp'], ...social('whatsapp') },
          { icon: Camera, lines: ['Instagram'], ...social('insta', 'app') },
          { icon: AtSign, lines: ['Twitter'], ...social('twitter') },
          tile(LibraryBig, '/libForAll', ['Library']),
        ]}
      />
    </section>
  )
}

/**
 * Gives either an onPress or an href, never both. A school with a site of its own has that opened;
 * any other is led to its page within the application, under /b/ if optSklMini is set and under
 * /a/ if not. It returns no `when`, so spreading it leaves the website switch in force.
 */
function website(of: School): Partial<Tile> {
  const address = ownSite(of)
  return address
    ? { onPress: () => openLink({ address, in: 'app' }) }
    : { href: linkTo(of.optSklMini ? '/b/:id' : '/a/:id', of._id) }
}

/**
 * These are field names of the school's record, used as they stand to look up the address, so they
 * must match it letter for letter: 'insta', though the tile reads Instagram.
 */
type Network = 'facebook' | 'youtube' | 'whatsapp' | 'insta' | 'twitter'

/** The school's own page there; a phone opens some in the application and leaves the others to their own. */
const social = (network: Network, phone: 'app' | 'system' = 'system'): Partial<Tile> => ({
  when: !!school()?.[network],
  // Reads the address at the press, as the record may have changed since rendering, and reports an
  // error if it is gone. The scheme is added before escaping. The second argument of social()
  // counts on a phone only: youtube opens with 'app' there, facebook with 'system', and both with
  // 'window' elsewhere.
  onPress: () => {
    const address = school()?.[network]
    if (address) openLink({ address: escapeAddress(withScheme(address)), in: inPhone ? phone : 'window' })
    else toast.error('No link defined', 'error')
  },
})
