/*
 * Keeps the school's two repositories of pictures and other files, and rules who may change the
 * photo of a student or an employee. Staff file an address that is already stored here, list the
 * entries and remove them. Entries made by call and those inserted directly take the details of
 * who loaded them from the same function, and removal later compares the user id recorded there.
 * Photo rules accept a write only if nothing but the photo differs.
 */
import { isDeepStrictEqual } from 'node:util'
import dayjs from 'dayjs'
import { management, may, staff as staffRoles } from '../contract/access.ts'
import { type Directive, nameIn } from '../contract/files.ts'
import type { PeopleMethods, PeoplePublications, RepositoryEntry } from '../contract/people.ts'
import { type Context, type Handlers, Refused, staff, wrong } from './core/access.ts'
import { isStored } from './core/files.ts'
import type { Publishers } from './core/live.ts'
import type { WriteRule, WriteRules } from './core/writes.ts'

// The school's repositories of pictures (ImagesC) and of other files (ImagesC1)

type Repository = 'ImagesC' | 'ImagesC1'

/** Who loaded an entry, and when. */
function loader({ asker, everything }: Context) {
  const user = everything.get('Users', asker.userId)!
  // An account without a username goes by its id, so the entry names somebody in either case.
  const loadedUserName = user.username ?? user._id
  return {
    loadedBy: user.profile?.userName ?? loadedUserName,
    loadedUserId: user._id,
    loadedUserName,
    creationDate: new Date(),
  }
}

/**
 * Makes one entry with an attachment for each directive, all pointing to the same file. A photo is
 * filed with three, L, M and S, a video with one.
 */
const fileAway = (repository: Repository, what: string, ...directives: Directive[]) =>
  staff((context, address: string) => {
    // Checked before anything is written, so an address elsewhere leaves no entry behind.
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
  staff(({ store, asker }, { id }: RepositoryEntry) => {
    const entry = store.get(repository, id)
    if (!entry) throw wrong('This entry no longer exists.')
    // Whoever loaded an entry may remove it, and so may the management. Others on the staff are
    // refused.
    if (entry.loadedUserId !== asker.userId && !may(asker.roles, management)) throw new Refused()
    store.remove(repository, id)
  })

export const methods: Handlers<PeopleMethods> = {
  repdel1: removeFrom('ImagesC'),
  repdel2: removeFrom('ImagesC1'),
  cameraload: fileAway('ImagesC', 'Photo', 'imageLoadL', 'imageLoadM', 'imageLoadS'),
  videoload: fileAway('ImagesC1', 'Video', 'videoLoad'),
}

export const publications: Publishers<PeoplePublications> = {
  filerepC: staff(() => [{ cache: 'ImagesC', selector: {} }]),
  filerepF: staff(() => [{ cache: 'ImagesC1', selector: {} }]),
}

// Photos of people

/** A write that changes the photo and nothing else. */
function photo<T extends object>(field: keyof T, mayChange: (context: Context, person: T) => boolean): WriteRule<T> {
  // Blanks the photo on both sides. The key is then present in both, so a person who had no photo
  // before still compares as equal.
  const others = (person: T | undefined) => ({ ...person, [field]: undefined })
  return {
    who: 'signedIn',
    // The comparison is strict and deep: a write that changes photo and name together is refused,
    // even for the management.
    allow: (context, person, before) => isDeepStrictEqual(others(person), others(before)) && mayChange(context, person),
  }
}

const insertFile = { who: staffRoles, stamp: loader }

export const writes: WriteRules = {
  ImagesC: { insert: insertFile },
  ImagesC1: { insert: insertFile },
  Student: {
    update: photo('picture', ({ asker, store }, student) => {
      if (may(asker.roles, ['teacher', ...management])) return true
      // A family needs two things: the student must be on its own list, and the school must have
      // opened photo changes to families. A missing role or list counts as no.
      const own = asker.role?.alist?.addInfo?.stdlistKey?.includes(student._id)
      return !!own && !!store.get('School', student.schoolID)?.optSklPhotoUpd
    }),
  },
  Teacher: {
    update: photo(
      'picture_url',
      ({ asker }, employee) => may(asker.roles, management) || asker.role?.alist?.addInfo?.empIdf === employee._id,
    ),
  },
}
