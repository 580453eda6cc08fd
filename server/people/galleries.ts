/*
 * Publishes picture galleries and rules who reads and writes them. A gallery hangs on the ids of
 * classes or of students, as `etype` says. Staff roles read whole records; others get a few
 * fields, and only of shown galleries with an id they may open.
 */
import { management, staff as staffRoles, teaching } from '../../contract/access.ts'
import { Galleries, Students } from '../../contract/people/kinds.ts'
import type { Gallery } from '../../contract/people/pictures.ts'
import { type Context, signedIn, staff, wrong } from '../core/rights/access.ts'
import { familyFinds, finds } from '../core/rights/features.ts'
import { rule } from '../core/rights/rules.ts'
import { type Publishers, records } from '../core/wire/live.ts'

export const publications: Publishers = {
  imagesgallery: signedIn(({ store, studentOf, classOf }, id) => {
    // The id may be a student's or a class's; one that is no student is taken for a class.
    const of = store.get(Students, id) ? studentOf(id) : classOf(id)
    return [records(Galleries, { imgid: of._id, show: true })]
  }),
  imagesgalleryS: staff(() => [records(Galleries)]),
}

/** A class's pictures stand among its news. */
const opens = (context: Context, id: string) =>
  context.opensClass(id, 'staff') ||
  (context.opensClass(id) && finds(context, 'classNews', id) && finds(context, 'classGallery', id)) ||
  context.opensStudent(id, 'staff') ||
  familyFinds(context, 'studentGallery', id)

/** Teachers keep the galleries of their own classes and students. */
const keeps = (context: Context, { imgid }: Gallery) =>
  context.is(management) || imgid.every(id => context.opensClass(id, 'staff') || context.opensStudent(id, 'staff'))

export const rules = [
  rule(Galleries, {
    read: [
      { who: staffRoles },
      {
        who: 'signedIn',
        if: (context, { show, imgid }) => show && imgid.some(id => opens(context, id)),
        fields: ['show', 'imggalDesc', 'imglist'],
        // One open id is enough to read the gallery, but the rest are cut: of ['a', 'b'] with only
        // 'b' open, the reader gets ['b'].
        partly: (context, { imgid }) => ({ imgid: imgid.filter(id => opens(context, id)) }),
      },
    ],
    write: [{ who: teaching, if: keeps }],
    check({ store }, { etype, imgid }, before) {
      // Only new ids are looked up: from ['a', 'b'] to ['b', 'c'] that is 'c'. A new gallery or a
      // changed `etype` has all of them checked.
      const added = imgid.filter(id => etype !== before?.etype || !before.imgid.includes(id))
      const unknown = added.find(id => !store.get(etype === 'Class' ? 'Classyear' : 'Student', id))
      if (unknown) throw wrong(`${unknown} is no ${etype.toLowerCase()} of this school.`)
    },
    // The first date stays through later edits.
    stamp: (_, _gallery, before) => ({ creationDate: before?.creationDate ?? new Date() }),
  }),
]
