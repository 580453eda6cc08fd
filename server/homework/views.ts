import type { Topic, TreeNode, Views } from '../../contract/homework/content.ts'
import { compare } from '../../contract/query.ts'
import { groupBy } from '../../contract/sums.ts'
import { html, markupOf } from '../core/outgoing/markup.ts'

type Level = 'gradeId' | 'subject' | 'lesson'

const grouped = <T extends Topic>(items: readonly T[], level: Level) =>
  [...groupBy(items, item => item[level] || 'General')].sort(([a], [b]) => compare(a, b))

/** Folders by each of the levels in turn, with the items in the innermost. */
function foldersOf(items: readonly Topic[], [level, ...deeper]: readonly Level[]): TreeNode[] {
  if (level)
    return grouped(items, level).map(([name, inner]) => ({ text: markupOf(name), nodes: foldersOf(inner, deeper) }))
  return items.map(({ _id, shortDesc }) => ({
    text: markupOf(html`<span class="btntreedet" data-id="${_id}">${shortDesc}</span>`),
  }))
}

export const repositoryTree = (items: readonly Topic[]) => foldersOf(items, ['gradeId', 'subject', 'lesson'])

/** The items of a class by subject and lesson, with how many of those that want an answer have one from the audience. */
export function viewsOf<T extends Topic>(
  items: readonly T[],
  answered: Iterable<string | undefined>,
  wantsAnswer: (item: T) => boolean = () => true,
): Views {
  const done = new Set(answered)
  return {
    n: grouped(items, 'subject').map(([subject, ofSubject]) => ({
      subject,
      lessons: grouped(ofSubject, 'lesson').map(([lesson, ofLesson]) => {
        const topics = ofLesson.map(({ _id, shortDesc }) => ({ _id, shortDesc, ans: done.has(_id) }))
        const wanted = ofLesson.filter(wantsAnswer)
        return { lesson, totcnt: wanted.length, anscnt: wanted.filter(each => done.has(each._id)).length, topics }
      }),
    })),
    f: foldersOf(items, ['subject', 'lesson']),
  }
}
