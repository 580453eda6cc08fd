/*
 * Shows one assessment from the school's repository with its details, its entries in two tabs, and
 * buttons to copy it to a class or delete it. The subscription, the record and the entries all go
 * by the same id. The body appears only when the subscription is ready and the record is in the
 * cache; otherwise Missing stands in its place. After a deletion the slide panel closes, as its
 * record is gone.
 */
import { inOrder } from '../../../contract/quizzes/quiz.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { state } from '../../core/person/state.ts'
import { SchlQuizMain, SchlQuizMainDet } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { asking } from '../../core/work/actions.ts'
import { CopyButton, ItemActions, Written } from '../../homework/index.ts'
import { DeleteButton } from '../../kit/ActionButton.tsx'
import { Details } from '../../kit/Details.tsx'
import { Page } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'
import { Tabs } from '../../kit/Tabs.tsx'
import { Preview } from '../Entry.tsx'
import { EntryTable } from '../EntryTable.tsx'

/** An assessment that the school keeps, to read and to copy into a class. */
export default function SchlQuizIndexDisp({ id }: { id: string }) {
  // Being ready is not enough for the body: the subscription can be complete without a record for
  // this id, so the condition below asks for both.
  const asked = useSubscription('schlQuizMainOne', id)
  // Can be absent on the first renders, which is why the title falls back to an empty description.
  const quiz = SchlQuizMain.findOne(id)
  // Entries point to their assessment by parentId. They are put in order once here, so that List
  // and Preview show the same sequence.
  const entries = inOrder(SchlQuizMainDet.find({ parentId: id }))
  return (
    <Page title={_('clsQuizMainListStd_93', 'Title: ') + (quiz?.shortDesc ?? '')}>
      {quiz && asked.ready ? (
        <>
          <Details
            sparse
            of={[
              [_('clsQuizMainListStd_6', 'Subject'), quiz.subject],
              [_('clsQuizMainListStd_20', 'Lesson'), quiz.lesson],
              ['Sub Topic', quiz.subtopic],
              ['Keywords', quiz.keywords],
            ]}
          />
          <Written of={quiz.longDesc} />
          <ItemActions>
            <CopyButton
              label={_('clsQuizMainListStd_67', 'Copy to Class')}
              of={quiz}
              method="moveSchlQuizWork"
              mainOnly
            />
            <DeleteButton
              label={_('clsQuizMainListStd_69', 'Delete')}
              ask={asking.toDelete(undefined, undefined, 'Are you sure to delete this?')}
              run={() => call('delSchlQuiz', state.school!, quiz._id)}
              done="It has been deleted."
              after={() => slidePanel.closePanel()}
            />
          </ItemActions>
          <Tabs
            tabs={[
              [_('clsQuizMainListStd_2', 'List'), () => <EntryTable of={entries} />],
              [_('clsQuizMainListStd_72', 'Preview'), () => <Preview of={entries} />],
            ]}
          />
        </>
      ) : (
        <Missing of={asked} />
      )}
    </Page>
  )
}
