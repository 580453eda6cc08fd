import dayjs from 'dayjs'
import { management, may } from '../../contract/access.ts'
import { type Directive, nameIn } from '../../contract/files.ts'
import { RepositoryFiles, RepositoryPictures } from '../../contract/people/kinds.ts'
import { type Handlers, Refused, staff, wrong } from '../core/rights/access.ts'
import { isStored } from '../core/wire/files.ts'
import { type Publishers, records } from '../core/wire/live.ts'
import { loader } from './rules.ts'

type Repository = typeof RepositoryPictures | typeof RepositoryFiles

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

const removeFrom = (repository: Repository) =>
  staff(({ store, asker }, { id }: { id: string }) => {
    const entry = store.get(repository, id)
    if (!entry) throw wrong('This entry no longer exists.')
    if (entry.loadedUserId !== asker.userId && !may(asker.roles, management)) throw new Refused()
    store.remove(repository, id)
  })

export const methods: Handlers = {
  repdel1: removeFrom(RepositoryPictures),
  repdel2: removeFrom(RepositoryFiles),
  cameraload: fileAway(RepositoryPictures, 'Photo', 'imageLoadL', 'imageLoadM', 'imageLoadS'),
  videoload: fileAway(RepositoryFiles, 'Video', 'videoLoad'),
}

export const publications: Publishers = {
  filerepC: staff(() => [records(RepositoryPictures)]),
  filerepF: staff(() => [records(RepositoryFiles)]),
}
