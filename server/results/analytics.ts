/*
 * Compares the marks of classes by subject, term and grade, and names the best students. Marks
 * from final tests and from loaded result sheets are first brought into one shape by `marksOf`;
 * `compared` then works out the figures for each class, and `chartsOf` and `toppersOf` read these.
 * One handler offers the choices and the other analyses what was chosen. Both start from
 * `marksOf`, so the values offered are the very ones that the filter compares later.
 */
import { management } from '../../contract/access.ts'
import type { Classyear } from '../../contract/classes/classyear.ts'
import { Classes } from '../../contract/classes/kinds.ts'
import { Students } from '../../contract/people/kinds.ts'
import type { AnalysisRequest, ClassAnalytics, NamedChart } from '../../contract/results/analytics.ts'
import { ResultSheets } from '../../contract/results/kinds.ts'
import { average, countBy, groupBy, measure } from '../../contract/sums.ts'
import { datasetChart } from '../core/outgoing/charts.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, type Handlers, staff } from '../core/rights/access.ts'
import { assertOn } from '../core/rights/features.ts'
import { titleOf } from '../reports/shared.ts'
import { coursesOf } from './gradebook.ts'
import { gradeOf, scale } from './grades.ts'
import { figuresOf, haveMaxima, type Roll, rankOf, rollOf, type Score, scoresIn } from './ranking.ts'
import { categoryEntries, placeIn, scored } from './scores.ts'

/** A student's mark in a final test, or in a result that was loaded ready-made. A test's reference is its identifier. */
interface Mark extends Score {
  /**
   * The roll of the whole class, shared by all its marks, so that figures for one subject or term
   * are still reckoned against the class.
   */
  roll: Roll
  /**
   * The title with its year, so the same class in two years makes two groups.
   */
  class1: string
  currYear: string
  term: string
  reference: string
}

function marksOf(store: Records, aClass: Classyear): Mark[] {
  const [class1, roll] = [titleOf(aClass), rollOf(store, aClass)]
  // A score may rest on several tests; the first one gives its year and reference, so there must
  // be at least one.
  const tested = scoresIn(aClass, coursesOf(store, aClass)).map(score => {
    const { currYear, termDesc, description: reference } = score.tests[0]!
    // The class's own term list comes first, and the description kept with the test is used only
    // when the term is not there or has no description.
    const term = aClass.termList?.find(each => each.termId === score.termId)?.desc || termDesc
    return Object.assign(score, { roll, class1, currYear, term, reference })
  })
  // The term grids of the students' sheets say again what the tests say.
  const loaded = store.find(ResultSheets, { classId: aClass._id }).flatMap(sheet => {
    // A sheet without a result type takes its reference as the term as well.
    const { currYear, reference, resType: term = reference } = sheet
    // The entry is spread last, so where it has a field of the same name, its value wins.
    return categoryEntries(sheet).map(entry => ({ roll, class1, currYear, term, reference, ...entry }))
  })
  // The line breaks keep the parts of the key apart: without them "A1" with "2" would be the same
  // as "A" with "12".
  return [...tested, ...scored(loaded, entry => [entry.reference, entry.term, placeIn(entry)].join('\n'))]
}

const by = (marks: readonly Mark[], field: 'class1' | 'subject' | 'term') => groupBy(marks, mark => mark[field])

/** The marks of one class, with the figures that both charts and toppers are made of. */
function compared(marks: Mark[]) {
  // All parts use the roll of the first mark, so `marks` must not be empty and must belong to one
  // class.
  const withFigures = (some: Mark[]) => ({ marks: some, figures: figuresOf(some, marks[0]!.roll) })
  return {
    ...withFigures(marks),
    subjects: measure(by(marks, 'subject'), withFigures),
    terms: measure(by(marks, 'term'), withFigures),
  }
}

type Compared = ReturnType<typeof compared>
/**
 * What a whole class has in common with one of its subjects or terms, so the functions below work
 * on either.
 */
type Part = Pick<Compared, 'marks' | 'figures'>

/**
 * Each student weighs the same, however many marks lie behind the figure: 80, 60 and 40 average
 * 60.
 */
const meanOf = ({ figures }: Part) => average([...figures.values()], figure => figure)

function gradesIn({ figures }: Part) {
  const grades = scale.map(each => each.grade)
  return countBy(figures.values(), figure => gradeOf(figure).grade, grades)
}

/**
 * Expects marks of a single kind, as `analyse` separates them, because the first mark answers for
 * the rest.
 */
function chartsOf({ marks, classes }: { marks: Mark[]; classes: Map<string, Compared> }) {
  const eachClass = <V>(figures: (ofClass: Compared) => V) => Object.fromEntries(measure(classes, figures))
  // Nested by class title and then by subject or term, with the mean as the value.
  const means = (parts: 'subjects' | 'terms') => eachClass(ofClass => measure(ofClass[parts], meanOf))
  // Without maxima the marks are no percentages, so this chart has no upper limit of 100. This has
  // to be asked before the next check, which takes percentages for granted.
  if (!haveMaxima(marks)) return [datasetChart('bar', means('subjects'), { title: 'Loaded results: average mark' })]
  if (!marks[0]?.tests)
    return [datasetChart('bar', means('subjects'), { title: 'Loaded results: average in per cent', max: 100 })]
  return [
    datasetChart('bar', means('subjects'), { title: 'Average by subject, in per cent', max: 100 }),
    datasetChart('bar', means('terms'), { title: 'Average by term, in per cent', max: 100 }),
    datasetChart('bar', eachClass(gradesIn), { title: 'Students by grade' }),
  ]
}

