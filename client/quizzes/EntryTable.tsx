/*
 * Lists the entries of an assessment in a table, where a changeable table also lets the teacher
 * alter them in place. The sequence and marks cells then carry a pencil that asks for one value
 * and writes that single field to the cache, while a last column deletes the entry or opens it in
 * the side panel. No copy of the entries is kept here, so what shows is what the caller hands in.
 */
import { Pencil } from 'lucide-preact'
import type { ComponentProps } from 'preact'
import { isQuestion, type QuizEntry } from '../../contract/quizzes/quiz.ts'
import { slidePanel } from '../core/navigation/slidePanel.ts'
import { ClassQuizMainDet } from '../core/service/caches.ts'
import { _ } from '../core/texts/index.ts'
import { asking } from '../core/work/actions.ts'
import { Written } from '../homework/index.ts'
import { ActionButton, DeleteButton } from '../kit/ActionButton.tsx'
import { Button } from '../kit/Button.tsx'
import { Card } from '../kit/Page.tsx'
import { Table } from '../kit/Table.tsx'

/**
 * Each key is also the name of the entry field that Changeable reads and writes, so a key added
 * here must be a field of QuizEntry.
 */
const changes = {
  sequence: { title: 'Give New Sequence Number', label: 'Sequence No', placeholder: 'Sequence' },
  answerMarks: { title: 'Change Points/Marks', label: 'Marks', placeholder: 'Marks' },
}

/**
 * Sends just the one field, beside the entry as it was shown: 03 entered for the sequence goes out
 * as { set: { sequence: '03' } }.
 */
function Changeable({ of, field }: { of: QuizEntry; field: keyof typeof changes }) {
  const { title, ...words } = changes[field]
  return (
    <span class="inline-flex items-center whitespace-nowrap">
      {of[field]}
      <ActionButton
        label={title}
        icon={Pencil}
        bare
        class="-my-2 text-base-content/70"
        ask={asking.text(title, { ...words, value: of[field] })}
        run={value => ClassQuizMainDet.update(of._id, { set: { [field]: value } }, of)}
      />
    </span>
  )
}

/**
 * Questions and placeholders have forms of their own, so the kind of entry picks the panel; the
 * panel gets the id and finds the entry itself.
 */
const Actions = ({ of }: { of: QuizEntry }) => (
  <div class="-my-2 flex">
    <Button
      look="ghost"
      class="px-2 text-primary"
      onClick={() => slidePanel.showPanel(isQuestion(of) ? 'clsQuizMainQUpdate' : 'clsQuizMainPUpdate', { id: of._id })}
    >
      {_('clsQuizMainListStd_78', 'Edit')}
    </Button>
    <DeleteButton
      label={_('clsQuizMainListStd_69', 'Delete')}
      bare
      ask={asking.toDelete(undefined, undefined, 'Are you sure to delete this?')}
      run={() => ClassQuizMainDet.remove(of._id)}
      done="It has been deleted."
    />
  </div>
)

/** The questions and placeholders of an assessment. Those of a class are `changeable`. */
export function EntryTable({ of, changeable }: { of: QuizEntry[]; changeable?: boolean }) {
  const cell = (entry: QuizEntry, field: keyof typeof changes) =>
    changeable ? <Changeable of={entry} field={field} /> : entry[field]
  // SNo is the place in the table, counted from 1, and has nothing to do with the stored sequence.
  // A placeholder has no marks to change, so it shows NA even in a changeable table.
  const columns: ComponentProps<typeof Table<QuizEntry>>['columns'] = [
    [_('clsQuizMainListStd_73', 'SNo'), (_entry, index) => index + 1],
    [_('clsQuizMainListStd_74', 'Sequence'), entry => cell(entry, 'sequence')],
    [_('clsQuizMainListStd_75', 'Type'), entry => (isQuestion(entry) ? 'Q' : 'P')],
    [_('clsQuizMainListStd_32', 'Description'), entry => <Written of={entry.question} />],
    [_('clsQuizMainListStd_76', 'Answer'), entry => entry.answer],
    [
      _('clsQuizMainListStd_33', 'Marks'),
      entry => (isQuestion(entry) ? cell(entry, 'answerMarks') : _('clsQuizMainListStd_10', 'NA')),
    ],
  ]
  if (changeable) columns.push([_('clsQuizMainListStd_77', 'Action'), entry => <Actions of={entry} />])
  return (
    <Card>
      <Table
        rows={of}
        keyOf={entry => entry._id}
        columns={columns}
        empty={_(
          'clsQuizMainListStd_79',
          'No Questions or placeholders created. Use the link above to create the placeholders or questions',
        )}
      />
    </Card>
  )
}
