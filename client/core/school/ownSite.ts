import type { School } from '../../../contract/setup/school.ts'
import { escapeAddress, withScheme } from '../navigation/links.ts'

/** The address of the website that a school uses in place of its pages here, which may be another page of ours. */
export function ownSite({ ownUrl, ownUrlLink = '' }: Pick<School, 'ownUrl' | 'ownUrlLink'>): string | undefined {
  const address = escapeAddress(withScheme(ownUrlLink))
  return ownUrl && /^(https?:|\/\w)/i.test(address) ? address : undefined
}
