import { type Signal, signal } from '@preact/signals'
import { type Day, today } from '../../../contract/days.ts'
import type { Schema } from '../../../contract/fields.ts'

/** The name by which what is entered in a form is kept. */
export const formAbout = ({ entries }: Schema, subject: unknown) => ['form', Object.keys(entries), subject]

export type Values = Record<string, unknown>

/** What somebody has entered in a form for one record. */
export class Entered {
  /** By the key of the field that the form shows. A list or a group is entered as a whole. */
  readonly values: Signal<Values>

  constructor(
    values: Values = {},
    /** What was stored under these keys when the person began to change it. */
    public base: Values = {},
    /** The day on which the person began. */
    public begun: Day = today(),
  ) {
    this.values = signal(values)
  }

  beganWith(stored: Values) {
    this.base = { ...this.base, ...stored }
  }
}
