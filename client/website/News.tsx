/*
 * Shows a school's news, as a plain list and in a dialog behind a tab at the edge of the window.
 * Both go through one query on the client's cache, which filters by the current school and sorts
 * by falling creation date. No subscription is asked for here: the list holds what the cache has
 * at that moment.
 */
import { formatDay } from '../../contract/days.ts'
import { state } from '../core/person/state.ts'
import { SchoolNews } from '../core/service/caches.ts'
import { _ } from '../core/texts/index.ts'
import { Dialog } from '../kit/Dialog.tsx'
import { CloseButton, useOpen } from '../kit/DialogButton.tsx'
import { Html } from '../kit/Html.tsx'
import { NoData } from '../kit/states.tsx'

/** The school's news, the newest first. */
export const newsItems = () =>
  SchoolNews.find({ schoolId: state.school, recType: 'news' }, { sort: { creationDate: -1 } })

/**
 * The handler goes to the message body of each item and not to its heading, so a caller can react
 * to presses inside the message.
 */
export function NewsList({ onClick }: { onClick?: (event: MouseEvent) => void }) {
  const news = newsItems()
  if (!news.length) return <NoData>{_('dash1_7', 'No news to display')}</NoData>
  return (
    <ul class="grid gap-5">
      {news.map(({ _id, creationDate, msgSubject, msg }) => (
        <li key={_id}>
          <h3 class="font-semibold">
            {formatDay(creationDate)} {msgSubject}
          </h3>
          <Html class="text-base-content/70" of={msg} onClick={onClick} />
        </li>
      ))}
    </ul>
  )
}

/** A tab at the edge of the window that opens the news. The parts of the page leave a margin wider than it. */
export function NewsTab() {
  // The list is rendered only while the dialog is shown, so a closed tab doesn't run the query.
  const dialog = useOpen()
  return (
    <>
      <button
        type="button"
        class="fixed right-0 bottom-[30vh] z-10 min-h-20 w-6 rotate-180 rounded-r-field bg-black font-bold text-white [writing-mode:vertical-rl] text-sm md:w-8"
        onClick={dialog.open}
      >
        {_('skl2_2', 'News')}
      </button>
      {dialog.shown && (
        <Dialog title={_('skl2_3', 'School News')} wide light={false} onClose={dialog.close} actions={<CloseButton />}>
          <NewsList />
        </Dialog>
      )}
    </>
  )
}
