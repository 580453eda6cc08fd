/*
 * Edits the stored thought without the repository, and sends the user on to the screen for the
 * news and thoughts that visitors see.
 */
import { editor } from './Editor.tsx'

export default editor(
  'School Website Update - Thought and News for the day',
  ['sklNameShort', 'sklNameLong', 'sklThtMsg'],
  {
    repository: false,
    note: (
      <>
        The news and thoughts that visitors see are written under{' '}
        <a class="link link-primary" href="/schlNewsofday">
          School News
        </a>
        . The thought below is kept, but no page shows it.
      </>
    ),
  },
)
