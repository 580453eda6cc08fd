/*
 * Receives the applicants of one school and lets them start an application or get back to an
 * earlier one. Applyadmission decides what to show from the server's answer and from whether
 * somebody is retrieving: with admissions closed the page still appears for those who retrieve,
 * but without the two buttons. Retrieval collects the details, asks the server and hands the
 * matches to Found, which links to each of them. The retrieving flag lives at module level, so it
 * survives leaving the page but not a reload.
 */
import { signal, useSignal } from '@preact/signals'
import { GraduationCap } from 'lucide-preact'
import { useEffect, useRef } from 'preact/hooks'
import type { Retrieved } from '../../contract/admissions/calls.ts'
import { address } from '../core/navigation/router.ts'
import { school } from '../core/person/session.ts'
import { state } from '../core/person/state.ts'
import { ldate } from '../core/school/helpers.ts'
import { useAnswer } from '../core/service/answers.ts'
import { call } from '../core/service/connection.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { toast } from '../core/work/notices.ts'
import { useTask } from '../core/work/tasks.ts'
import { Button } from '../kit/Button.tsx'
import { Html } from '../kit/Html.tsx'
import { Card, Page } from '../kit/Page.tsx'
import { Missing, Shown } from '../kit/states.tsx'
import { Table } from '../kit/Table.tsx'
import { TextField } from '../kit/TextField.tsx'
import { addressOf } from './application.ts'
import { Closed, StatusBadge, SubmitBy, ViewLink } from './Parts.tsx'

/** Whoever has once asked for an application finds the area open on coming back. */
const retrieving = signal(false)

/** A school's door for applicants: what it tells them, the way to the form, and the way back to an application. */
export default function Applyadmission() {
  const known = useSubscription('sklweb', state.school)
  const admissions = useAnswer('chkAdmOpt', state.school)
  // The presence of find in the query is enough, even without a value, so a link can open the area
  // directly.
  const isRetrieving = retrieving.value || 'find' in address.value.query
  const retrieval = useRef<HTMLDivElement>(null)
  // Stands after the hooks above, which have to run in the same order on every render.
  if (!school()) return <Missing of={known}>There is no school at this address.</Missing>

  const check = () => {
    retrieving.value = true
    // On the first press the area isn't in the page until the changed signal has been rendered.
    // The timeout lets that happen; done at once, there would be no input to focus.
    setTimeout(() => {
      // preventScroll keeps the browser from jumping to the input, which would spoil the smooth
      // scroll that follows.
      retrieval.current?.querySelector('input')?.focus({ preventScroll: true })
      retrieval.current?.scrollIntoView({ behavior: 'smooth' })
    })
  }
  return (
    <Shown of={admissions}>
      {({ open, admitEnd, aboutSchool, admitTerms, admitTermsEligibility }) =>
        open || isRetrieving ? (
          <Page title={`Admissions at ${school()?.schoolName}`} icon={GraduationCap}>
            <div class="card-box grid gap-4 empty:hidden">
              {[aboutSchool, admitTerms, admitTermsEligibility].map(
                (text, row) => text && <Html key={row} of={text} />,
              )}
              <SubmitBy of={{ admitEnd }} />
            </div>
            {open && (
              <div class="flex flex-wrap justify-center gap-2">
                <a class="btn btn-primary max-sm:grow" href={`/admitEnter?s=${state.school}`}>
                  Apply Now!
                </a>
                <Button look="soft" class="max-sm:grow" onClick={check}>
                  Check my Application!
                </Button>
              </div>
            )}
            <div ref={retrieval} class="scroll-mt-16">
              {isRetrieving && <Retrieval key={state.school} />}
            </div>
          </Page>
        ) : (
          <Closed />
        )
      }
    </Shown>
  )
}

const noneFound =
  'There is an error. We do not have any Applications with the details given. Contact School if problem persists'

/**
 * The parent keys this by school, so another school starts with empty fields and no results.
 */
