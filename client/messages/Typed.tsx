import { OutsideLink } from '../kit/OutsideLink.tsx'

/** What closes a sentence is no part of an address. */
const address = /((?:https?:\/\/|www\.)[^\s<>"“”]*[^\s<>"“”.,;:!?'’()[\]])/i

/** A text from a plain box, as it was typed. The addresses in it are links. */
export const Typed = ({ of = '' }: { of: string | undefined }) => (
  <p class="wrap-anywhere whitespace-pre-line">
    {of.split(address).map((part, index) => (index % 2 ? <OutsideLink key={index} to={part} /> : part))}
  </p>
)
