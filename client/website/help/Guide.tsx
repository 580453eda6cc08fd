/*
 * Explains the tiles of the home, class and student menus and ends with a button for asking a
 * query. The lists are built during rendering, so texts, role and counts are those of the moment.
 * Each menu becomes a card, which leaves out the entries that are switched off and draws the
 * others as rows.
 */
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { state } from '../../core/person/state.ts'
import { config } from '../../core/service/config.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Button } from '../../kit/Button.tsx'
import { OutsideLink } from '../../kit/OutsideLink.tsx'
import { Card } from '../../kit/Page.tsx'
import { classMenu, type Entry, homeMenu, studentMenu } from './entries.ts'

/** What the tiles of the three menus are for. */
export function Guide() {
  // Called for its effect alone: the menus are drawn without waiting for it.
  useSubscription('sklwebmini', state.school)
  return (
    <>
      <Menu title="Home Menu" entries={homeMenu()} />
      <Menu title="Class Menu" entries={classMenu()} />
      <Menu title="Student Menu" entries={studentMenu()} />
      <p class="flex flex-wrap items-center justify-center gap-3">
        Is something still unclear?
        <Button onClick={() => slidePanel.showPanel('contactFormTemplate')}>{_('sklfooter_1', 'Ask a Query?')}</Button>
      </p>
    </>
  )
}

/**
 * The condition is compared with false because an entry may leave it out: undefined !== false
 * keeps the tile, while a plain truth test would empty the class and student menus. The index
 * counts hidden entries too, so the keys of the others stay put when a tile comes or goes.
 */
const Menu = ({ title, entries }: { title: string; entries: Entry[] }) => (
  <Card title={title}>
    <p class="mb-4 text-base-content/70 text-sm">
      What the tiles of the {title.toLowerCase()} open. You may not see all of them: that depends on your role and on
      what your school has switched on.
      {config.helpSiteAddress && (
        <>
          {' '}
          There is more help at <OutsideLink to={config.helpSiteAddress} />.
        </>
      )}
    </p>
    <ul class="grid grid-cols-[repeat(auto-fill,minmax(min(17rem,100%),1fr))] gap-x-6 gap-y-4">
      {entries.map((entry, index) => entry.when !== false && <Explained key={index} {...entry} />)}
    </ul>
  </Card>
)

/**
 * The double negation turns a count of 0 into false, which renders nothing; 0 by itself would be
 * printed as text beside the icon.
 */
const Explained = ({ icon: Icon, title, text, count }: Entry) => (
  <li class="flex items-start gap-3">
    <span class="tile-icon relative shrink-0">
      <Icon size={20} />
      {!!count && <span class="badge badge-error badge-sm absolute -top-1.5 -right-2 px-1.5">{count}</span>}
    </span>
    <div>
      <h3 class="font-semibold">{title}</h3>
      <p class="text-base-content/70 text-sm">{text}</p>
    </div>
  </li>
)
