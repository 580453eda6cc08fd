import dayjs from 'dayjs'
import { type Directive, nameIn } from '../../contract/files.ts'
import { RepositoryFiles, RepositoryPictures } from '../../contract/people/kinds.ts'
import { type Handlers, staff, wrong } from '../core/rights/access.ts'
import { remove } from '../core/rights/writes.ts'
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
