import { toPrint } from '../core/navigation/printing.ts'
import { school } from '../core/person/session.ts'
import { aurl } from '../core/school/helpers.ts'
import { orPlaceholder } from '../kit/Photo.tsx'

/** "Son of" and "daughter of" say it; any other word of relationship doesn't. */
function pronounFor(relation = '') {
  if (/^\s*(s\/o|son)\b/i.test(relation)) return 'He'
  return /^\s*(d\/o|daughter)\b/i.test(relation) ? 'She' : 'He/She'
}

/** Certifies on paper that a student is at the school, in the words that were confirmed on the student's page. */
export default function StdBonafide() {
  const lines = toPrint<string[]>()
  if (!lines) return null
  const record = school()
  const [date, name, relation, guardian, dob, cls, year] = lines
  return (
    <>
      {/* As wide as the page, a square picture would push the text onto a second one. */}
      {record && (
        <img
          src={aurl(record.certlogo, '')}
          alt={record.schoolName}
          class="max-h-[80mm] w-full object-contain"
          onError={orPlaceholder}
        />
      )}
      <p class="mt-6 text-right text-lg">Date: {date}</p>
      <h1 class="mt-20 text-center font-bold text-2xl tracking-wide">BONAFIDE CERTIFICATE</h1>
      <p class="mx-[8%] mt-12 text-center text-xl leading-[2.2]">
        This is to certify that <b>{name}</b> {relation} <b>{guardian}</b> is a bonafide student of this institution
        during the year {year} . {pronounFor(relation)} is studying in {cls}. His/Her date of birth is{' '}
        <span class="whitespace-nowrap">{dob}</span> as per our school records.
      </p>
    </>
  )
}
