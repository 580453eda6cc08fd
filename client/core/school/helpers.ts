import dayjs from 'dayjs'
import { type AnyDay, belongsOn, momentFormat, today } from '../../../contract/days.ts'
import { share } from '../../../contract/sums.ts'
import type { SklWeb } from '../../../contract/website/webPage.ts'
import { state } from '../person/state.ts'
import { Classyear } from '../service/caches.ts'
import { config, rootAddress } from '../service/config.ts'

/** How screens write dates, names, pictures and shares. */

type Dated = Date | string | undefined | null

const written = (format: string) => (date: Dated) => (date ? dayjs(date).format(format) : '')
/** Of a moment: its day, its time, or both. `formatDay` writes calendar dates. */
export const ldate = written('DD-MMM-YY')
export const ldatetime = written('h:mm a')
export const ldatet = written(momentFormat)

/** The class's name from its id: "GRN-2026-5-A" is "5 A - 2026". The id doesn't follow a corrected year. */
export function formatcls(id: string | undefined = state.class) {
  const [, year, ...name] = (id ?? '').split('-')
  return year ? `${name.join(' ')} - ${Classyear.findOne(id)?.year ?? year}` : ''
}

/** The school's name where there is little room. A new school has only the one that it was founded under. */
export const smallNameOf = (of: SklWeb | undefined) => of?.sklNameLongS || of?.sklNameLong

const kinds: Record<string, string> = {
  BusRoute: '/bus.png',
  Main: '/class.png',
  Extra: '/extra.png',
  Sport: '/sports.png',
}
/** The picture of a kind of class, group or bus route. */
export const clsType = (type: string | undefined) => kinds[type ?? ''] ?? '/group.png'

/** The address under which a picture shows: the small copy where the picture service has one. */
export function aurl(address: string | undefined, cdn = config.imageCdnDomain): string {
  if (!address) return '/no-pic.jpg'
  if (!/^\s*http/i.test(address)) return address.startsWith('/') ? rootAddress() + address.slice(1) : address
  const small = 't_media_lib_thumb'
  return cdn && address.includes(cdn) && !address.includes(small)
    ? address.replace('upload/', `upload/${small}/`)
    : address
}

/** "M" is as good as "Male". */
export const chkeqgender = (a = '', b = '') => !!a && a[0]?.toLowerCase() === b[0]?.toLowerCase()

/** Whether somebody with these joining and leaving dates belongs here now. One date alone tells nothing. */
export const chkdtgt = (left: AnyDay | undefined, joined: AnyDay | undefined) =>
  !left || !joined || belongsOn(today(), { doj: joined, dol: left })

export const toPercent = (total: number, part: number) => (total === 0 ? 'NA' : `${share(part, total)}%`)
