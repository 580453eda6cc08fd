import { addDays, addMonths, dateOf } from '../../contract/days.ts'
import { created } from '../core/writer.ts'
import type { Sample } from '../sample/sample.ts'

/** What the junior and the senior classes and the buses cost, in four parts each; and the school's store. */
export default function fees({ store, as, add, at, yearStart }: Sample) {
  const date = (month: number, day: number) => dateOf(addDays(addMonths(yearStart, month), day - 1))
  const templates = [
    ['JUNIOR', 'Classes 1 to 5', 'Tuition', 12_000],
    ['SENIOR', 'Classes 6 to 10', 'Tuition', 15_500],
    ['BUS', 'School bus', 'Transport', 3_600],
  ] as const
  for (const [code, desc, title, payIn] of templates)
    add('FeeTemplate', {
      _id: `GRN-${code}`,
      schoolID: 'GRN',
      ...created(as('finance'), at(-150)),
      code,
      desc,
      payNet: 4 * payIn,
      feeObj: [1, 2, 3, 4].map(quarter => ({
        title: `${title} Fee Quarter ${quarter}`,
        uniqueId: `Q${quarter}`,
        payIn,
        paySt: date(3 * quarter - 3, 1),
        payEn: date(3 * quarter, 0),
        validSt: date(3 * quarter - 4, 1),
        validEn: date(3 * quarter - 2, 0),
      })),
    })
  for (const of of store.find('Classyear', { schoolID: 'GRN', typeOfClass: { $in: ['Main', 'BusRoute'] } })) {
    const code = of.typeOfClass === 'BusRoute' ? 'BUS' : Number(of.class1) < 6 ? 'JUNIOR' : 'SENIOR'
    store.update('Classyear', of._id, { set: { feeTemplate: [code] } })
  }

  const items = [
    ['NOTEBOOK', 'Notebook, 200 pages', 800, 32.5, 240],
    ['GEOMETRY', 'Geometry box', 150, 120, 60],
    ['LABCOAT', 'Laboratory coat', 40, 410, 40],
  ] as const
  for (const [code, desc, came, rate, went] of items) {
    const item = { schoolID: 'GRN', code, desc }
    add('SchoolOther', { ...item, _id: `GRN-invid-${code}`, type: 'invid', applicableFor: 'All classes' })
    add('Inventory', { ...item, _id: `GRN-in-${code}`, type: 'incoming', qty: came, rate, dt: at(-90) })
    add('Inventory', { ...item, _id: `GRN-out-${code}`, type: 'outgoing', qty: went, dt: at(-30) })
  }
}
