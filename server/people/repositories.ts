/*
 * Keeps the school’s two repositories, one of pictures and one of other files, under the same
 * rules and with the same upload code. An upload puts an entry into the store together with who
 * loaded it. That user id later decides, through the rules, who besides the management may change
 * or remove the entry.
 */
import dayjs from 'dayjs'
import { management, staff as staffRoles } from '../../contract/access.ts'
import { type Directive, nameIn } from '../../contract/files.ts'
import { RepositoryFiles, RepositoryPictures } from '../../contract/people/kinds.ts'
import type { RepositoryFile, RepositoryPicture } from '../../contract/people/pictures.ts'
import { type Context, type Handlers, staff, wrong } from '../core/rights/access.ts'
import { rule } from '../core/rights/rules.ts'
import { writerOf } from '../core/rights/writer.ts'
import { remove } from '../core/rights/writes.ts'
import { isStored } from '../core/wire/files.ts'
import { type Publishers, records } from '../core/wire/live.ts'

/** Who loaded an entry of a repository, and when. */
export function loader(context: Context) {
  // A user without a username is entered under the id instead.
  const { user, name } = writerOf(context)
  return { loadedBy: name, loadedUserId: user._id, loadedUserName: user.username ?? user._id, creationDate: new Date() }
}

type Loaded = RepositoryPicture | RepositoryFile

const keeper = {
  who: staffRoles,
  if: ({ is, asker }: Context, entry: Loaded) => is(management) || entry.loadedUserId === asker.userId,
} as const

/** Of several files that were loaded together, one can go without the others. */
const inRepository = {
  read: staffRoles,
  insert: staffRoles,
  update: [{ ...keeper, fields: ['attachURL'] }],
  remove: [keeper],
  // An entry that existed before gets no new stamp. Otherwise a manager who takes one file out of
  // it would become its loader, and the person who loaded it would lose the right to it.
  stamp: (context: Context, _: Loaded, before: Loaded | undefined) => (before ? {} : loader(context)),
} as const

export const rules = [rule(RepositoryPictures, inRepository), rule(RepositoryFiles, inRepository)]

type Repository = typeof RepositoryPictures | typeof RepositoryFiles

/**
 * All the lines of attachURL share one address: a photo gets three, one for each directive, and a
 * video one.
 */
const fileAway = (repository: Repository, what: string, ...directives: Directive[]) =>
  staff((context, address: string) => {
    if (!isStored(address)) throw wrong('This file is not stored here.')
    const { store, asker } = context
    const file = { src: address, filename: nameIn(address) }
    store.put(repository, {
      schoolID: asker.role!.schoolId,
      ...loader(context),
      desc: `${what}, ${dayjs().format('DD-MMM-YY HH:mm')}`,
      attachURL: directives.map(directive => ({ ...file, directive })),
    })
  })

export const methods: Handlers = {
  repdel1: staff((context, { id }) => remove(context, RepositoryPictures, id)),
  repdel2: staff((context, { id }) => remove(context, RepositoryFiles, id)),
  cameraload: fileAway(RepositoryPictures, 'Photo', 'imageLoadL', 'imageLoadM', 'imageLoadS'),
  videoload: fileAway(RepositoryFiles, 'Video', 'videoLoad'),
}

export const publications: Publishers = {
  filerepC: staff(() => [records(RepositoryPictures)]),
  filerepF: staff(() => [records(RepositoryFiles)]),
}
