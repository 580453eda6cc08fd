/*
 * Builds copies of homework and stores them either in a class or as entries of the repository, and
 * turns class work into such an entry and back. Homework goes through contentOf and class work
 * through asHomeWork; keep then writes to the repository and giveTo to a class. The sourceId runs
 * through these paths: it names the record a copy came from, lets keep replace an earlier entry
 * and lets giveTo look for copies that the class has already. Checks on the source and the target
 * class come before the write, so a refusal stores nothing.
 */
import { staff as staffRoles } from '../../contract/access.ts'
import { addDays, momentOn, today } from '../../contract/days.ts'
import { nameIn } from '../../contract/files.ts'
import { type Classwork, repositoryProblem } from '../../contract/homework/classwork.ts'
import type { Authored } from '../../contract/homework/content.ts'
import type { HomeWork, RepositoryHomeWork } from '../../contract/homework/homework.ts'
import { ClassworkItems, HomeWorks, RepositoryHomeWorks } from '../../contract/homework/kinds.ts'
import { ofGrade } from '../../contract/search.ts'
import { html, markupOf, paragraph, richText } from '../core/outgoing/markup.ts'
import { type Context, type Handlers, staff, wrong } from '../core/rights/access.ts'
import { rule } from '../core/rights/rules.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { begun, managedWork } from './classwork.ts'
import { assertMayDiscard, assertNotThere, authored, authorOf, onRepositoryCards, taught, topicOf } from './content.ts'
import { repositoryTree } from './views.ts'

/** Homework and class work on their way to other classes, directly or through the school's repository. */

type Entry = Omit<RepositoryHomeWork, '_id' | 'keptBy'>
/**
 * The fields left out here are set by the callers, since author, source and way of evaluation
 * depend on where the copy goes.
 */
type Content = Omit<Entry, 'sourceId' | 'workType' | keyof Authored>

/** What goes along with a copy. The type asks for each field, so that a new one stays behind until somebody decides about it. */
function contentOf(work: HomeWork | RepositoryHomeWork): { [Field in keyof Required<Content>]: Content[Field] } {
  // Fields are picked by name rather than spread, so dates and whatever else the work carries are
  // dropped unless listed here or returned by topicOf.
  const { docType, attachURL1, attachURL2, ansDesc, attachURL3, attachURL4, evaluated, maxCredits, reuse } = work
  const files = { attachURL1, attachURL2, attachURL3, attachURL4 }
  return { ...topicOf(work), ...files, docType, ansDesc, evaluated, maxCredits, reuse }
}

/**
 * Keeping the same source twice reuses the _id of the earlier entry, so the second put replaces
 * the first. The keptBy is whoever keeps it now, who need not be the author.
 */
function keep({ store, asker }: Context, entry: Entry) {
  const earlier = store.first(RepositoryHomeWorks, { sourceId: entry.sourceId })
  store.put(RepositoryHomeWorks, { ...entry, _id: earlier?._id, keptBy: asker.userId! })
}

/**
 * The right to the target class is asked for before the search for earlier copies, so nobody
 * learns about copies in a class that isn't theirs.
 */
function giveTo(context: Context, classId: string, work: HomeWork | RepositoryHomeWork, sourceId: string) {
  context.classOf(classId, 'staff')
  assertNotThere(context, context.store.find(HomeWorks, { classId, sourceId }))
  // The asker becomes the author of the copy, and it starts hidden and open, whatever the state of
  // the source.
  const copy = { ...contentOf(work), ...authored(context), classId, sourceId, show: false, closed: false }
  context.store.put(HomeWorks, copy)
}

/**
 * A file without a name of its own is shown under the name taken from its address.
 */
const fileLink = (src: string, name = nameIn(src)) => paragraph(html`<a href="${src}">${name}</a>`)

