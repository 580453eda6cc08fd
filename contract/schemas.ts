/*
 * Checks direct writes against the form of their collection before they are stored. `checkWrite`
 * looks the collection up in `schemas` and hands back either problems or the write rebuilt around
 * the checked value. Callers must go on with the returned write, not with the one they passed in.
 */
import { SchemaUser } from './accounts/user.ts'
import { type Checked, checkChange, checkRecord } from './check.ts'
import type { Cache } from './collections.ts'
import { SchemaFee, SchemaStudentFeeCalc } from './fees/records.ts'
import type { Schema } from './fields.ts'
import type { Write } from './index.ts'
import { Schemasmsgform } from './messages/message.ts'
import { SchemasteacherForm } from './people/employee.ts'
import { ImagesC1Schema, ImagesCSchema, ImgGal } from './people/pictures.ts'
import { StudentSchema } from './people/student.ts'
import { EventL } from './planning/events.ts'
import { SchemasClassResults } from './results/records.ts'
import { AbtClass } from './setup/classyear.ts'
import { SchemasschoolForm } from './setup/school.ts'
import { SklWebSchema } from './website/webPage.ts'

/** The collections that take only records of a certain form. What a screen writes to the others, its own form checks. */
export const schemas: { readonly [C in Cache]?: Schema } = {
  School: SchemasschoolForm,
  SklWeb: SklWebSchema,
  FeeTemplate: SchemaFee,
  Classyear: AbtClass,
  ClassResults: SchemasClassResults,
  Student: StudentSchema,
  StudentFee: SchemaStudentFeeCalc,
  Teacher: SchemasteacherForm,
  ImagesC: ImagesCSchema,
  ImagesC1: ImagesC1Schema,
  ImageGallery: ImgGal,
  EventList: EventL,
  MessagesTemp: Schemasmsgform,
  Users: SchemaUser,
}

/** A direct write as the collection wants it. */
export function checkWrite(cache: Cache, write: Write): Checked<Write> {
  // The key that is present decides the kind of write. An insert is checked as a whole record, an
  // update only by its change.
  if ('insert' in write) {
    const { value, problems } = checkRecord(schemas[cache], write.insert)
    return problems ? { problems } : { value: { insert: value } }
  }
  if ('update' in write) {
    const { value, problems } = checkChange(schemas[cache], write.change)
    // Spreading `write` first keeps its other fields, while the checked change replaces the one
    // that was sent.
    return problems ? { problems } : { value: { ...write, change: value } }
  }
  // A write with neither key carries no record to check and passes unchanged.
  return { value: write }
}
