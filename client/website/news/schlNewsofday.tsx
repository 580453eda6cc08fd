/*
 * Lets an administrator keep the school's public news and its thoughts of the day. Both kinds are
 * records of SchoolNews, told apart by recType, and one subscription serves both lists. News goes
 * through a form and can be edited, deleted and published as a message; a thought is a single text
 * that can be added or deleted. New records of either kind get their school and author from the
 * same helper, while changes are written under the record's _id.
 */
import { Newspaper, Pencil, Plus, Send, Trash2 } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import { formatDay } from '../../../contract/days.ts'
import type { RecordOfKind } from '../../../contract/kind.ts'
import { type NewsItems, SchlNewsItem } from '../../../contract/website/news.ts'
import { state } from '../../core/person/state.ts'
import { SchoolNews } from '../../core/service/caches.ts'
import { account, call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { asking } from '../../core/work/actions.ts'
import { ActionButton, DeleteButton } from '../../kit/ActionButton.tsx'
import { Cards, RecordCard } from '../../kit/Cards.tsx'
import { FormButton } from '../../kit/form/FormDialog.tsx'
import { Html } from '../../kit/Html.tsx'
import { Page } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'
import { askingToTakeBack } from '../../messages/index.ts'
import { newsItems } from '../News.tsx'

/**
 * Shared by "Add News" and "Edit", so a change to the fields or labels reaches both. recType is
 * not among the fields: adding sets it after spreading the item, and a record saved without 'news'
 * there would lack the mark that separates it from the thoughts.
 */
const newsForm = {
  title: 'New News',
  wide: true,
  schema: SchlNewsItem,
  fields: ['msgSubject', 'creationDate', 'msg'],
  looks: { msgSubject: { label: 'Title' }, creationDate: { label: 'Date' } },
} as const

/**
 * A function and not a constant, so that the school and the account are read when a record is
 * made. Both must be known by then, as the exclamation marks only quiet the type checker and check
 * nothing at run time.
 */
const origin = () => ({ schoolId: state.school!, creationId: account.value! })

/** What the school tells everybody, signed in or not: its news, and its thoughts of the day. */
export default function SchlNewsofday() {
  // The one subscription stands behind both lists, so its state is handed to the cards and to the
  // notice for missing thoughts alike.
  const asked = useSubscription('sklweb', state.school)
  // Newest first. The filter on recType keeps the news out, which lies in the same collection and
  // is fetched by newsItems() instead.
  const thoughts = SchoolNews.find({ schoolId: state.school, recType: 'thought' }, { sort: { creationDate: -1 } })
  return (
    <Page title={_('schlNewsofday_1', 'School News update')} icon={Newspaper}>
      <p class="text-base-content/70 text-sm italic">
        {_(
          'schlNewsofday_2',
          'Note: News and Thought of the day is available to a user even if they are not logged in or for open to public. Use Messages if the need is to have a news as internal communication within School',
        )}
      </p>
      <Heading of="News">
        <FormButton
          {...newsForm}
          label="Add News"
          icon={Plus}
          stays
          stamp={origin}
          save={item => SchoolNews.insert({ ...item, recType: 'news' })}
        />
      </Heading>
      <Cards of={newsItems()} asked={asked} empty={_('dash1_7', 'No news to display')}>
        {item => <NewsCard of={item} />}
      </Cards>

      <Heading of="Thought of the Day">
        <AddThought />
      </Heading>
      {!thoughts.length && <Missing of={asked}>No thought of the day entered</Missing>}
      <ul class="grid grid-cols-1 gap-3">
        {thoughts.map(({ _id, msg }) => (
          <li key={_id} class="card-box flex items-center gap-2">
            <Html class="wrap-anywhere min-w-0 grow" of={msg} />
            <DeleteButton
              class="px-2.5 text-error"
              run={() => SchoolNews.remove(_id)}
              done="News Item has been deleted."
            />
          </li>
        ))}
      </ul>
    </Page>
  )
}

/**
 * Puts a section's title on the left and its add button on the right.
 */
const Heading = ({ of, children }: { of: string; children: ComponentChildren }) => (
  <div class="flex items-center justify-between gap-2">
    <h2 class="font-semibold">{of}</h2>
    {children}
  </div>
)

/**
 * One news item with its actions. A message published from it follows the item when it is edited
 * or deleted, which is why the edit form carries a note and deleting asks first. Publishing hands
 * the server only the ids of the item and the school, so it concerns the saved record and not text
 * still open in a form.
 */
const NewsCard = ({ of }: { of: RecordOfKind<typeof NewsItems> }) => (
  <RecordCard
    title={`${formatDay(of.creationDate)} ${of.msgSubject}`}
    actions={
      <>
        <FormButton
          {...newsForm}
          label="Edit"
          icon={Pencil}
          look="ghost"
          class="px-2.5"
          record={of}
          save={change => SchoolNews.update(of._id, change)}
        >
          <p class="text-base-content/70">
            A message that it has been published as changes too. To notify everybody of that, publish it again.
          </p>
        </FormButton>
        <ActionButton
          label="Delete"
          icon={Trash2}
          look="ghost"
          class="px-2.5 text-error"
          ask={askingToTakeBack('A message that it has been published as goes too.')}
          run={meant => SchoolNews.remove(of._id, meant)}
          done={['Deleted!', 'News Item has been deleted.']}
        />
        <ActionButton
          label="Publish"
          icon={Send}
          look="ghost"
          class="px-2.5"
          ask={asking.sure('This will publish this as a message in the app as well.', 'Yes, publish it!')}
          run={() => call('publishNewsSchl', of._id, state.school!)}
          done={['Published!', 'News Item has been published as a message.']}
        />
      </>
    }
  >
    <Html of={of.msg} />
  </RecordCard>
)

/**
 * The text typed into the question arrives in run as msg, so no form is needed. The date is the
 * moment of adding, which puts a new thought at the top of the list unless another record bears a
 * later date.
 */
const AddThought = () => (
  <ActionButton
    label="Add"
    icon={Plus}
    ask={asking.text('Thought of the Day', {
      type: 'textarea',
      placeholder: 'Type your thought of the day...',
    })}
    run={msg => SchoolNews.insert({ ...origin(), recType: 'thought', creationDate: new Date(), msg })}
    done={['Added!', 'Thought of the day added.']}
  />
)
