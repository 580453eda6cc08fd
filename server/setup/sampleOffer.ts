/*
 * Puts a class that is open for enrolment into the sample school, with the fee template that it
 * charges by. The template has the code `ROBOTICS`, and the class names that code in
 * `feeTemplate`, so the two have to be changed together. Days are offsets passed to `day`:
 * enrolment runs from -7 to 13, the class from 14 to 133.
 */
import { FeeTemplates } from '../../contract/fees/kinds.ts'
import { changeMembership } from '../classes/members/membership.ts'
import { created } from '../core/rights/writer.ts'
import type { Sample } from '../sample/sample.ts'

/** A group that is about to begin: it has a price, and neither students nor staff yet. */
export default function offer({ store, add, as, at, day, year }: Sample) {
  // An item is valid from day -7 until a week after its payment opens: `P2`, with `from` 74, until
  // day 81.
  const item = (uniqueId: string, title: string, payIn: number, from: number, to: number) => ({
    uniqueId,
    title,
    payIn,
    year,
    paySt: day(from),
    payEn: day(to),
    validSt: day(-7),
    validEn: day(from + 7),
  })
  // The items add up to 1200 + 1500 + 1500 = 4200, so paying at once saves 200.
  add(FeeTemplates, {
    _id: 'GRN-ROBOTICS',
    schoolID: 'GRN',
    ...created(as('principal'), at(-7)),
    code: 'ROBOTICS',
    desc: 'Robotics workshop',
    // Who pays at once pays less.
    payNet: 4000,
    feeObj: [
      item('KIT', 'Kit', 1200, 14, 133),
      item('P1', 'First part', 1500, 14, 73),
      item('P2', 'Second part', 1500, 74, 133),
    ],
  })
  changeMembership(store, rolls =>
    rolls.create({
      schoolID: 'GRN',
      year,
      class1: 'Robotics',
      typeOfClass: 'Extra',
      classDescription: 'Robotics Workshop',
      classDescriptionLong:
        '<p>Saturdays at 11:15 in the computer room. Each pair builds a robot that follows a line.</p>',
      validStDt: day(14),
      validEnDt: day(133),
      maxSeats: 16,
      feeTemplate: ['ROBOTICS'],
      enroll: true,
      enrollAuto: true,
      enrollStDt: day(-7),
      enrollEnDt: day(13),
    }),
  )
}
