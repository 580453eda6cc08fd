import type { Topic, TreeNode, Views } from '../../contract/homework/content.ts'
import { compare } from '../../contract/query.ts'
import { groupBy } from '../../contract/sums.ts'
import { html, markupOf } from '../core/outgoing/markup.ts'

type Level = 'gradeId' | 'subject' | 'lesson'

const grouped = (items: readonly Topic[], level: Level) =>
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

/** The items of a class by subject and lesson. `answers` are those of the audience: they name their item as parent. */
export function viewsOf(items: readonly Topic[], answers: readonly { parentId?: string }[]): Views {
  const answered = new Set(answers.map(answer => answer.parentId))
  return {
    n: grouped(items, 'subject').map(([subject, ofSubject]) => ({
      subject,
      lessons: grouped(ofSubject, 'lesson').map(([lesson, ofLesson]) => {
        const topics = ofLesson.map(({ _id, shortDesc }) => ({ _id, shortDesc, ans: answered.has(_id) }))
        return { lesson, totcnt: topics.length, anscnt: topics.filter(topic => topic.ans).length, topics }
      }),
    })),
    f: foldersOf(items, ['subject', 'lesson']),
  }
}