/** Homework has room for two files and no picture of its own: the rest goes into its text. */
function asHomeWork(work: Classwork): Entry {
  // The ! on subId and gradeId below checks nothing at run time; moveclswork runs
  // repositoryProblem before it calls this.
  const { schoolID, subject, lesson, subtopic, keywords, creationBy, imageLink } = work
  // With four files, the first two become attachURL1 and attachURL2, and the other two become
  // links at the end of longDesc. Without fileURL both attachments stay undefined.
  const [first, second, ...more] = work.fileURL ?? []
  return {
    sourceId: work._id,
    schoolID,
    subject,
    lesson,
    subtopic,
    keywords,
    creationBy,
    subId: work.subId!,
    gradeId: work.gradeId!,
    shortDesc: work.workTitle,
    docType: 'Flip Learn',
    longDesc: markupOf(
      imageLink && paragraph(html`<img src="${imageLink}" alt="">`),
      richText(work.workDesc),
      more.map(({ src, filename }) => fileLink(src, filename)),
    ),
    attachURL1: first?.src,
    attachURL2: second?.src,
    ansDesc: work.workSummDesc,
    workType: work.workType,
    evaluated: false,
    reuse: true,
    createdDt: work.creationDate,
    creationUId: work.creationId,
  }
}

export const rules = [rule(RepositoryHomeWorks, { read: staffRoles })]

export const methods: Handlers = {
  moveclshwcls: staff((context, _school, classId, id) => {
    giveTo(context, classId, taught(context, context.store.need(HomeWorks, id)), id)
  }),

  moveclshomeworkid: staff((context, id) => {
    const work = taught(context, context.store.need(HomeWorks, id))
    // Unlike a copy for a class, the entry keeps the author of the homework, whoever puts it
    // there.
    keep(context, { ...contentOf(work), ...authorOf(work), sourceId: id })
  }),

  moveclswork: staff((context, id) => {
    const work = managedWork(context, id)
    const problem = repositoryProblem(work)
    if (problem) throw wrong(problem)
    keep(context, asHomeWork(work))
  }),

  moveSchlHomeWork: staff((context, _school, classId, id) => {
    const kept = context.store.need(RepositoryHomeWorks, id)
    // Passing on the sourceId of the entry, not its own id, lets giveTo recognise a copy that
    // reached the class directly.
    giveTo(context, classId, kept, kept.sourceId)
  }),

  movetoClsWork: staff((context, _school, classId, id) => {
    const kept = context.store.need(RepositoryHomeWorks, id)
    const { shortDesc: workTitle, longDesc: workDesc, ...topic } = topicOf(kept)
    // An entry that came from class work brings its workType, which must win: asHomeWork sets
    // evaluated to false, so 'EvalY' would otherwise come back as 'EvalN'. Entries from homework
    // have none and fall back on evaluated. The answer is due a week from today at 17:00.
    context.store.put(ClassworkItems, {
      ...begun(context, context.classOf(classId, 'staff')),
      ...topic,
      parentrepoId: id,
      workTitle,
      workDesc,
      // The summary of class work has no files of its own.
      workSummDesc: markupOf(
        richText(kept.ansDesc),
        [kept.attachURL3, kept.attachURL4].flatMap(src => (src ? fileLink(src) : [])),
      ),
      workType: kept.workType ?? (kept.evaluated ? 'EvalY' : 'EvalN'),
      fileURL: [kept.attachURL1, kept.attachURL2].flatMap(src => (src ? { src, filename: nameIn(src) } : [])),
      submissionDate: momentOn(addDays(today(), 7), '17:00'),
    })
  }),

  getSchlRepo: staff(({ store }) => repositoryTree(store.find(RepositoryHomeWorks, {}, { sort: { shortDesc: 1 } }))),

  delschlhomeworkid: staff((context, id) => {
    // Removing an entry leaves the copies in classes as they are.
    assertMayDiscard(context, context.store.need(RepositoryHomeWorks, id))
    context.store.remove(RepositoryHomeWorks, id)
  }),
}

/**
 * The list sends just the fields for the cards, newest first; the whole entry goes out when a
 * single one is opened.
 */
export const publications: Publishers = {
  schlHomeWork: staff((_, _school, gradeId) => [
    records(RepositoryHomeWorks, ofGrade({ gradeId }), { fields: onRepositoryCards, sort: { createdDt: -1 } }),
  ]),
  schlHomeWorkOne: staff((_, _school, id) => [records(RepositoryHomeWorks, { _id: id })]),
}
