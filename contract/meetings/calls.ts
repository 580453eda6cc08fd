import { moment, publication, unheeded } from '../args.ts'

export const publications = {
  /** Feedback campaigns that ask the asker, up to their last day. */
  ptmlistopen: publication([]),
  /** Meetings to come: with the asker's students or led by the asker, and those of employees. */
  oneononeOpen: publication([moment, unheeded, unheeded]),
  oneononeStaffOpen: publication([moment, unheeded]),
}
