/*
 * Tests uniforms and the stock room through the calls, inserts and sheets that users have, and
 * then looks at the store, the notices or what a client holds. All tests share one sample school,
 * made once when the module loads, so what one leaves behind is there for the next and the order
 * matters. Changes made by `store.change` go straight to the store, to set up states that the
 * tested calls don't bring about.
 */
import { describe, expect, test } from 'vitest'
import { addDays, dateOf, today } from '../../contract/days.ts'
import { Measurements, Packs, StockMovements, Stocks, UniformItems, UniformOrders } from '../../contract/fees/kinds.ts'
import { measures, wireKey } from '../../contract/fees/uniform.ts'
import { Notices } from '../../contract/messages/kinds.ts'
import { Students } from '../../contract/people/kinds.ts'
import { Schools } from '../../contract/setup/kinds.ts'
import { sampleSchool } from '../testing.ts'

const { store, as, student, sentTo } = sampleSchool()
/**
 * Looked up anew at each call, as the tests change students along the way.
 */
const diya = () => student('Diya Krishnan')
/**
 * Gives the refused rows as “3 There is no dress code NONE.”, the row's number first. An empty
 * list means that every row was taken.
 */
const load = async (name: string, dtype: string, ...data: string[][]) =>
  (await (await as(name)).call('load', { schl: 'GRN', dtype, data })).refused.map(({ row, text }) => `${row} ${text}`)

