/*
 * Shows one result sheet with its details, marks, remarks and, for admins and teachers, the
 * buttons that change it. The page takes the sheet in context from useOpenResult and shows the
 * state of the request until there is one. Result then lays out the parts shared with the printed
 * cards, while Actions sends changes to the server by name.
 */
import { ChartColumn, Eye, EyeOff, GraduationCap, MessageSquareText } from 'lucide-preact'
import { SheetRemark, type StudentResultSheet } from '../../../contract/results/resultSheets.ts'
import { linkTo } from '../../core/navigation/addresses.ts'
import { isFamily } from '../../core/person/acting.ts'
import { allowed } from '../../core/person/session.ts'
import { shows } from '../../core/school/features.ts'
import { ldate } from '../../core/school/helpers.ts'
import { call } from '../../core/service/connection.ts'
import { _ } from '../../core/texts/index.ts'
import { asking } from '../../core/work/actions.ts'
import { ActionButton } from '../../kit/ActionButton.tsx'
import { Details } from '../../kit/Details.tsx'
import { FormButton } from '../../kit/form/FormDialog.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'
import { useOpenResult } from './openResult.ts'
import { ResultTables, SubjectRemarks, Verdict } from './ResultParts.tsx'

/** One report card on the screen. */
export default function StdShowresults() {
  // The sheet and the name arrive by separate subscriptions, so the sheet can be shown while the
  // student's name is still undefined.
  const { sheet, named, asked } = useOpenResult()
  // The key makes a different sheet start with a fresh Result, so nothing held by the buttons or
  // the form carries over from the one before.
  return (
    <Page title={_('stdShowresults_0', 'Scores, Results - List')} icon={GraduationCap}>
      {sheet ? <Result key={sheet._id} sheet={sheet} student={named} /> : <Missing of={asked} />}
    </Page>
  )
}

function Result({ sheet, student }: { sheet: StudentResultSheet; student: string | undefined }) {
  // For a family the reference and status entries become false in the list handed to Details, so
  // the family gets neither line.
  const isStaff = !isFamily()
  return (
    <>
      <Card>
        <Details
          of={[
            [_('stdShowresults_2', 'Student'), student],
            [_('stdShowresults_3', 'Date Created'), ldate(sheet.creationDate)],
            [_('stdShowresults_4', 'Created by'), `${sheet.creationBy} - ${sheet.msgFrom ?? ''}`],
            [_('stdShowresults_5', 'Class'), sheet.resCls],
            [_('stdShowresults_6', 'Results for'), sheet.resType],
            [_('stdShowresults_7', 'Year'), sheet.currYear],
            isStaff && [_('stdShowresults_8', 'Reference'), sheet.reference],
            isStaff && [
              _('stdShowresults_9', 'Status'),
              sheet.status ? _('stdShowresults_10', 'Shown to Parents') : _('stdShowresults_11', 'Hidden from Parents'),
            ],
          ]}
        />
      </Card>
      {allowed(['admin', 'teacher']) && <Actions of={sheet} />}
      <div class="card-box grid grid-cols-1 gap-5 text-sm">
        <ResultTables of={sheet} headed />
        <div class="grid gap-2 rounded-field border border-base-content/25 p-3 empty:hidden">
          <Verdict teacherComment={sheet.teacherComment} pComment={sheet.pComment} />
        </div>
        {shows('marksAnalytics') && (
          <a class="btn btn-primary justify-self-end" href={linkTo('/stdShowresultsReport', { record: sheet._id })}>
            <ChartColumn size={18} /> {_('stdShowresults_18', 'Check standing in Class')}
          </a>
        )}
        <SubjectRemarks of={sheet} />
      </div>
    </>
  )
}

/**
 * The label names the change, while the call passes the status as it is now: a sheet with status
 * true shows 'Hide' and sends 'hide' with true. A missing status counts as false. Deleting goes
 * through the same call with 'del', after a question. The remark form starts from the two stored
 * comments and hands the earlier values to the server along with the new ones. Its stamp is a
 * function, so the date is taken when the form calls it, not when the page is drawn.
 */
const Actions = ({ of: { _id, schoolId, status = false, teacherComment, pComment } }: { of: StudentResultSheet }) => (
  <div class="flex flex-wrap justify-end gap-2">
    <ActionButton
      label={status ? 'Hide' : 'Show'}
      icon={status ? EyeOff : Eye}
      look="soft"
      run={() => call('chgStatus', _id, schoolId, 'hide', status)}
      done={now => ['info', `Changed status to ${now}`]}
      failed={['error', 'Some Problem ']}
      toast
    />
    <ActionButton
      label="Delete"
      look="soft"
      class="text-error"
      ask={asking.toDelete()}
      run={() => call('chgStatus', _id, schoolId, 'del', false)}
      done={['info', 'Deleted']}
      failed={['error', 'Some Problem ']}
      toast
    />
    <FormButton
      label="Remark"
      icon={MessageSquareText}
      title="Teacher's Remarks"
      stays
      schema={SheetRemark}
      start={{ _id, teacherComment, pComment }}
      stamp={() => ({ id: _id, teacherCommentDt: new Date() })}
      save={(remark, _, was) => call('updateComment', remark, was)}
      submit="Update"
    >
      Please prefix your name and Date before writing the remarks
    </FormButton>
  </div>
)
