/*
 * Builds the help page from three sources: the school's contact data, asked for by school, the
 * addresses in the configuration, and the signed-in account. Each part stands by itself, so the
 * page is usable before the contact data arrives. The guide appears only for somebody who is
 * signed in.
 */
import { LifeBuoy, Mail, Phone } from 'lucide-preact'
import { slidePanel } from '../core/navigation/slidePanel.ts'
import { state } from '../core/person/state.ts'
import { useAnswer } from '../core/service/answers.ts'
import { config } from '../core/service/config.ts'
import { account } from '../core/service/connection.ts'
import { Card, Page } from '../kit/Page.tsx'
import { Signal } from '../kit/Signal.tsx'
import { Guide } from './help/Guide.tsx'

/** Where people find help: the school's office, the guides and the support team. */
export default function SupportOrbilane() {
  // There is no value until the answer comes, and the empty object keeps the destructuring from
  // throwing meanwhile.
  const { ph, mail } = useAnswer('getsklcontact', state.school).value ?? {}
  // The first sentence must read well with either contact missing. With only a mail address it
  // becomes “Contact School at (mail) for feedback”, and with neither, “at” and “or” drop out too.
  return (
    <Page title="Help and Contact Support" icon={LifeBuoy} actions={<Signal />}>
      <Card>
        <p class="leading-8">
          Contact School {(ph || mail) && 'at '}
          {ph && <Way icon={Phone} to={`tel:${ph}`} name={ph} />}
          {ph && mail && ' or '}
          {mail && <Way icon={Mail} to={`mailto:${mail}`} name={mail} />} for feedback, support or queries.
        </p>
      </Card>
      {config.helpSiteAddress && (
        <a class="link text-center" href={config.helpSiteAddress} target="_blank" rel="noreferrer">
          Click here for the help guide for application related information.
        </a>
      )}
      <Card>
        <p class="leading-8">
          You can also contact support team at{' '}
          <Way icon={Mail} to={`mailto:${config.supportMailAddress}`} name={config.supportMailAddress} /> or{' '}
          <button type="button" class="link link-primary" onClick={() => slidePanel.showPanel('schoolregis')}>
            Click here
          </button>{' '}
          to send query.
        </p>
      </Card>
      {account.value && <Guide />}
      <footer class="grid justify-items-center gap-1 py-4 text-base-content/70 text-sm">
        <img src="/favicon-32x32.png" alt="" />
        Powered by ORBILANE
      </footer>
    </Page>
  )
}

/**
 * The caller passes the full target with its scheme, such as tel: or mailto:, and the visible text
 * apart from it. The icon is renamed with a capital because JSX takes a lowercase tag for a plain
 * HTML element.
 */
const Way = ({ icon: Icon, to, name }: { icon: typeof Mail; to: string; name: string }) => (
  <a class="link link-primary wrap-anywhere inline-block max-w-full" href={to}>
    <Icon size={16} class="mr-1 inline align-text-bottom" />
    {name}
  </a>
)
