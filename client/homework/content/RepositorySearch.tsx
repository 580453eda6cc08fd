/*
 * Offers two ways to the same records, as cards and as folders, and both end in one onOpen that
 * shows the panel for the record's id. The cards come from a subscription and a search that share
 * the chosen grade; the folders come from one answer that can be asked for anew. Which repository
 * it is depends only on the names that the caller passes in.
 */
import { useSignal } from '@preact/signals'
import { FolderSearch } from 'lucide-preact'
import { grades } from '../../../contract/homework/content.ts'
import { perVisit } from '../../core/navigation/perVisit.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { state } from '../../core/person/state.ts'
import { ldate } from '../../core/school/helpers.ts'
import { useAnswer } from '../../core/service/answers.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { useSearch } from '../../core/work/search.ts'
import { Cards, RecordCard } from '../../kit/Cards.tsx'
import { Choice } from '../../kit/Choice.tsx'
import { Details } from '../../kit/Details.tsx'
import { Page } from '../../kit/Page.tsx'
import { SearchBox } from '../../kit/SearchBox.tsx'
import { Tabs } from '../../kit/Tabs.tsx'
import { Goto } from './ContentList.tsx'
import { Folders } from './Refreshable.tsx'

interface Props {
  /** What it holds. */
  about: string
  /**
   * This name and the three below belong together. Each union refuses an unknown name, but none of
   * them refuses a homework index beside a quiz tree.
   */
  publication: 'schlHomeWork' | 'schlQuiz'
  index: 'SchlHomeWorkIndex' | 'SchlQuizIndex'
  tree: 'getSchlRepo' | 'getSchlQuizRepo'
  panel: 'schlHomeWorkDisp' | 'schlQuizIndexDisp'
}

/** What the school keeps for all its classes: found by title and grade, or in folders. */
export function RepositorySearch({ about, publication, index, tree, panel }: Props) {
  const onOpen = (id: string) => slidePanel.showPanel(panel, { id })
  return (
    <Page title={_('schlHomeWorkIndex_1', 'Search Repository')} icon={FolderSearch} about={about} classMenu wide>
      <Tabs
        tabs={[
          [
            _('schlHomeWorkIndex_2', 'Card View'),
            () => <CardView publication={publication} index={index} onOpen={onOpen} />,
          ],
          [_('schlHomeWorkIndex_3', 'Folder View'), () => <FolderView tree={tree} onOpen={onOpen} />],
        ]}
      />
    </Page>
  )
}

/**
 * It stands outside the component, so mounting the cards again doesn't by itself reset it, and the
 * homework and quiz repositories share the one choice. 'All' goes to the subscription and the
 * search as a value like the others.
 */
const grade = perVisit('All')

interface Opening {
  onOpen: (id: string) => void
}

/**
 * The typed text goes to the search alone, the grade to the subscription as well, so what is
 * fetched and what is searched follow the same grade.
 */
function CardView({ publication, index, onOpen }: Pick<Props, 'publication' | 'index'> & Opening) {
  const gradeId = grade.value
  // Unlike the grade, this belongs to one mounting and begins empty with the next.
  const text = useSignal('')
  const asked = useSubscription(publication, state.school, gradeId)
  const found = useSearch(index, text.value, { gradeId })
  return (
    <>
      <div class="grid items-end gap-3 sm:grid-cols-[1fr_14rem]">
        <SearchBox
          found={found}
          placeholder={_('schlHomeWorkIndex_4', 'Search Short Description here')}
          onSearch={typed => {
            text.value = typed
          }}
        />
        <Choice
          label={_('schlHomeWorkIndex_24', 'Grade')}
          placeholder={_('schlHomeWorkIndex_6', 'All')}
          options={grades}
          value={gradeId === 'All' ? undefined : gradeId}
          onValue={chosen => {
            // The choice has no 'All' of its own: it is given undefined in that case and shows its
            // placeholder, and an undefined that comes back turns into 'All' again.
            grade.value = chosen ?? 'All'
          }}
        />
      </div>
      <Cards of={found} asked={asked}>
        {item => (
          <RecordCard title={item.shortDesc} actions={<Goto to={item.shortDesc} onClick={() => onOpen(item._id)} />}>
            <p class="text-base-content/70 empty:hidden">{[item.lesson, item.subtopic].filter(Boolean).join(' · ')}</p>
            <Details
              of={[
                [_('schlHomeWorkIndex_22', 'Subject'), item.subject],
                [_('schlHomeWorkIndex_23', 'Type'), item.docType],
                [_('schlHomeWorkIndex_24', 'Grade'), item.gradeId],
                [_('schlHomeWorkIndex_25', 'Created by'), item.creationBy],
                [_('schlHomeWorkIndex_26', 'Created on'), ldate(item.createdDt)],
              ]}
            />
          </RecordCard>
        )}
      </Cards>
    </>
  )
}

/**
 * The two requests differ in their last argument: false for the answer on arrival, true when the
 * button asks for a new one. The answer is the list of nodes itself, so nodesIn hands it on
 * unchanged.
 */
const FolderView = ({ tree, onOpen }: Pick<Props, 'tree'> & Opening) => (
  <Folders
    first={useAnswer(tree, state.school, false)}
    anew={() => call(tree, state.school!, true)}
    nodesIn={nodes => nodes}
    onOpen={onOpen}
  />
)
