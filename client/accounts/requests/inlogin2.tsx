/*
 * Welcomes a person who has no access yet, and lets `state.school` decide the middle of the page:
 * without a school there is the picker, with one the card for creating a request. Both directions
 * between the two go through `choose`. The person's own requests and the footer stay in either
 * case.
 */
import { LogOut, UserPen } from 'lucide-preact'
import { inPhone } from '../../core/device/index.ts'
import { choose } from '../../core/navigation/router.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { school, signOut } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { SklWeb } from '../../core/service/caches.ts'
import { config } from '../../core/service/config.ts'
import { Button } from '../../kit/Button.tsx'
import { DialogButton } from '../../kit/DialogButton.tsx'
import { Html } from '../../kit/Html.tsx'
import { Card } from '../../kit/Page.tsx'
import { AccessForm } from './AccessForm.tsx'
import { ChooseSchool } from './ChooseSchool.tsx'
import { OwnRequests } from './OwnRequests.tsx'

/** For people whom no school knows yet: they choose theirs, ask it for access and see what it says. */
export default function Inlogin2() {
  // The heading falls back to 'Welcome' while no school is chosen or its web page isn't in the
  // cache.
  const web = SklWeb.findOne({ sklID: state.school })
  return (
    <section class="mx-auto grid w-full max-w-lg grid-cols-1 gap-5 px-4 py-6">
      <h1 class="text-center font-semibold text-2xl">
        <Html of={web?.sklNameLong ?? 'Welcome'} />
      </h1>
      {state.school ? (
        <Ask />
      ) : (
        <ChooseSchool onChosen={school => choose({ school })}>
          Congrats your ID is created. Please select your school.
        </ChooseSchool>
      )}
      <OwnRequests title="Your requests" />
      <footer class="flex flex-wrap justify-center gap-2">
        <Button look="ghost" onClick={() => slidePanel.showPanel('userProfile')}>
          <UserPen size={18} />
          Manage your Profile
        </Button>
        <Button look="ghost" onClick={signOut}>
          <LogOut size={18} />
          Logout
        </Button>
      </footer>
    </section>
  )
}

/**
 * The dialog hands its `close` to the form as `after`, so the form can shut it when finished. The
 * link to `/askAccess` opens the screen where the same form also takes codes. In the phone app the
 * way back to the picker is left out.
 */
const Ask = () => (
  <Card title="Now create a request">
    <div class="grid gap-3">
      <p>
        You will need to enter Student Name, Class, Parent Detail and the registered contact details (phone, email) in
        the request. This is for the school to verify and give the required access.
      </p>
      <p>School may contact you for clarification.</p>
      <DialogButton label="Create Request" title="Request for Access">
        {close => <AccessForm after={close} />}
      </DialogButton>
      <div class="grid sm:grid-cols-2">
        <a class="btn btn-ghost" href="/askAccess">
          Use an access code
        </a>
        {!inPhone && (
          <Button look="ghost" onClick={() => choose({ school: undefined })}>
            Choose another school
          </Button>
        )}
      </div>
      <Contacts />
    </div>
  </Card>
)

function Contacts() {
  // Only the first contact counts. The empty list keeps the destructuring from failing when there
  // is no school or it has no contacts.
  const [office] = school()?.contact ?? []
  const mail = (address: string) => (
    <a class="link" href={`mailto:${address}`}>
      {address}
    </a>
  )
  // Address and number are tested apart, so the sentence still reads well with one or neither:
  // 'Mail to … or call your School if you have queries'. The quoted spaces are needed because JSX
  // drops blanks at line breaks.
  return (
    <p class="text-base-content/70 text-sm">
      Mail to {mail(config.supportMailAddress)}
      {office?.mailID && <> or {mail(office.mailID)}</>} or call your School
      {office?.mainContactMobile && (
        <>
          {' at '}
          <a class="link whitespace-nowrap" href={`tel:${office.mainContactMobile}`}>
            {office.mainContactMobile}
          </a>
        </>
      )}{' '}
      if you have queries
    </p>
  )
}
