import type { ComponentChildren } from 'preact'
import { type LayoutName, type View, WideScreen } from '../core/navigation/route.ts'
import { slidePanel } from '../core/navigation/slidePanel.ts'
import { state } from '../core/person/state.ts'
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
  /** The shares of the width that its regions have, each scrolling on its own. Else the page scrolls as one. */
  columns?: string[]
  bottom?: boolean
}

const onePanel: Frame = { top: Sklheader, panel: true, columns: ['1fr'], bottom: true }

const frames: Record<LayoutName, Frame> = {
  basicLayout: { top: Header, panel: true },
  basicLayout1: onePanel,
  basicLayout2: { top: Sklheader, panel: true },
  basicLayout21: { bottom: true },
  basicLayout3: { ...onePanel, bottom: false },
  basicLayout4: { ...onePanel, columns: ['1fr', '2fr'] },
  basicLayout5: onePanel,
  // A sixth of the width, as long as words have room there.
  basicLayout7: { ...onePanel, classStrip: true, columns: ['max(11rem, 100% / 6)', '1fr'] },
  basicLayout9: { top: Sklheader1, panel: true, bottom: true },
  basicLayoutPrint: {},
}

export function Layout({ layout, regions, missing }: View) {
  // Screens go by the school and the class that the page is about.
  useSubscription('sklweb', state.school)
  useSubscription('classesone', state.class)
  const { top: Top, panel, classStrip, columns, bottom } = frames[layout]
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
        style={columns && { gridTemplateColumns: columns.map(share => `minmax(0, ${share})`).join(' ') }}
      >
        {missing && <NotLoaded why={missing} class="m-4 self-start" />}
        {Object.entries(regions).map(([name, screen]) => (
          // Turning a phone gives its one panel a neighbour, and must leave all that is open in it.
          <Region key={name === 'right' ? 'main' : name} name={name} screen={screen} />
        ))}
      </main>
      {panel && <SlidePanel />}
      {bottom && <Sklfooter1 />}
    </div>
  )
}