function Retrieval() {
  const typed = useSignal({ appid: '', email: '', accessCode: '' })
  const found = useSignal<Retrieved[]>([])
  // Makes the value and the change handler of one field, to be spread into its TextField.
  const input = (name: keyof typeof typed.value) => ({
    value: typed.value[name],
    onValue: (value: string) => {
      // A signal notifies when its value is replaced. Changing a property in place would leave the
      // fields and their aria-required hints stale, so each change makes a new object.
      typed.value = { ...typed.value, [name]: value }
    },
  })
  const retrieve = useTask(
    async () => {
      const { appid, email, accessCode } = typed.value
      // The password is needed, and at least one of number and e-mail. With everything blank the
      // messages are joined to 'Enter Password. Enter the Application No or the Email'; with a
      // password and an e-mail both items are false and the task goes on.
      const missing = [!accessCode && 'Enter Password', !appid && !email && 'Enter the Application No or the Email']
      // Returning here leaves earlier results on screen, since found hasn't been touched yet.
      if (missing.some(Boolean)) return void toast.error(missing.filter(Boolean).join('. '))
      // Whichever of number and e-mail is blank gets a fixed filler, so that both go out as
      // non-empty text.
      const claim = { accessCode, appid: appid || 'AAAAAA', email: email || '9999999', schoolId: state.school! }
      const { open, data } = await call('accessCodeAdm', claim)
      // An answer other than 'yes' counts as no matches, which also takes earlier results off the
      // screen.
      found.value = open === 'yes' ? data : []
      if (!found.value.length) toast.error(noneFound)
    },
    { failed: '' },
  )
  return (
    <Card>
      <form
        noValidate
        class="grid grid-cols-1 gap-4"
        onSubmit={event => {
          // Without this the browser would submit the form itself and load the page anew.
          event.preventDefault()
          void retrieve()
        }}
      >
        <p class="text-sm">
          Please enter the details so that we can check your application. You will need to enter either the Application
          Number or the Mail Id along with the password you had given on the application form you had submitted
        </p>
        <div class="grid gap-4 sm:grid-cols-3">
          <TextField
            label="Application No"
            placeholder="appId"
            autocapitalize="characters"
            aria-required={!typed.value.email}
            {...input('appid')}
          />
          <TextField
            label="Email"
            type="email"
            placeholder="Email"
            autocomplete="email"
            aria-required={!typed.value.appid}
            {...input('email')}
          />
          <TextField
            label="Password"
            type="password"
            placeholder="Password"
            autocomplete="current-password"
            {...input('accessCode')}
          />
        </div>
        <Button type="submit" class="sm:justify-self-start" busy={retrieve.busy}>
          Get My Application
        </Button>
        {found.value.length > 0 && <Found of={found.value} />}
        <p class="text-base-content/70 text-sm">
          Contact School {contactLine()} if you are facing problem retrieving your application.
        </p>
      </form>
    </Card>
  )
}

function Found({ of }: { of: Retrieved[] }) {
  // The effect below depends on the array itself, so it scrolls here again whenever a retrieval
  // replaces the results, not just when they first appear.
  const area = useRef<HTMLDivElement>(null)
  // On a phone it comes below the edge.
  useEffect(() => void area.current?.scrollIntoView({ behavior: 'smooth', block: 'center' }), [of])
  return (
    <div ref={area}>
      <Table
        rows={of}
        keyOf={each => each._id}
        columns={[
          ['Application Id', each => each.aId],
          ['Date', each => ldate(each.adata)],
          [
            'Action',
            each => (
              <a class="link link-primary" href={addressOf(each.aId, each._id)}>
                Open
              </a>
            ),
          ],
          ['Status', each => <StatusBadge of={each.status} />],
          ['View', each => <ViewLink applicationID={each.aId} _id={each._id} />],
        ]}
      />
    </div>
  )
}

function contactLine() {
  // Only the first contact is used, and an empty object stands in when the school or its contacts
  // are missing. With just a mobile number 123 the line is 'Tel:123'; with neither detail it is an
  // empty text.
  const { mainContactMobile, mailID } = school()?.contact?.[0] ?? {}
  return [mainContactMobile && `Tel:${mainContactMobile}`, mailID && `Mail:${mailID}`].filter(Boolean).join(' ')
}
