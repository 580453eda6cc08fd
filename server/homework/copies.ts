import { staff as staffRoles } from '../../contract/access.ts'
import { addDays, momentOn, today } from '../../contract/days.ts'
import { nameIn } from '../../contract/files.ts'
import { type Classwork, repositoryProblem } from '../../contract/homework/classwork.ts'
import type { HomeWork, RepositoryHomeWork } from '../../contract/homework/homework.ts'
import { ClassworkItems, HomeWorks, RepositoryHomeWorks } from '../../contract/homework/kinds.ts'
import { ofGrade } from '../../contract/search.ts'
import { html, markupOf, paragraph, richText } from '../core/outgoing/markup.ts'
import { newId } from '../core/records/records.ts'
import { type Context, type Handlers, staff, wrong } from '../core/rights/access.ts'
import { rule } from '../core/rights/rules.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { begun, managedWork } from './classwork.ts'
import { assertMayDiscard, assertNotThere, authored, onRepositoryCards, taught } from './content.ts'
import { repositoryTree } from './views.ts'

/** Homework and class work on their way to other classes, directly or through the school's repository. */

type Content = Omit<RepositoryHomeWork, '_id' | 'keptBy'>

/** What is left of homework without its class and its dates. */
const contentOf = ({
  _id: sourceId,
  classId,
  show,
  closed,
  relDt,
  submitDt,
  solvedAfter,
  ...content
}: HomeWork): Content => ({ ...content, sourceId })

function fromRepository({ store }: Context, id: string): Content {
  const { _id, keptBy, ...content } = store.need(RepositoryHomeWorks, id)
  return content
}

function keep({ store, asker }: Context, content: Content) {
  const earlier = store.first(RepositoryHomeWorks, { sourceId: content.sourceId })
  store.put(RepositoryHomeWorks, { ...content, _id: earlier?._id, keptBy: asker.userId! })
}

function giveTo(context: Context, classId: string, { workType: _, ...content }: Content) {
  context.classOf(classId, 'staff')
  assertNotThere(context, context.store.find(HomeWorks, { classId, sourceId: content.sourceId }))
  const copy = { ...content, ...authored(context), _id: newId(), classId, show: false, closed: false }
  context.store.put(HomeWorks, copy)
}

const fileLink = (src: string, name = nameIn(src)) => paragraph(html`<a href="${src}">${name}</a>`)

/** Homework has room for two files and no picture of its own: the rest goes into its text. */
function asHomeWork(work: Classwork): Content {
  const { schoolID, subject, lesson, subtopic, keywords, creationBy, imageLink } = work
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
    giveTo(context, classId, contentOf(taught(context, context.store.need(HomeWorks, id))))
  }),

  moveclshomeworkid: staff((context, id) => {
    keep(context, contentOf(taught(context, context.store.need(HomeWorks, id))))
  }),

  moveclswork: staff((context, id) => {
    const work = managedWork(context, id)
    const problem = repositoryProblem(work)
    if (problem) throw wrong(problem)
    keep(context, asHomeWork(work))
  }),

  moveSchlHomeWork: staff((context, _school, classId, id) => giveTo(context, classId, fromRepository(context, id))),

  movetoClsWork: staff((context, _school, classId, id) => {
    const { subId, subject, lesson, subtopic, keywords, gradeId, ...content } = fromRepository(context, id)
    context.store.put(ClassworkItems, {
      ...begun(context, context.classOf(classId, 'staff')),
      subId,
      subject,
      lesson,
      subtopic,
      keywords,
      gradeId,
      parentrepoId: id,
      workTitle: content.shortDesc,
      workDesc: content.longDesc,
      // The summary of class work has no files of its own.
      workSummDesc: markupOf(
        richText(content.ansDesc),
        [content.attachURL3, content.attachURL4].flatMap(src => (src ? fileLink(src) : [])),
      ),
      workType: content.workType ?? (content.evaluated ? 'EvalY' : 'EvalN'),
      fileURL: [content.attachURL1, content.attachURL2].flatMap(src => (src ? { src, filename: nameIn(src) } : [])),
      submissionDate: momentOn(addDays(today(), 7), '17:00'),
    })
  }),

  getSchlRepo: staff(({ store }) => repositoryTree(store.find(RepositoryHomeWorks, {}, { sort: { shortDesc: 1 } }))),

  delschlhomeworkid: staff((context, id) => {
    assertMayDiscard(context, context.store.need(RepositoryHomeWorks, id))
    context.store.remove(RepositoryHomeWorks, id)
  }),
}

export const publications: Publishers = {
  schlHomeWork: staff((_, _school, gradeId) => [
    records(RepositoryHomeWorks, ofGrade({ gradeId }), { fields: onRepositoryCards, sort: { createdDt: -1 } }),
  ]),
  schlHomeWorkOne: staff((_, _school, id) => [records(RepositoryHomeWorks, { _id: id })]),
}
