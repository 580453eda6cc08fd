/*
 * Lists the notes of a class for one of two streams and gives staff a button to add one. useNotes
 * looks up the stream, subscribes to its messages, pages through the cached ones and returns a
 * title, a button and a list; NotesTab and notesPage only arrange these three in different frames.
 */
import { BookOpen, Plus } from 'lucide-preact'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { isStaff } from '../../core/person/acting.ts'
import { state } from '../../core/person/state.ts'
import { formatcls } from '../../core/school/helpers.ts'
import { Messages } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { further, Paginator } from '../../core/work/pager.ts'
import { Button } from '../../kit/Button.tsx'
import { Page } from '../../kit/Page.tsx'
import { FeedPager } from '../../kit/Pager.tsx'
import { MessageList } from '../../messages/index.ts'

const myMessagesHomework = new Paginator(Messages)
const myMessagesClasswork = new Paginator(Messages)

/**
 * Each type has to equal the msgType that the form in its panel writes, or a new note wouldn't
 * appear in the list it was added from.
 */
const streams = {
  HW: { type: 'HomeWork', title: () => 'Homework List', pager: myMessagesHomework, panel: 'clsHWSlider' },
  CW: {
    type: 'TodayInClass',
    // A function, so that the text is looked up at each render and not once when the module loads.
    title: () => _('clsCW_1', 'Today in Class'),
    pager: myMessagesClasswork,
    panel: 'clsCWSlider',
  },
} as const

/** As many at first, and on each page. */
const first = 20

function useNotes(of: keyof typeof streams) {
  const { type, title, pager, panel } = streams[of]
  const cls = state.class
  // Asks for 20 at first, and for 40 once further stands at 20. Without a class there are no
  // arguments to subscribe with.
  const asked = useSubscription('msgscls', cls ? { cls, type, limit: first + further.value } : undefined)
  // Reads from the cache, newest first, and leaves out messages that have a parent.
  const paged = pager.find(
    { school: state.school, msgClass: cls, msgType: type, parent: null },
    { sort: { creationDate: -1 }, itemsPerPage: first, first },
  )
  return {
    title: title(),
    add: isStaff() && (
      <Button onClick={() => slidePanel.showPanel(panel)}>
        <Plus size={18} /> {_('clsHomeWorkList_2', 'Add')}
      </Button>
    ),
    list: (
      <>
        <FeedPager of={paged} />
        <MessageList of={paged} asked={asked} />
      </>
    ),
  }
}

/** The short notes of the class in context, on its homework or on what it did today: in a tab, and as a page. */
export function NotesTab({ of }: { of: keyof typeof streams }) {
  const { title, add, list } = useNotes(of)
  return (
    <>
      <header class="flex min-h-10 items-center justify-between gap-2">
        <h2 class="font-semibold">{title}</h2>
        {add}
      </header>
      {list}
    </>
  )
}

/**
 * Call it once at module level: each call makes a new component, and a call during a render would
 * mount the page afresh every time.
 */
export const notesPage = (of: keyof typeof streams) =>
  function NotesPage() {
    const { title, add, list } = useNotes(of)
    return (
      <Page title={title} icon={BookOpen} about={formatcls(state.class)} actions={add}>
        {list}
      </Page>
    )
  }
