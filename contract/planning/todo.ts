import type { Doc } from '../collections.ts'
import type { StoredFile } from '../fields.ts'
import { kind, shaped } from '../kind.ts'

/** A task that employees share. They stand in it with the ids of their records, their ids in the school and their names. */
export interface ToDo extends Doc {
  schoolId: string
  shortDesc: string
  /** Formatted texts: what is to be done, and how far it has come. */
  longDesc?: string
  statusDesc?: string
  attachURLMulti?: StoredFile[]
  statusURLMulti?: StoredFile[]
  priority: 'High' | 'Medium' | 'Normal'
  status: 'Open' | 'Started' | 'ProgressAsPlanned' | 'DelayAnticipated' | 'Completed' | 'Abandoned' | 'Archive'
  todoBy: Date
  primaryId: string
  primaryFId: string
  primaryName: string
  teamIds?: string[]
  teamFIds?: string[]
  teamNames?: string[]
  /** Those who are kept informed. */
  infoIds?: string[]
  infoFIds?: string[]
  infoNames?: string[]
  createdDt: Date
  creationId: string
  creationFId: string
  creationUId: string
  creationBy: string
  modiDt?: Date
  modiId?: string
  modiFId?: string
  modiUId?: string
  modiBy?: string
}
export const Tasks = kind('ToDo', {}, 'schoolId', shaped<ToDo>())