describe('uniforms', () => {
  test('a family orders for its own child while the school takes orders; the tailor moves the order on', async () => {
    const [parent, other, tailor] = [await as('parent'), await as('parent2'), await as('tailor')]
    const order = { studentKey: diya()._id, code: 'SKIRT', sizes: '24', nosReq: '2' } as const
    // The second parent is refused because the child is not of that family, though the order
    // itself is a good one.
    await expect(other.insert(UniformOrders, order)).rejects.toThrow('not authorised')
    await expect(parent.insert(UniformOrders, { ...order, sizes: '99' })).rejects.toThrow('that size')
    // The cast gets a value past the types, so that the check at run time is what refuses it.
    await expect(parent.insert(UniformOrders, { ...order, nosReq: '0' as never })).rejects.toThrow(
      'none of the choices',
    )
    await expect(parent.insert(UniformOrders, { ...order, code: 'GONE', sizes: 'NA' })).rejects.toThrow('no longer')
    // A family can't settle the status or the description: what is sent here is replaced by Open
    // and the piece's own name, as the stored order shows.
    await parent.insert(UniformOrders, { ...order, status: 'Given', desc: 'Free' })
    expect(sentTo('user-tailor')[0]?.body).toContain('has been ordered for Diya')
    const { _id, ...stored } = store.first(UniformOrders, { code: 'SKIRT' })!
    expect(stored).toMatchObject({ status: 'Open', desc: 'Green skirt' })

    const delvDt = dateOf(today())
    await expect(parent.update(UniformOrders, _id, { set: { status: 'Given', delvDt } })).rejects.toThrow(
      'not authorised',
    )
    await tailor.update(UniformOrders, _id, { set: { status: 'Ready to Deliver', delvDt } })
    expect(sentTo('user-parent')[0]?.body).toContain('is ready to be fetched')
    // It was pressed in the wrong row.
    await tailor.update(UniformOrders, _id, { set: { status: 'Confirmed', delvDt } })
    // Read afresh each time, since a step back or forward can take away a notice as well as send
    // one.
    const told = () => store.find(Notices, { userId: 'user-parent', 'about.id': _id }).map(each => each.data.post?.msg)
    // Exactly one notice is left, so the one that said the skirt was ready is gone.
    expect(told()).toEqual([expect.stringContaining('is not ready to be fetched yet')])
    // As some were stored until now.
    await store.change(() => store.update(UniformOrders, _id, { set: { nosReq: '0' as never } }))
    // The order now holds a number that an insert would refuse, and the tailor must still be able
    // to move it on.
    await tailor.update(UniformOrders, _id, { set: { status: 'Ready to Deliver', delvDt } })
    await tailor.update(UniformOrders, _id, { set: { status: 'Given', delvDt } })
    expect(store.need(UniformOrders, _id).compDt).toEqual(delvDt)
    // Once the order is given out, nothing about it is left to tell.
    expect(told()).toEqual([])
    await tailor.update(UniformOrders, _id, { set: { status: 'Alter' } })
    // Taking the piece back for altering also takes back the day on which it was completed.
    expect(store.need(UniformOrders, _id).compDt).toBeUndefined()
    await expect(parent.remove(UniformOrders, _id)).rejects.toThrow('not authorised')
    await tailor.remove(UniformOrders, _id)
    expect(sentTo('user-parent')[0]?.body).toMatch(/“Green skirt”, size 24, is no longer ordered.$/)

    // Orders closed yesterday. That stops the family but not the tailor, whose order is then told
    // to the family as the school's.
    await store.change(() => store.update(Schools, 'GRN', { set: { orderCloseDt: dateOf(addDays(today(), -1)) } }))
    await expect(parent.insert(UniformOrders, order)).rejects.toThrow('no orders')
    await tailor.insert(UniformOrders, { ...order, sizes: '26' })
    expect(sentTo('user-parent')[0]?.body).toMatch(/“Green skirt”, size 26, has been ordered by the school.$/)

    // Only the part of the page after this heading counts, as the code may also stand before it.
    const waiting = async () => (await tailor.call('dresssumm', { school: 'GRN' })).split('Still to be given')[1]
    expect(await waiting()).toContain('SKIRT')
    await store.change(() => store.update(Students, diya()._id, { set: { status: false } }))
    expect(await waiting()).not.toContain('SKIRT')
    // Put back, because later tests use the same student.
    await store.change(() => store.update(Students, diya()._id, { set: { status: true } }))
  })

  test('measurements are the family’s and the tailor’s, and a sheet changes only the cells that it fills', async () => {
    const parent = await as('parent')
    // The 71 comes as text and must be stored as a number; the 0 must be accepted as well.
    const values = { ...Object.fromEntries(measures.map(each => [wireKey(each), 30])), measure3: '71', measure15: 0 }
    await parent.call('addMeasure', values, diya()._id, 0, 'GRN')
    await expect(parent.call('addMeasure', { ...values, measure1: 'x' }, diya()._id, 0, 'GRN')).rejects.toThrow(
      'no measure',
    )
    for (const name of ['parent2', 'finance'])
      await expect((await as(name)).call('getMeasure', diya()._id, 'GRN')).rejects.toThrow('not authorised')
    // Only the first measure is filled in, so it goes from 30 to 27.5 while the second stays at
    // 30.
    expect(await load('tailor', '62', ['U', '', diya().studentID, '', '27.5'])).toEqual([])
    const { measure } = await parent.call('getMeasure', diya()._id, 'GRN')
    expect(measure).toMatchObject({ measure1: 27.5, measure2: 30, measure3: 71 })
    const { _id } = store.first(Measurements, { studentKey: diya()._id })!
    // Sets the date back to 1970, so that a renewed one can be told from it. Saving the same
    // measures through the form renews the date, unlike a sheet.
    await store.change(() => store.update(Measurements, _id, { set: { createdDt: new Date(0) } }))
    await parent.call('addMeasure', measure!, diya()._id, 0, 'GRN', {})
    expect(store.need(Measurements, _id).createdDt.getTime()).toBeGreaterThan(0)
  })

  test('a sheet of measurements that is sent back as it came changes no date, and measures nobody', async () => {
    const before = store.find(Measurements)
    // Someone without measures, whose row with nothing but the key must not create a record.
    const unmeasured = store.first(Students, { schoolID: 'GRN', _id: { $nin: before.map(each => each.studentKey) } })!
    const rows = before.map(taken => ['U', taken.studentKey, '', '', ...measures.map(each => `${taken[each] ?? ''}`)])
    expect(await load('tailor', '62', ...rows, ['I', unmeasured._id])).toEqual([])
    // Compares whole records, dates included, and their number.
    expect(store.find(Measurements)).toEqual(before)
  })

  test('a sheet adds, changes and deletes pieces', async () => {
    expect(await load('tailor', '61', ['I', 'cap', 'Cap'])).toEqual([])
    const rows = [
      ['U', 'CAP', 'Cap', 'S,M', 'Unisex'],
      ['D', 'BLAZER'],
      ['U', 'NONE'],
    ]
    // Only the third row is refused; the two before it take effect all the same.
    expect(await load('tailor', '61', ...rows)).toEqual(['3 There is no dress code NONE.'])
    // Both codes are asked for and one piece comes back, so BLAZER is deleted.
    expect(store.find(UniformItems, { code: { $in: ['CAP', 'BLAZER'] } })).toMatchObject([{ sizes: 'S,M' }])
  })
})

