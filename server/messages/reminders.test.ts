import { expect, test } from 'vitest'
import { Notices } from '../../contract/messages/kinds.ts'
import { sampleSchool } from '../testing.ts'

const { store, as } = sampleSchool()

test('a reminder is for a time that is still to come', async () => {
  const parent = await as('parent')
  const inMinutes = (minutes: number) => new Date(Date.now() + minutes * 60_000)
  const remind = (dt: Date) =>
    parent.call('addNoti', { title: 'Boots', message: 'For the walk', schoolId: 'GRN', mobile: false, dt })
  await expect(remind(inMinutes(-1))).rejects.toThrow('has passed')
  const dt = inMinutes(1)
  await remind(dt)
  expect(store.find(Notices, { 'data.post.sub': 'Boots' }).map(each => each.data.post?.tdate)).toEqual([dt])
})
