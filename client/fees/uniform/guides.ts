/*
 * Holds, for each body measure, what a person needs in order to take it: a label, instructions, a
 * picture name, the limits of the slider and an SVG path that draws the tape on a figure. The
 * entries are plain data, keyed by the measure names of the contract. Girths build their path with
 * a small helper, while lengths spell theirs out, and all of them share one coordinate system in
 * which the body's middle lies at x 150. A converter from centimetres to inches stands beside
 * them.
 */
import { longestMeasure, type Measure } from '../../../contract/fees/uniform.ts'
import { rounded } from '../../../contract/sums.ts'
import { _ } from '../../core/texts/index.ts'

/**
 * Gives text, not a number, so that one decimal shows even when it is zero: 100 cm becomes "39.4"
 * and 25.4 cm becomes "10.0".
 */
export const cmtoinch = (cm: number) => rounded(cm / 2.54, 1).toFixed(1)

export interface Guide {
  /**
   * A function, so that the text is looked up when the label is shown and not once when the module
   * loads.
   */
  label: () => string
  /** Of the slider, where not 0 to 100. They begin low enough for the youngest. */
  range?: [from: number, to: number]
  page: string
  how: string[]
  /** The name of its picture among the operator's. */
  picture: string
  /** Where the tape lies on the drawn figure. */
  tape: string
}

/**
 * Draws the lower half of a flat ellipse, 4 units deep, like the front of a tape seen from
 * slightly above. The centre is x, y and half is the horizontal radius: around(150, 56, 11) gives
 * "M139 56a11 4 0 0 0 22 0", which runs from x 139 to x 161 and bows downwards.
 */
const around = (x: number, y: number, half: number) => `M${x - half} ${y}a${half} 4 0 0 0 ${2 * half} 0`
/** Of what may be longer than 100: as far as a sheet takes it. */
const forTheTall: Guide['range'] = [0, longestMeasure]
/**
 * Shared by the two leg lengths that are measured down to the floor.
 */
const barefoot = 'Stand straight, without shoes, and keep the tape tight.'

/**
 * The Record type demands an entry for every Measure, so a measure added to the contract fails to
 * compile until it has a guide here.
 */
export const guides: Record<Measure, Guide> = {
  neck: {
    label: () => _('measure_5', 'Neck'),
    range: [20, 58],
    page: 'Neck',
    how: [
      'Measure around the lower neck where the collar sits: between the bump of the throat and the notch above the breastbone.',
      'Leave room for two fingers, with the tape touching the skin.',
    ],
    picture: 'neck',
    tape: around(150, 56, 11),
  },
  shoulder: {
    label: () => _('measure_6', 'Shoulder Width'),
    range: [20, 56],
    page: 'Shoulder',
    how: [
      'Measure from the end of one shoulder to the end of the other.',
      'A shoulder ends where its line meets the arm.',
    ],
    picture: 'shoulder',
    tape: 'M114 68H186',
  },
  chest: {
    label: () => _('measure_7', 'Chest'),
    range: [40, 150],
    page: 'Chest',
    how: [
      'Measure around the fullest part of the chest, just under the armpits. Keep the tape level and snug.',
      'Let the arms hang, breathe as usual and don’t push the chest out.',
    ],
    picture: 'chest',
    tape: around(150, 92, 28),
  },
  waist: {
    label: () => _('measure_8', 'Waist'),
    range: forTheTall,
    page: 'Waist',
    how: ['Measure around the fullest part of the waist, or just below the lowest ribs: whichever is larger.'],
    picture: 'waist',
    tape: around(150, 130, 27),
  },
  sleeve: {
    // Without a range the slider runs from 0 to 100. The tape starts at 186, 68, exactly where the
    // shoulder's tape ends, and both use the same picture.
    label: () => _('measure_9', 'Sleeve'),
    page: 'Sleeve',
    how: ['Measure from the end of the shoulder to the point where thumb and index finger meet.'],
    picture: 'shoulder',
    tape: 'M186 68L209 160',
  },
  jacket: {
    label: () => _('measure_10', 'Jacket length'),
    page: 'Jacketlength',
    how: ['Measure straight down the front, from the base of the neck to the level of the thumb’s knuckle.'],
    picture: 'jacket',
    tape: 'M160 62V162',
  },
  bicep: {
    // Centred at x 189 and not 150, because the tape goes round one arm: it spans x 178 to 200.
    label: () => _('measure_11', 'Bicep'),
    page: 'Bicep',
    how: ['With the arms down, measure around the fullest part of the upper arm.'],
    picture: 'bicep',
    tape: around(189, 96, 11),
  },
  wrist: {
    label: () => _('measure_12', 'Wrist'),
    page: 'Wrist',
    how: ['Measure around the fullest part of the wrist.'],
    picture: 'wrist',
    tape: around(201, 148, 10),
  },
  hip: {
    label: () => _('measure_13', 'Hip/lower Waist'),
    range: forTheTall,
    page: 'Hip',
    how: ['Measure around the fullest part of the hips.'],
    picture: 'lowerbody',
    tape: around(150, 154, 29),
  },
  inseam: {
    label: () => _('measure_14', 'Inseam/Inside leg'),
    range: forTheTall,
    page: 'Inseam',
    how: ['Measure along the inside of the leg, from the crotch to the floor.', barefoot],
    picture: 'lowerbody',
    tape: 'M152 172L156 288',
  },
  outsideLeg: {
    label: () => _('measure_15', 'Outside Leg'),
    range: forTheTall,
    page: 'OutsideLeg',
    how: ['Measure along the outside of the leg, from the top of the waistband to the floor.', barefoot],
    picture: 'lowerbody',
    tape: 'M178 136L181 288',
  },
  rise: {
    // The path goes down 32 units in front, turns through a half circle of radius 4, and comes up
    // again 8 units to the right, so the two sides of the tape can be told apart.
    label: () => _('measure_16', 'Rise'),
    page: 'Rise',
    how: [
      'Measure from the top of the trousers’ waistband in front, between the legs, to its top at the back. Don’t pull the tape tight.',
    ],
    picture: 'lowerbody',
    tape: 'M146 136V168a4 4 0 0 0 8 0V136',
  },
  thigh: {
    label: () => _('measure_17', 'Thigh'),
    page: 'Thigh',
    how: ['Measure around the thigh where it is widest.'],
    picture: 'lowerbody',
    tape: around(165, 184, 14),
  },
  knee: {
    label: () => _('measure_18', 'Knee'),
    page: 'Knee',
    how: ['Measure around the knee where it is widest.'],
    picture: 'knee',
    tape: around(166, 224, 14),
  },
}
