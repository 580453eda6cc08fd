import type { StudentResultSheet } from '../../../contract/results/resultSheets.ts'
import { school } from '../../core/person/session.ts'
import { aurl } from '../../core/school/helpers.ts'
import type { Line } from '../../kit/Details.tsx'
import { orPlaceholder } from '../../kit/Photo.tsx'

/** What both layouts of the report card are made of. */

/** `class` gives the size of the heading. */
export function Crest({ class: size }: { class: string }) {
  const record = school()
  if (!record) return null
  return (
    <header class="text-center">
      <img src={aurl(record.reportlogo, '')} alt="" class="mx-auto h-[100px] object-contain" onError={orPlaceholder} />
      <p class="mt-1 font-semibold text-lg">{record.schoolName}</p>
      <h1 class={`font-bold underline underline-offset-4 ${size}`}>Report Card</h1>
    </header>
  )
}

export const Lines = ({ of, class: look }: { of: readonly Line[]; class?: string }) => (
  <div class={look}>
    {of.map(([label, value]) => (
      <p key={label}>
        <b>{label}</b> : {value}
      </p>
    ))}
  </div>
)

interface Card {
  sheet: StudentResultSheet
  student: string | undefined
}

/** For what may stand on a later page, which has to say whose it is. */
export const Whose = ({ sheet, student }: Card) => (
  <p class="text-center text-black/70 text-xs">
    {student} · {sheet.resCls} ({sheet.currYear}) · {sheet.resType}
  </p>
)

/** At the foot of the page, or after all else, but never on a page of their own. A third stands in the middle, lower. */
export const Signatures = ({ of, ...card }: Card & { of: readonly string[] }) => (
  <footer class="mt-auto break-before-avoid break-inside-avoid pt-[50px]">
    <div class="mb-2 grid grid-cols-2 gap-y-7 text-base">
      {of.map(who => (
        <p key={who} class="nth-2:text-right nth-3:col-span-2 nth-3:text-center">
          {who} ..........................
        </p>
      ))}
    </div>
    <Whose {...card} />
  </footer>
)