type Naming = (student: string) => string | undefined

/** The first three ranks, with all who share them. */
function toppersOf({ marks, figures }: Part, nameOf: Naming) {
  // Sorts a copy, highest first, and leaves the map in its own order.
  const best = [...figures].sort(([, one], [, other]) => other - one)
  const unit = haveMaxima(marks) ? '%' : ''
  // The third figure is the bar, and whoever equals it is let in: of 95, 90, 90, 90 and 80 the
  // first four stay. With fewer than three students the bar is 0.
  return best
    .filter(([, figure]) => figure >= (best[2]?.[1] ?? 0))
    .map(([student, figure]) => `${rankOf(student, figures)}. ${nameOf(student)} (${figure}${unit})`)
}

/** What came ready-made has no weight in the year, and marks without a maximum can't be reckoned together with shares. */
const setOf = ({ tests, max }: Mark) => (tests ? '' : max ? ', loaded results' : ', loaded marks')

function analyse(all: Mark[], nameOf: Naming): ClassAnalytics {
  // Tests, loaded results and loaded marks are never averaged together. Empty sets are dropped
  // because the steps after this read the first mark.
  const sets = [...groupBy(all, setOf, ['']).values()]
    .filter(marks => marks.length)
    .map(marks => ({ marks, classes: measure(by(marks, 'class1'), compared) }))
  // Taken from all the sets, so that each row of the table has the same columns.
  const subjects = [...by(all, 'subject').keys()]
  // The data of a row follows the order of `label`, and a subject that the class lacks gives an
  // empty list to hold its place. A class with both tests and loaded results gets two rows, told
  // apart by the ending of their labels. Charts are numbered across the sets: three from one and
  // one from the next make class0 to class3.
  return {
    charts: sets.flatMap(chartsOf).map((data, place): NamedChart => ({ chartid: `class${place}`, data })),
    label: ['Overall', ...subjects],
    table: sets.flatMap(({ classes }) =>
      [...classes].map(([label, ofClass]) => ({
        label: label + setOf(ofClass.marks[0]!),
        data: [ofClass, ...subjects.map(each => ofClass.subjects.get(each))].map(part =>
          part ? toppersOf(part, nameOf) : [],
        ),
      })),
    ),
  }
}

const narrowing = ['subject', 'term', 'reference', 'currYear'] as const
/**
 * A mark must fit every field that was filled in, and any one of the values within a field. A
 * field that is missing or empty lets all marks through.
 */
const isChosen = (request: AnalysisRequest) => (mark: Mark) =>
  narrowing.every(field => !request[field]?.length || request[field].includes(mark[field]))

/** The management has the school's analytics besides. */
function assertAnalysing(context: Context) {
  if (!context.is(management)) assertOn(context, 'marksAnalytics')
}

export const methods: Handlers = {
  getRepAParm: staff((context, _, route, classId) => {
    const { store, classOf, opensClass } = context
    assertAnalysing(context)
    // One route asks for a single class by its id; otherwise all classes that are open to this
    // member of staff are taken.
    const open =
      route === 'classanalyticssingle'
        ? [classOf(classId, 'staff')]
        : store.find(Classes).filter(aClass => opensClass(aClass._id, 'staff'))
    // Classes without marks are left out, so they are not offered as a choice.
    const marked = open.map(of => ({ of, marks: marksOf(store, of) })).filter(each => each.marks.length)
    const marks = marked.flatMap(each => each.marks)
    const choices = (field: (typeof narrowing)[number]) =>
      [...new Set(marks.map(mark => mark[field]))].map(value => ({ value, label: value }))
    // Classes are chosen by id, while the other choices send back their own text. The numeric
    // comparison puts class 2 before class 10.
    return {
      class1: marked
        .map(({ of }) => ({ value: of._id, label: titleOf(of) }))
        .sort((one, other) => one.label.localeCompare(other.label, 'en', { numeric: true })),
      subject: choices('subject'),
      term: choices('term'),
      reference: choices('reference'),
      year: choices('currYear'),
    }
  }),

  getRepAParmA: staff((context, request) => {
    const { store, classOf } = context
    assertAnalysing(context)
    // A class that is sent twice counts once, and each id goes through `classOf` before its marks
    // are read. With no classes the analysis has no charts and no rows.
    const classes = [...new Set(request.class1)].map(id => classOf(id, 'staff'))
    // A sheet keeps the name that it was entered with, and the office may have corrected that.
    const nameOf = (student: string) => store.get(Students, `${classes[0]!.schoolID}-${student}`)?.studentName
    // The marks are narrowed before any figures are made, so averages and ranks rest on the chosen
    // ones alone.
    return analyse(classes.flatMap(aClass => marksOf(store, aClass)).filter(isChosen(request)), nameOf)
  }),
}
