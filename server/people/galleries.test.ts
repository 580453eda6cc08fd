/*
 * Tries the rules for galleries on a sample school: what a family receives live, and what a
 * teacher may write. Both tests share one store.
 */
import { expect, test } from 'vitest'
import { Students } from '../../contract/people/kinds.ts'
import type { Gallery } from '../../contract/people/pictures.ts'
import { sampleSchool } from '../testing.ts'

const { store, as } = sampleSchool()

const classOf = (student: string) => store.need(Students, student).currClasses![0]!.classId!
const gallery = (imgid: string[], more?: Partial<Gallery>) => ({
  etype: 'Class',
  show: true,
  imggalDesc: 'Trip',
  imgid,
  imglist: [{ imgTitle: 'The bus', vtype: 'image', imgl: '/bus.png' }],
  ...more,
})

test('a hidden gallery reaches no family until it is shown', async () => {
  const parent = await as('parent')
  parent.subscribe('imagesgallery', classOf('GRN-S1001'))
  expect(parent.subscribe('imagesgalleryS')).toBe(false)
  // Read anew at each call, so the second look finds what the principal's update has sent to the
  // open subscription.
  const held = () => parent.holds('ImageGallery').map(each => each._id)
  expect(held()).toEqual(['GRN-gallery-term'])
  await (await as('principal')).update('ImageGallery', 'GRN-gallery-rehearsal', { set: { show: true } })
  expect(held()).toContain('GRN-gallery-rehearsal')
})

test('a teacher makes galleries for her own classes, of addresses on the web', async () => {
  const teacher = await as('teacher')
  const own = [classOf('GRN-S1001')]
  const make = (...given: Parameters<typeof gallery>) => teacher.insert('ImageGallery', gallery(...given))
  // Each refused call below differs from this accepted one in a single point: the class, the
  // `etype`, or the address of a picture.
  await make(own)
  await expect(make([classOf('GRN-S1003')])).rejects.toThrow(/not authori/i)
  // The id of a class is looked up among the students here, and not found.
  await expect(make(own, { etype: 'Student' })).rejects.toThrow('is no student')
  await expect(make(own, { imglist: [{ imgTitle: 'x', imgl: 'javascript:1' }] })).rejects.toThrow('not an address')
})
