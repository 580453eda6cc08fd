import { type Change, valueAt } from '../../../contract/change.ts'
import { type Cache, collections, type Doc, type RecordIn } from '../../../contract/collections.ts'
import type { Write } from '../../../contract/index.ts'
import type { Meant } from '../../../contract/meant.ts'
import type { Unsaved } from '../../../contract/sources.ts'
import { whenConnected, write } from './connection.ts'
import { Documents } from './documents.ts'
import { newId } from './ids.ts'

/** What a change replaces of a record, as somebody `saw` it. */
export const replacedBy = ({ set, unset = [] }: Change, saw: object) =>
  Object.fromEntries([...Object.keys(set ?? {}), ...unset].map(path => [path, valueAt(saw, path)]))

/**
 * Copies of the service's records that the current subscriptions deliver. They show what the service has told, and nothing that
 * is still on its way there: what a write changes arrives before its answer does.
 */
export class CachedCollection<T extends Doc> extends Documents<T> {
  constructor(readonly name: Cache) {
    super()
  }

  deliver(put: T[], drop: string[]) {
    for (const record of put) this.records.set(record._id, record)
    for (const id of drop) this.records.delete(id)
    this.touch()
  }

  /** Drops all records but these. */
  keepOnly(ids?: ReadonlySet<string>) {
    const gone = [...this.records.keys()].filter(id => !ids?.has(id))
    if (gone.length) this.deliver([], gone)
  }

  /** Adds a record. Answers its id once the service has accepted it. */
  async insert(record: Unsaved<T>): Promise<string> {
    const _id = record._id ?? newId()
    await this.#write(_id, { insert: { ...record, _id } })
    return _id
  }

  /**
   * With the change goes what it replaces, as the person `saw` it: the service refuses to overwrite anything else. Whoever
   * asks a question first gives the record as it was then; null replaces whatever there is. `meant` is the answer where the
   * person was asked whether this corrects or changes.
   */
  update = (
    id: string,
    change: Change<T>,
    saw: T | null | undefined = this.records.get(id),
    meant?: Meant,
  ): Promise<void> => {
    const was = saw && replacedBy(change as Change, saw)
    return this.#write(id, { update: id, change: change as Change, ...(was && { was }), ...(meant && { meant }) })
  }

  remove = (id: string, meant?: Meant): Promise<void> => this.#write(id, { remove: id, ...(meant && { meant }) })

  /** The same for what a screen notes by itself, whatever there is: see `question`. */
  note = (id: string, change: Change<T>): Promise<void> =>
    this.#write(id, { update: id, change: change as Change }, { byItself: true })

  async #write(id: string, wanted: Write, how?: Parameters<typeof write>[2]) {
    await whenConnected()
    const soon = new Promise<void>(resolve => setTimeout(resolve, 1000))
    const code = await Promise.race([import('./writes.ts').catch(console.warn), soon])
    // Saving doesn't wait for code that is slow, or has gone with its build: the service checks the write as well.
    await write(collections[this.name], code ? code.checked(this.name, wanted, this.records.get(id)) : wanted, how)
  }
}

type Caches = { [C in Cache]: CachedCollection<RecordIn<C>> }

export const caches = Object.fromEntries(
  (Object.keys(collections) as Cache[]).map(name => [name, new CachedCollection(name)]),
) as unknown as Caches

const byCollection = new Map(
  Object.values(caches).map(cache => [collections[cache.name] as string, cache as unknown as CachedCollection<Doc>]),
)

export const deliver = (collection: string, put: Doc[], drop: string[]) =>
  byCollection.get(collection)?.deliver(put, drop)

/** Drops all records but these, by their collections. */
export function keepOnly(ids: ReadonlyMap<string, ReadonlySet<string>> = new Map()) {
  for (const [collection, cache] of byCollection) cache.keepOnly(ids.get(collection))
}

/** Those that screens ask. */
export const {
  School,
  SklWeb,
  FeeTemplate,
  SchoolOther,
  SchoolOpt,
  SchoolNews,
  Admissions,
  SchoolInt,
  SchoolPtm,
  SchlHomeWork,
  GateRegister,
  HappyHelp,
  LibBooks,
  LibBooksTran,
  Campaign,
  ToDo,
  Classyear,
  Classwork,
  ClassOther,
  ClassResults,
  EventListT,
  Classplan,
  Classptm,
  ClassHomeWork,
  ClassHomeWorkAns,
  ClassQuizMain,
  ClassQuizMainDet,
  ClassQuizMainDetStd,
  OneOnOne,
  OneOnOneStaff,
  SchlQuizMain,
  SchlQuizMainDet,
  Student,
  StudentOther,
  StudentFee,
  StudentAbs,
  StudentDiary,
  StudentExtra,
  StudentMed,
  StudentAppr,
  Teacher,
  TeacherOther,
  TeacherAbs,
  TeacherDetail,
  ImagesC,
  ImagesC1,
  ImageGallery,
  ResGallery,
  ImageOther,
  Messages,
  MessagesTemp,
  Notifications,
  EventList,
  GPSCoord,
  Usrlst,
  WrkFlw,
  AdminDash,
  UsrRole,
  NfcTags,
  Inventory,
  Feedback,
  Vehicle,
  BusrouteEntry,
  GpsDevice,
  DeviceStatus,
  Users,
} = caches
