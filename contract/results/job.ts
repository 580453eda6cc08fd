import { choice, hidden, list, type RecordOf, record, required, text } from '../fields.ts'

const preparing = { when: { ctype: 'PrepLoad' } }

export const ReportSection = record({
  desc: text('Section Description'),
  termOrder: text('Terms to included(in Order separated by comma)'),
  termDesc: text('Terms/Column description for terms selected earlier(separated by comma)'),
  typeOfMarks: text('A-Actual Marks,G-Grade,P-Percent,C-CGPA'),
  subjectOrder: text('Enter the subject Code separated by commas in correct order'),
})
export type ReportSection = RecordOf<typeof ReportSection>

/** Orders a report of a class: which terms and subjects it shows, in which order and in which kind of marks. */
export const SchemaResultFilter = record({
  /** Of the report that is made anew. */
  id: text('', hidden),
  ctype: required(choice('By Type', [{ value: 'PrepLoad', label: 'Prepare for Loading' }])),
  c1desc: required(text('Enter description for this report', { max: 200, ...preparing })),
  c1pdf: text('PDF Template for Report Card', preparing),
  c1section: list(ReportSection, 'Section', { max: 20, ...preparing }),
  cid: text('', hidden),
  cclass: required(text('', hidden)),
})
export type ResultJob = RecordOf<typeof SchemaResultFilter>
