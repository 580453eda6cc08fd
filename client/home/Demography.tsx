/*
 * Draws a map of homes with a legend, and below it, for viewers who aren't family, the names and
 * the counts. One answer of mapcoordB feeds all of it: marksOf turns it into marks, withheldFrom
 * into a sentence on what the map leaves out, Block into the names of a class and Summary into
 * figures. Whether the viewer is family is asked on the client, and it also decides if the map is
 * centred on the school.
 */
import type { Demography as Answer, ClassBlock } from '../../contract/home/calls.ts'
import { studentCalled } from '../../contract/people/names.ts'
import { readPosition } from '../../contract/position.ts'
import { isFamily } from '../core/person/acting.ts'
import { useAnswer } from '../core/service/answers.ts'
import { _ } from '../core/texts/index.ts'
import { Dot } from '../kit/Dot.tsx'
import { MapView } from '../kit/map/MapView.tsx'
import type { Mark } from '../kit/map/marks.ts'
import { Card } from '../kit/Page.tsx'
import { Shown } from '../kit/states.tsx'

/**
 * The keys do double duty: they name the kinds of mark in marksOf, and they are the words of the
 * legend, in this order. Renaming one changes what people read.
 */
const looks = {
  Student: { dot: '#0500ff', radius: 4 },
  Teacher: { dot: '#00ff03', radius: 4 },
  You: { dot: '#ff7800', radius: 8 },
  School: { dot: '#ff1700', radius: 4 },
}

/**
 * Homes and names are parallel arrays, matched by index, so neither may be sorted or filtered
 * alone before this point.
 */
function marksOf({ clocS, m1locname, clocT, m2locname, selfloc, sloc }: Answer): Mark[] {
  // Returns a list of one mark or of none, which flatMap and the spreads then join. If the second
  // of three homes can't be read, two marks remain, and the third keeps its own name,
  // m1locname[2], because the index is counted before anything is dropped.
  const mark = (position: string | undefined, kind: keyof typeof looks, text: string) => {
    const at = readPosition(position)
    return at ? [{ at, look: looks[kind], text }] : []
  }
  return [
    ...clocS.flatMap((home, index) => mark(home, 'Student', `Student ${m1locname[index]}`)),
    ...clocT.flatMap((home, index) => mark(home, 'Teacher', `Teacher ${m2locname[index]}`)),
    ...mark(selfloc, 'You', 'Your location!'),
    ...mark(sloc, 'School', 'School'),
  ]
}

interface Props {
  /** A class, or the school's code. */
  of: string | undefined
  /** What the class teachers are called. */
  leaders: string
  /**
   * A CSS class and not a number; it is handed to MapView as its class.
   */
  height: string
}

/** Where the people of a class or of the school live, and for the staff who they are. */
export const Demography = ({ of, leaders, height }: Props) => (
  <Shown of={useAnswer('mapcoordB', of)}>
    {answer => (
      <>
        {/* A family's few marks are all brought into view. */}
        <MapView marks={marksOf(answer)} centre={isFamily() ? undefined : readPosition(answer.sloc)} class={height} />
        <p class="flex flex-wrap gap-x-4 gap-y-1 text-sm">
          {Object.entries(looks).map(([kind, { dot }]) => (
            <Dot key={kind} colour={dot}>
              {kind}
            </Dot>
          ))}
        </p>
        {!isFamily() && <b class="font-semibold">{answer.sdesc}</b>}
        <Withheld of={answer} />
        {!isFamily() && (
          <>
            {answer.maplist.map(block => (
              <Block key={block.classID} of={block} leaders={leaders} />
            ))}
            {answer.scnt2 > 0 && <Summary of={answer} />}
          </>
        )}
      </>
    )}
  </Shown>
)

/** What the map doesn't show. Families are told no figures. */
function withheldFrom({ clocS, clocT, scnt1, tcnt1, sdesc }: Answer) {
  // This test comes first because the answer for a family is told by its empty sdesc. The counts
  // below mean something only for the others.
  if (!sdesc) return 'The homes of other families are withheld.'
  // Compares the homes that were sent with those that are known. With 5 students and 2 teachers
  // sent, and 8 and 2 known, 7 is less than 10 and the sentence appears. When the sums are equal
  // nothing is returned, and Withheld draws nothing.
  if (clocS.length + clocT.length < scnt1 + tcnt1)
    return 'The map shows the homes of the students whom you look after. The others are withheld.'
}

function Withheld({ of }: { of: Answer }) {
  const text = withheldFrom(of)
  return text && <p class="text-base-content/70 text-sm">{text}</p>
}

function Block({ of: { classID, classD, classT, otherT, student }, leaders }: { of: ClassBlock; leaders: string }) {
  // Used for the class teachers and the others alike. The id in brackets also keeps two people of
  // the same name apart, as Names uses the whole text as its key.
  const named = (employees: ClassBlock['classT']) => employees.map(each => `${each.teacherName} (${each.teacherID})`)
  return (
    <Card title={`${_('clsDemo_2', 'Class')}: ${classID} ${classD}`}>
      <Names label={leaders} of={named(classT)} />
      <Names label={_('clsDemo_4', 'Other Teachers')} of={named(otherT)} />
      <Names
        label={_('clsDemo_5', 'Students')}
        of={student.map(each => `${studentCalled(each)} (${each.studentID})`)}
      />
    </Card>
  )
}

/**
 * An empty list gives nothing at all, not even the label.
 */
const Names = ({ label, of }: { label: string; of: string[] }) =>
  of.length ? (
    <section class="mt-3 text-sm">
      <h3 class="text-base-content/70">{label}:</h3>
      <ol class="grid list-inside list-decimal grid-cols-[repeat(auto-fill,minmax(14rem,1fr))] gap-x-3">
        {of.map(name => (
          <li key={name}>{name}</li>
        ))}
      </ol>
    </section>
  ) : null

function Summary({ of }: { of: Answer }) {
  // Called with the counts that end in 1, 2 and 3, in that order. With 40, 50 and 3 the students'
  // line reads "(Student Data of 40 out of 50 - error 3)". The card as a whole depends on scnt2
  // being above 0, so figures of teachers alone don't bring it up.
  const line = (whose: string, known: number, all: number, unreadable: number) => (
    <p class="text-sm">
      ({whose} {known} {_('clsDemo_8', 'out of')} {all} - {_('clsDemo_9', 'error')} {unreadable})
    </p>
  )
  return (
    <Card title={_('clsDemo_6', 'Summary')}>
      {line(_('clsDemo_7', 'Student Data of'), of.scnt1, of.scnt2, of.scnt3)}
      {line(_('clsDemo_10', 'Teacher Data of'), of.tcnt1, of.tcnt2, of.tcnt3)}
    </Card>
  )
}
