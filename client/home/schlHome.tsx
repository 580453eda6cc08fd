import { useEffect } from 'preact/hooks'
import { personKnown, usrRole } from '../core/person/session.ts'
import { state } from '../core/person/state.ts'
import { Notifications } from '../core/service/caches.ts'
import { question } from '../core/service/connection.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { _ } from '../core/texts/index.ts'
import { Thoughts } from '../kit/Thoughts.tsx'
import { offered, Tiles } from '../kit/Tiles.tsx'
import { officeOptions, quickOptions } from './homeTiles.ts'
import { useReminders } from './reminders.ts'
import { TopHeader } from './TopHeader.tsx'
import { TopHeaderEmp } from './TopHeaderEmp.tsx'
import { TopHeaderLevel2 } from './TopHeaderLevel2.tsx'
import { TopHeaderSchl } from './TopHeaderSchl.tsx'
import { WhoAreYou } from './WhoAreYou.tsx'

/** Where everybody of a school lands: what waits, and the ways to children, classes, the own work and the school. */
export default function SchlHome() {
  useSubscription('schools')
  useSubscription('sklwebmini', state.school)
  useSubscription('messagesApproveNew')
  // What shows depends on the school's switches: without them half of the tiles would come only to go again.
  const isReady = useSubscription('sklweb', state.school).ready && personKnown.value
  useEffect(() => {
    // Both bring the person's own records up to date. Where they fail, yesterday's will do.
    void question('usrAList').catch(() => {})
    void question('chkcampPresent', new Date()).catch(() => {})
  }, [])

  useReminders(personKnown.value ? Notifications.find() : undefined, Notifications.note)

  const role = usrRole.value
  const office = offered(officeOptions())
  return (
    <>
      <TopHeader />
      <div class="home-content">
        {isReady ? (
          <>
            <Thoughts between=" , " />
            <WhoAreYou />
            <h2 class="home-heading">Quick Options</h2>
            <Tiles of={quickOptions()} />
            {(role?.student || role?.parent) && <TopHeaderLevel2 />}
            <TopHeaderEmp />
            <TopHeaderSchl />
            {office.length > 0 && (
              <>
                <h2 class="home-heading">{_('schlHomeTile_16', 'Other options')}</h2>
                <Tiles of={office} />
              </>
            )}
          </>
        ) : (
          <Outline />
        )}
      </div>
    </>
  )
}

/** What will stand there. */
const Outline = () => (
  <>
    <div class="skeleton h-10" />
    <div class="skeleton h-4 w-28" />
    <div class="tiles">
      {Array.from({ length: 12 }, (_, tile) => (
        <div key={tile} class="skeleton h-26 rounded-box" />
      ))}
    </div>
  </>
)
