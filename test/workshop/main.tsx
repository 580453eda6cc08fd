import './main.css'
import { type ComponentType, render } from 'preact'
import { receivePrintPage } from '../../client/core/navigation/printing.ts'
import { personKnown } from '../../client/core/person/session.ts'
import { account, call, connect } from '../../client/core/service/connection.ts'
import { groundLData } from '../../client/core/service/deviceStore.ts'
import { watchKeys } from '../../client/core/work/keys.ts'
import { watchTaps } from '../../client/core/work/taps.ts'
import { Notices } from '../../client/kit/Notices.tsx'

/**
 * The parts that screens are made of, each at work on a page of its own: for trying them, and for the journeys.
 * It is no part of what people get.
 */
const pieces = import.meta.glob<{ default: ComponentType }>(['./*.tsx', '!./main.tsx'])

const name = new URLSearchParams(location.search).get('piece')
const person = new URLSearchParams(location.search).get('as') ?? 'teacher'

await groundLData.open()
receivePrintPage()
watchKeys()
watchTaps()
connect()
if (account.value === null) await call('signIn', person, 'orbilane')
const Piece = name && (await pieces[`./${name}.tsx`]?.())?.default

function Workshop() {
  if (!personKnown.value) return null
  return (
    <main class="mx-auto grid max-w-5xl grid-cols-1 gap-4 p-4">
      {Piece ? (
        <Piece />
      ) : (
        Object.keys(pieces).map(path => {
          const piece = path.slice(2, -4)
          return (
            <a key={piece} class="link" href={`?piece=${piece}`}>
              {piece}
            </a>
          )
        })
      )}
      <Notices />
    </main>
  )
}

render(<Workshop />, document.body)
