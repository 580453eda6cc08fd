/*
 * Draws the parts of an access request: its standing, what was asked and what the school answered.
 * AccessDetails goes through the table from parts, which ties a flag of the request to a title and
 * to the fields to show. All three components just read the request they are given and change
 * nothing.
 */
import { type OfficeRequest, standingOf } from '../../../contract/accounts/workflow.ts'
import { ldate } from '../../core/school/helpers.ts'
import { _ } from '../../core/texts/index.ts'
import { Details } from '../../kit/Details.tsx'
import { Dot } from '../../kit/Dot.tsx'
import { Html } from '../../kit/Html.tsx'

/** Parts of which requests to the office are shown, to those who ask and to those who answer. */

export interface OfRequest {
  of: OfficeRequest
}

/**
 * The keys have to match what standingOf returns to the letter, with the small i of 'in Progress'.
 * Another standing, or none, gets 'orangered' in Status.
 */
const colours: Record<string, string> = { 'in Progress': 'gold', Clarification: 'orange', Completed: 'green' }

export const Status = ({ of }: OfRequest) => (
  <span class="whitespace-nowrap text-sm">
    <Dot colour={colours[standingOf(of)!] ?? 'orangered'}>{standingOf(of)}</Dot>
  </span>
)

/**
 * A label and the field it belongs to; keyof lets the type checker catch a misspelt field.
 */
type Line = [string, keyof OfficeRequest]

/**
 * Shared by the parent and the student request, which differ in their last line: 'preq' for the
 * one, 'sreq' for the other. A function, so that labels are looked up at each call.
 */
const student = (): Line[] => [
  [_('schlReqAccesslistOne_5', 'Student'), 'preqStudentName'],
  [_('schlReqAccesslistOne_6', 'Group/Class'), 'preqStudentClass'],
  [_('schlReqAccesslistOne_7', 'Reg No.'), 'preqStudentReg'],
  [_('schlReqAccesslistOne_8', 'Parent'), 'preqStudentParent'],
  [_('schlReqAccesslistOne_9', 'Contact No.'), 'preqStudentContact'],
]
const employee = (): Line[] => [
  [_('schlReqAccesslistOne_12', 'Teacher/Staff'), 'treqTeacherName'],
  [_('schlTeacher_2', 'Employee Id'), 'treqTeacherId'],
  [_('schlReqAccesslistOne_9', 'Contact No.'), 'treqTeacherContact'],
]

/** As what access is asked, and who says so. */
const parts = (): [asked: keyof OfficeRequest, title: string, lines: Line[]][] => [
  [
    'pchk',
    _('schlReqAccesslistOne_4', 'Parent Access Request'),
    [...student(), [_('schlReqAccesslistOne_10', 'Other'), 'preq']],
  ],
  [
    'tchk',
    _('schlReqAccesslistOne_11', 'Teacher Access Request'),
    [...employee(), [_('schlReqAccesslistOne_10', 'Other'), 'treq']],
  ],
  [
    'schk',
    _('schlReqAccesslistOne_13', 'Student Access Request'),
    [...student(), [_('schlReqAccesslistOne_10', 'Other'), 'sreq']],
  ],
]

/**
 * Flags are checked one by one, so a request with pchk and tchk true shows two sections, and one
 * with all three false shows none. The === true also keeps a missing flag from counting. The cast
 * to string is for the type checker and converts nothing.
 */
export const AccessDetails = ({ of }: OfRequest) => (
  <>
    {parts().map(
      ([asked, title, lines]) =>
        of[asked] === true && (
          <section key={asked} class="grid gap-2">
            <h3 class="font-semibold">{title}</h3>
            <Details sparse of={lines.map(([label, field]) => [label, of[field] as string | undefined])} />
          </section>
        ),
    )}
  </>
)

/** What the school has said so far. */
export const Answer = ({ of: { rcom, rdt, rby } }: OfRequest) =>
  rcom ? (
    <>
      <Html of={rcom} />
      <p class="mt-2 text-base-content/70 text-sm">
        {_('schlReqAccesslistOne_15', 'Update Date')} {ldate(rdt)} {_('schlReqAccesslistOne_16', 'by')} {rby}
      </p>
    </>
  ) : (
    <p class="text-base-content/70">{_('schlReqAccesslistOne_17', 'No Action yet')}</p>
  )
