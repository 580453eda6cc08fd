import type { ComponentChildren } from 'preact'
import { type LayoutName, type RegionName, type View, WideScreen } from '../core/navigation/route.ts'
import { slidePanel } from '../core/navigation/slidePanel.ts'
import { state } from '../core/person/state.ts'
import { account } from '../core/service/connection.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { focusContent } from '../core/work/keys.ts'
import { late, NotLoaded } from '../kit/late.tsx'
import Header from './Header.tsx'
import { Offline } from './Offline.tsx'
import { Region } from './Region.tsx'
import Sklfooter1 from './Sklfooter1.tsx'
import Sklheader from './Sklheader.tsx'
import Sklheader1 from './Sklheader1.tsx'
import SlidePanel from './SlidePanel.tsx'

const Clstop = late(() => import('./Clstop.tsx'), {
  Meanwhile: () => <div class="h-[49px] border-base-300 border-b bg-base-100" />,
})

interface Frame {
  top?: () => ComponentChildren
  /** The panel that screens open over the page. */
  panel?: boolean
  classStrip?: boolean
  /** Side by side, each scrolling on its own, with their shares of the width. Else the page scrolls as one. */
  columns?: Partial<Record<RegionName, string>>
  bottom?: boolean
}

const frames: Record<LayoutName, Frame> = {
  basicLayout: { top: Header, panel: true },
  basicLayout1: { top: Sklheader, panel: true, columns: { main: '1fr' }, bottom: true },
  basicLayout2: { top: Sklheader, panel: true },
  basicLayout21: { bottom: true },
  basicLayout3: { top: Sklheader, panel: true, columns: { main: '1fr' } },
  basicLayout4: { top: Sklheader, panel: true, columns: { left: '1fr', right: '2fr' }, bottom: true },
  basicLayout5: { top: Sklheader, panel: true, columns: { main: '1fr' }, bottom: true },
  basicLayout7: {
    top: Sklheader,
    panel: true,
    classStrip: true,
    // A sixth of the width, as long as words have room there.
    columns: { left: 'max(11rem, 100% / 6)', right: '1fr' },
    bottom: true,
  },
  basicLayout711: { top: Sklheader, panel: true, classStrip: true, bottom: true },
  basicLayout8: {
    top: Sklheader,
    panel: true,
    classStrip: true,
    columns: { middle: '5fr', right: '1fr' },
    bottom: true,
  },
  basicLayout9: { top: Sklheader1, panel: true, bottom: true },
  basicLayoutPrint: {},
}

/** In the order in which a layout without columns shows them; "full" is for visitors. */
const order: RegionName[] = ['full', 'left', 'before', 'main', 'after', 'right']

export function Layout({ layout, regions, missing }: View) {
  // Screens go by the school and the class that the page is about.
  useSubscription('sklweb', state.school)
  useSubscription('classesone', state.class)
  const { top: Top, panel, classStrip, columns, bottom } = frames[layout]
  const names = columns ? (Object.keys(columns) as RegionName[]) : order
  return (
    <div class={layout === 'basicLayoutPrint' ? 'paper' : 'frame'}>
      {Top && (
        <>
          <button type="button" class="skip" onClick={() => focusContent()}>
            Skip to content
          </button>
          <Top />
        </>
      )}
      <Offline />
      {classStrip && <Clstop />}
      <main
        class={columns ? 'columns' : 'whole'}
        // There the side panel covers all of it.
        inert={panel && slidePanel.inView.value && !WideScreen.value}
        style={
          columns && {
            gridTemplateColumns: Object.values(columns)
              .map(share => `minmax(0, ${share})`)
              .join(' '),
          }
        }
      >
        {missing && <NotLoaded why={missing} class="m-4 self-start" />}
        {names.map(name => {
          const screen = regions[name]
          if (!screen || (name === 'full' && account.value)) return null
          // Turning a phone gives its one panel a neighbour, and must leave all that is open in it.
          return <Region key={name === 'right' ? 'main' : name} name={name} screen={screen} />
        })}
      </main>
      {panel && <SlidePanel />}
      {bottom && <Sklfooter1 />}
    </div>
  )
}
