/*
 * Lets someone pick a student, an employee or a location and follow the tag that belongs to it.
 * `Tracking` loads the lists of choices and keeps the pick in one signal; the chosen value is a
 * string with parts split by '|', which `Place` and `Person` take apart. Both offer live tracking
 * through `Live`, at the address the school's lists bring along. A person also gets a history for
 * one day, which opens in the slide panel `trackinginfo`.
 */
import { useSignal } from '@preact/signals'
import { History, Radar } from 'lucide-preact'
import { today } from '../../../contract/days.ts'
import { inPhone } from '../../core/device/index.ts'
import { openLink, wholeAddress } from '../../core/navigation/links.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { state } from '../../core/person/state.ts'
import { useAnswer } from '../../core/service/answers.ts'
import { call } from '../../core/service/connection.ts'
import { asking } from '../../core/work/actions.ts'
import { toast } from '../../core/work/notices.ts'
import { ActionButton, FaceButton } from '../../kit/ActionButton.tsx'
import { Chooser } from '../../kit/form/Chooser.tsx'
import { QuestionInput } from '../../kit/Notices.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Shown } from '../../kit/states.tsx'

/**
 * The keys do triple duty: they are the radio values, the type `Tracked` and the names of the
 * lists in the service's answer. Renaming one here breaks the lookup `lists[kind]`.
 */
const kinds = { std: 'Student', emp: 'Staff', loc: 'Location' }
type Tracked = keyof typeof kinds

/** Where a tag is and has been, and who passes a place. */
export default function Tracking() {
  const choices = useAnswer('getDataTracking', state.school)
  // Kind and value share one signal so that they change together, and a value never stands beside
  // a kind it wasn't picked from.
  const choice = useSignal<{ kind?: Tracked; value?: string }>({})
  const { kind, value } = choice.value
  return (
    <Page title="Tracking" icon={Radar}>
      <Shown of={choices}>
        {lists => (
          <>
            <Card>
              <QuestionInput
                type="radio"
                label="Tracking For"
                autofocus={false}
                choices={Object.entries(kinds).map(([value, label]) => ({ value, label }))}
                value={kind}
                onValue={chosen => {
                  // Leaves `value` out on purpose: a student's value read as a location would put
                  // its parts in the wrong places. The cast holds because the choices are built
                  // from `kinds`.
                  choice.value = { kind: chosen as Tracked }
                }}
              />
              {kind && (
                <div class="mt-3">
                  <Chooser
                    label={`Select ${kinds[kind]}`}
                    options={lists[kind]}
                    value={value}
                    onValue={chosen => {
                      choice.value = { kind, value: chosen }
                    }}
                  />
                </div>
              )}
            </Card>
            {kind && value && (
              <Card>
                {kind === 'loc' ? (
                  <Place of={value} turl={lists.turl} />
                ) : (
                  <Person kind={kind} of={value} turl={lists.turl} />
                )}
              </Card>
            )}
          </>
        )}
      </Shown>
    </Page>
  )
}

interface Chosen {
  /** The value of the choice. */
  of: string
  turl: string | undefined
}

function Place({ of, turl }: Chosen) {
  // The first part is skipped: 'x|Gate|A1' gives desc 'Gate' and mac 'A1'. Without a third part
  // `mac` is an empty string.
  const [, desc, mac = ''] = of.split('|')
  return (
    <>
      <p class="mb-3">
        Click the button below to track live movement in location {desc} having macId {mac}
      </p>
      <Live turl={turl} mac={mac} />
    </>
  )
}

function Person({ kind, of, turl }: Chosen & { kind: 'std' | 'emp' }) {
  // A person has one part more than a location, `active`, ahead of the mac: 'x|Ann|Y|A1' gives
  // 'Ann', 'Y' and 'A1'.
  const [, desc = '', active, mac = ''] = of.split('|')
  const who = `${kind === 'std' ? 'Student' : 'Employee'} ${desc}`
  // Anything but 'Y' ends here, so neither button appears for someone without an active tag.
  if (active !== 'Y') return <p>{who} does not have macId for tracking</p>
  // `run` returns the asked date together with the movements, because `after` spreads both into
  // the panel next to `desc` and `mac`; these four are the props `Trackinginfo` expects.
  return (
    <>
      <p class="mb-3">
        Click the button below to track movement for {who} having macId {mac}
      </p>
      <div class="flex flex-wrap gap-2">
        <Live turl={turl} mac={mac} />
        <ActionButton
          label="Tracking History"
          icon={History}
          look="soft"
          ask={asking.text('Select Date to get Tracking History', {
            type: 'date',
            value: today(),
            missing: 'You need to select a date :)',
          })}
          run={async dt => ({ dt, info: (await call('tagTimeLine', state.school!, kind, mac, dt)).res })}
          wait="Please be patient, it might take some time"
          done="Got the Data "
          failed="Not able to get data "
          after={found => slidePanel.showPanel('trackinginfo', { desc, mac, ...found })}
          toast
        />
      </div>
    </>
  )
}

function Live({ turl, mac }: { turl: string | undefined; mac: string }) {
  function open() {
    // The mac is encoded so that its special characters survive the query: 'A4:C1' is sent as
    // 'A4%3AC1'. Without `turl` no address is built.
    const address = turl && wholeAddress(`${turl}/?mac=${encodeURIComponent(mac)}`)
    // An absent address and one that doesn't start with 'http' both end in the error notice.
    if (address?.startsWith('http')) openLink({ address, in: inPhone ? 'system' : 'window' })
    else toast.error('The school has no usable "Tag Company URL" in its options.', 'Error!')
  }
  return <FaceButton label="Live Tracking" icon={Radar} onClick={open} />
}
