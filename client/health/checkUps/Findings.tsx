/*
 * Turns a check-up record into labelled lines followed by its stored files. The same component
 * serves families and staff: with signed set, lines about the student and about who wrote the
 * record and when are added around the plain findings. The lookup by id and the lines of origin
 * are exported separately, so other screens can use them without the whole display. The field list
 * and success message are there for forms.
 */
import { formatDay } from '../../../contract/days.ts'
import type { CheckUp } from '../../../contract/health/records.ts'
import { ldate } from '../../core/school/helpers.ts'
import { StudentOther } from '../../core/service/caches.ts'
import { _ } from '../../core/texts/index.ts'
import { Details, type Line } from '../../kit/Details.tsx'
import { StoredFiles } from '../../kit/files/StoredFiles.tsx'

/** What a form asks of a check-up, and says of it. */
export const findings = ['hgt', 'wgt', 'visionL', 'visionR', 'dental', 'aler', 'drnote', 'attachURL'] as const
export const said = { done: ['success', 'Record has been posted'] as const }

/**
 * Without an id it answers undefined and asks the cache nothing. The msgType in the query means
 * that the id of another kind of StudentOther record finds nothing here.
 */
export const checkUp = (_id: string | undefined) =>
  _id ? StudentOther.findOne({ _id, msgType: 'MedicalDiary' }) : undefined

/**
 * Joins date and name around a translated "by". The default covers a missing name, so the text
 * never reads "undefined" there.
 */
const by = (date: Date | undefined, name = '') => `${ldate(date)} ${_('MedicalShow1_2', 'by')} ${name}`

/**
 * Name and id fall back to empty text separately, so a record lacking one still shows the other.
 */
export const originOf = (of: CheckUp): Line[] => [
  [_('MedicalShow1_0', 'Student ID'), `${of.studentName ?? ''} ${of.stdId ?? ''}`],
  [_('MedicalShow1_1', 'Date created'), by(of.creationDate, of.creationBy)],
]

/** What a check-up found. Staff see who wrote it as well. */
export const Findings = ({ of, signed }: { of: CheckUp; signed?: boolean }) => (
  <>
    <Details
      of={[
        ...(signed ? originOf(of) : []),
        signed && [_('MedicalShow1_3', 'Created by'), by(of.modiDate, of.modiBy)],
        [_('MedicalShow1_4', 'Observation Date'), formatDay(of.observationDate)],
        [_('MedicalShow1_5', 'Height (cm)'), of.hgt],
        [_('MedicalShow1_6', 'Weight (kg)'), of.wgt],
        [
          _('MedicalShow1_7', 'Vision'),
          `${_('MedicalShow1_8', '(L)')} : ${of.visionL ?? ''}  ${_('MedicalShow1_9', '(R)')} : ${of.visionR ?? ''}`,
        ],
        [_('MedicalShow1_10', 'Dental hygiene'), of.dental],
        [_('MedicalShow1_11', 'Allergy / Other Health condition'), of.aler],
        [_('MedicalShow1_12', "Doctor's note"), of.drnote],
      ]}
    />
    <StoredFiles files={of.attachURL} />
  </>
)
