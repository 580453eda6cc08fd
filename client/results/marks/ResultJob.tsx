/*
 * Offers one form for two tasks: without a report it orders a new one for the class, with a report
 * it opens filled from that record. Both send the same call, and the stamp tells them apart by the
 * report's id, which is undefined for a new job. Tests still in draft are named inside the form,
 * before the job is submitted.
 */
import { Combine, Pencil } from 'lucide-preact'
import type { Classyear } from '../../../contract/classes/classyear.ts'
import { SchemaResultFilter } from '../../../contract/results/job.ts'
import type { ClassResults as MarkSheet } from '../../../contract/results/records.ts'
import { account, call } from '../../core/service/connection.ts'
import { FormButton } from '../../kit/form/FormDialog.tsx'
import { Drafts } from './Drafts.tsx'
import { failed } from './grid.ts'

/**
 * For the codes T1 and T2 the hint begins "Of T1, T2."
 */
const codesHint = (codes: string[] = []) => ({ hint: `Of ${codes.join(', ')}. Left empty: all that have final marks.` })

/**
 * Translates the names of the stored record into those of the form; a field missed here would open
 * empty when a report is edited.
 */
const jobOf = ({ _id, description, pdfreference, c1section }: MarkSheet) => ({
  _id,
  c1desc: description,
  c1pdf: pdfreference,
  c1section,
})

/** Orders a report of a class, or corrects one that is there. */
export const ResultJob = ({ of, report }: { of: Classyear; report?: MarkSheet }) => (
  <FormButton
    label={report ? 'Edit' : 'Consolidate'}
    icon={report ? Pencil : Combine}
    look="soft"
    title="Result Job"
    wide
    stays={!report}
    schema={SchemaResultFilter}
    start={{ ctype: 'PrepLoad', ...(report && jobOf(report)) }}
    looks={{
      c1desc: { hint: 'Families see this name.' },
      'c1section.termOrder': codesHint(of.termList?.map(each => each.termId)),
      'c1section.subjectOrder': codesHint(of.subList?.map(each => each.subId)),
    }}
    stamp={() => ({ id: report?._id, cid: account.value, cclass: of._id })}
    save={job => call('intResJob2', job)}
    submit="Submit Job"
    reset=""
    done="Job completed"
    failed={failed}
  >
    {report
      ? 'Families have the report as it was loaded, until you load and show it again. The remarks on it stay.'
      : 'A job also makes again the summaries that were deleted.'}
    <Drafts of={of._id} />
  </FormButton>
)