describe('the store', () => {
  const inStock = (code: string) => store.first(Stocks, { code })!.inStock
  // Reads the stock as the keeper's client receives it, not from the store.
  async function stockOf(code: string) {
    const keeper = await as('inventory')
    keeper.subscribe('invMaster', 'GRN')
    return keeper.holds(Stocks).find(each => each.code === code)
  }

  test('issues a list once, whole or not at all', async () => {
    const keeper = await as('inventory')
    const to = { schoolID: 'GRN', type: 'outgoing', dt: dateOf(today()), studentId: diya().studentID } as const
    const line = (code: string, qty: number) => ({
      ...to,
      code,
      qty,
      lineId: code,
      desc: '',
      studentName: '',
      comment: ' ',
    })
    const before = inStock('DIARY')
    // The diaries alone could be issued, but the lab coats can't, so neither line is kept. The
    // count at the end would show it.
    await expect(keeper.call('invOutEntry', [line('DIARY', 2), line('LABCOAT', 5)])).rejects.toThrow('in stock')
    // Each half is in stock by itself, but not both: of 50, they would take 49 and 49. The lines
    // of a list must be counted together.
    const halves = [1, 2].map(half => ({ ...line('DIARY', before - 1), lineId: `half-${half}` }))
    await expect(keeper.call('invOutEntry', halves)).rejects.toThrow(`Only ${before} of DIARY are in stock`)
    await expect(keeper.call('invOutEntry', [line('DIARY', -2)])).rejects.toThrow('above 0')
    await expect((await as('finance')).call('invOutEntry', [line('DIARY', 2)])).rejects.toThrow('not authorised')
    // The second call has the same `lineId` and issues nothing more, as when a client repeats a
    // call after a lost answer.
    for (const _ of ['first', 'again']) await keeper.call('invOutEntry', [line('DIARY', 2)])
    // The same `lineId` for another student is not a repeat, and is refused.
    const another = { ...line('DIARY', 2), studentId: student('Kabir Anand').studentID }
    await expect(keeper.call('invOutEntry', [another])).rejects.toThrow('issued to Diya Krishnan already')
    expect(inStock('DIARY')).toBe(before - 2)
  })

  test('values the entries of one day in the order in which they were made, also when one is corrected', async () => {
    await load('inventory', '51', ['I', 'INK', 'Ink'])
    await load('inventory', '52', ['I', '', 'INK', '', '100', today(), '10'])
    await load('inventory', '53', ['I', '', 'INK', '', '100', today()])
    await load('inventory', '52', ['I', '', 'INK', '', '10', today(), '20'])
    const { _id } = store.first(StockMovements, { code: 'INK', rate: 10 })!
    expect(await load('inventory', '52', ['I', _id, 'INK', '', '100', today(), '10', 'Bill 7'])).toEqual([])
    // The 100 received at 10 all went out before 10 came in at 20, which leaves 10 worth 200. If
    // the corrected entry moved behind the later ones, the value would no longer rest on the last
    // 10 alone.
    expect(await stockOf('INK')).toMatchObject({ inStock: 10, inValue: 200 })
  })

  test('follows its sheets', async () => {
    const came = ['I', '', 'pen', '', '10', today(), '2.5']
    expect(await load('inventory', '51', ['I', 'pen', 'Pen'])).toEqual([])
    expect(await load('inventory', '52', came, came)).toEqual([expect.stringMatching(/^2 This entry is there already/)])
    expect(await load('inventory', '53', ['I', '', 'PEN', '', '4', today(), diya().studentID])).toEqual([])
    const { _id } = store.first(StockMovements, { code: 'PEN', rate: 2.5 })!
    // Without the 10 received, the 4 issued would leave -4, so the deletion is refused and the
    // entry stays.
    expect(await load('inventory', '52', ['D', _id, ...came.slice(2)])).toEqual([
      expect.stringMatching(/has been issued/),
    ])
    // 10 less 4 are left, and 6 at 2.5 are worth 15.
    expect(await stockOf('PEN')).toMatchObject({ inStock: 6, inValue: 15 })

    const packed = (action: string, code: string) => [action, '', 'exam', 'Exam', code, '', '2']
    expect(await load('inventory', '54', packed('I', 'PEN'), packed('I', 'TIE'))).toEqual([])
    expect(await load('inventory', '54', packed('D', 'TIE'))).toEqual([])
    // Two rows made one pack of two items; deleting one item leaves the pack with the other.
    expect(store.first(Packs, { packCode: 'EXAM' })!.packContent).toEqual([{ code: 'PEN', desc: 'Pen', qty: 2 }])
  })
})
