import { inPhone, openInApp, openInSystem } from '../device/index.ts'
import { config, rootAddress } from '../service/config.ts'

/** Which taps a screen leaves to the page. */
export interface LinkOptions {
  /** Taps on elements that carry a class belong to the screen's own controls; always so in a desktop browser. */
  guard?: boolean
  /** Forms of address that are left alone: "#" exactly, "#a" and "/" as beginnings; for the phone and for the web. */
  leave: readonly LeftAlone[]
  leaveOnWeb?: readonly LeftAlone[] | 'all'
  /** Video meetings open in the system browser. */
  meetings?: boolean
}
type LeftAlone = '#' | '#a' | '/'

/** The only kinds of address that open; a script is none of them. */
export const isSafe = (address: string) => /^(https?:|mailto:|tel:)/i.test(address.trim())

/** People write "www.school.example" and mean the site, not a page of this application. */
export const withScheme = (address: string) =>
  /^(www\.|[\w-]+(\.[\w-]+)+(\/|$))/i.test(address.trim()) ? `https://${address.trim()}` : address

/** The whole address of a file or page that a record names; empty when it is none that may open. */
export function wholeAddress(address: string): string {
  const whole = URL.canParse(address, rootAddress()) ? new URL(address, rootAddress()).href : ''
  return isSafe(whole) ? whole : ''
}

/** Escapes what an address can't hold. What is escaped already stays as it is. */
export const escapeAddress = (address: string) => encodeURI(address.trim()).replace(/%25(?=[0-9a-f]{2})/gi, '%')

const isLeft = (address: string, forms: readonly LeftAlone[]) =>
  forms.some(form => (form === '#' ? address === '#' : address.startsWith(form)))

interface Opening {
  address: string
  in: 'app' | 'system' | 'window'
}

/** Where an address in people's texts opens; nothing when it is left to the page. */
export function openingOf(
  address: string,
  options: LinkOptions,
  phone: boolean,
  settings = config,
): Opening | undefined {
  if (!phone) {
    const { leaveOnWeb = options.leave } = options
    if (leaveOnWeb === 'all' || isLeft(address, leaveOnWeb)) return undefined
    return { address: escapeAddress(address), in: 'window' }
  }
  if (isLeft(address, options.leave)) return undefined
  // No browser dials or writes a mail.
  if (/^(mailto|tel):/i.test(address)) return { address: escapeAddress(address), in: 'system' }
  const meeting = settings.videoMeetingDomain.toUpperCase()
  const isMeeting = !!options.meetings && !!meeting && address.toUpperCase().includes(meeting)
  const shown =
    address.endsWith('.pdf') && settings.documentViewerAddress
      ? settings.documentViewerAddress + encodeURIComponent(address)
      : escapeAddress(address)
  return { address: shown, in: isMeeting ? 'system' : 'app' }
}

/** Opens an address outside of the page: http, https, mailto and tel only. */
export function openLink({ address, in: where }: Opening) {
  const whole = new URL(address, location.href).href
  if (!isSafe(whole)) return
  if (where === 'app') openInApp(whole)
  else if (where === 'system') openInSystem(whole)
  else window.open(whole, '_blank', 'noopener,noreferrer,location=yes,height=570,width=520,scrollbars=yes,status=yes')
}

/** What a tap on a link in people's texts does. Screens give it to the element that shows them. */
export const openLinkRule = (options: LinkOptions) => (event: MouseEvent) => {
  const tapped = event.target as Element
  if (event.defaultPrevented || ((!inPhone || options.guard !== false) && tapped.getAttribute('class'))) return
  const address = tapped.closest('a[href]')?.getAttribute('href')
  const opening = address && openingOf(address, options, inPhone)
  if (!opening) return
  event.preventDefault()
  openLink(opening)
}
