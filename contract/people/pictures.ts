/*
 * Describes the fields of the school's stored pictures, files and galleries, and ties each
 * description to its collection through `kind`. Pictures and files go by `schoolID` and share the
 * fields that say who loaded them and when. A gallery goes by `sklid` instead and carries its own
 * list of entries, each pointing to its media by address.
 */
import { files, hidden, list, moment, type RecordOf, record, required, text, yesNo } from '../fields.ts'
import { kind, type RecordOfKind } from '../kind.ts'

/**
 * Spread into both repository schemas, so a change here reaches both. Only `loadedBy` may be
 * absent.
 */
const loader = {
  loadedBy: text(),
  loadedUserId: required(text()),
  loadedUserName: required(text()),
  creationDate: required(moment()),
}

/**
 * The three directives stand in the order large, medium, small. The large one sets no measures,
 * and only the small one is cropped, to a square of 150.
 */
export const ImagesCSchema = record({
  schoolID: required(text()),
  classID: text(),
  studentID: text(),
  ...loader,
  attachURL: files(
    '',
    { directive: 'imageLoadL' },
    { directive: 'imageLoadM', width: 640, height: 400 },
    { directive: 'imageLoadS', width: 150, height: 150, crop: true },
  ),
  publicId: text(),
  desc: required(text()),
})

/** Pictures of the school's repository, each stored large, medium and small. */
export const RepositoryPictures = kind('ImagesC', {}, 'schoolID', ImagesCSchema)
export type RepositoryPicture = RecordOfKind<typeof RepositoryPictures>

export const ImagesC1Schema = record({
  schoolID: required(text()),
  classID: text(),
  ...loader,
  attachURL: files('', { directive: 'resLoad' }),
  fileName: text(),
  desc: required(text()),
})

/** Files of the school's repository. */
export const RepositoryFiles = kind('ImagesC1', {}, 'schoolID', ImagesC1Schema)
export type RepositoryFile = RecordOfKind<typeof RepositoryFiles>

export const ImgGal1 = record({
  imgTitle: required(text('Caption(please give a meaningful description for searching)')),
  vtype: text('Media Type', {
    input: 'select',
    start: 'image',
    choices: [
      { value: 'image', label: 'Image' },
      { value: 'mp4', label: 'MP4' },
      { value: 'youtube', label: 'YouTube Video' },
      { value: 'vimeo', label: 'Vimeo (give the address of the video in the player, not that of its page)' },
    ],
  }),
  imgl: required(text('Copy url', { like: /^(https?:\/\/|\/)/i, message: 'is not an address on the web' })),
  imgThumb: text('Thumb (do not enter any value)', hidden),
  imgLarge: text('Image (do not enter any value)', hidden),
})
export type ImgGal1 = RecordOf<typeof ImgGal1>

/**
 * `etype` tells whether the ids in `imgid` are those of students or of classes, so the two must
 * change together. Both lists need at least one entry.
 */
export const ImgGal = record({
  etype: required(text('Type', { input: 'select', choices: ['Student', 'Class'] })),
  /** Ids of the students or classes that see it. */
  imgid: required(list(text(), 'ID', { min: 1 })),
  show: required(yesNo('Display', { input: 'radio' })),
  sklid: text('School'),
  creationDate: moment('Creation Date'),
  imggalDesc: required(text('Gallery Description')),
  imglist: required(list(ImgGal1, 'Video-Image List', { min: 1 })),
})

/** Pictures and videos shown to students or classes. */
export const Galleries = kind('ImageGallery', {}, 'sklid', ImgGal)
export type Gallery = RecordOfKind<typeof Galleries>
