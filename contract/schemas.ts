import { type Checked, checkChange, checkRecord } from './check.ts'
import type { Cache } from './collections.ts'
import type { Schema } from './fields.ts'
import type { Write } from './index.ts'
import { AbtClass } from './records/classyear.ts'
import { SchemasteacherForm } from './records/employee.ts'
import { EventL } from './records/events.ts'
import { SchemaFee, SchemaStudentFeeCalc } from './records/fees.ts'
import { Schemasmsgform } from './records/message.ts'
import { ImagesC1Schema, ImagesCSchema, ImgGal } from './records/pictures.ts'
import { SchemasClassResults } from './records/results.ts'
import { SchemasschoolForm } from './records/school.ts'
import { StudentSchema } from './records/student.ts'
import { SchemaUser } from './records/user.ts'
import { SklWebSchema } from './records/webPage.ts'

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
  if ('insert' in write) {
    const { value, problems } = checkRecord(schemas[cache], write.insert)
    return problems ? { problems } : { value: { insert: value } }
  }
  if ('update' in write) {
    const { value, problems } = checkChange(schemas[cache], write.change)
    return problems ? { problems } : { value: { ...write, change: value } }
  }
  return { value: write }
}
