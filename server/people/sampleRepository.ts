import { sampleFile } from '../sample/files.ts'
import type { Sample } from '../sample/sample.ts'

const pictures: [filename: string, desc: string, resourceFor?: string][] = [
  ['Sports day.jpg', 'Sports day: the last metres'],
  ['Science fair.jpg', 'Science fair: Grade 8 and its volcano', 'Grade 8'],
  ['Library week.jpg', 'Library week: bring a book, take a book'],
  ['Annual day.jpg', 'Annual day: the choir'],
  ['School garden.jpg', 'The school garden in bloom', 'Garden'],
  ['New bus.jpg', 'The new bus of route 3', 'Transport'],
]
const files: typeof pictures = [
  ['Dress code.pdf', 'Dress code for all grades'],
  ['What to bring.pdf', 'What to bring on the first day', 'New students'],
  ['Morning assembly.mp4', 'The flag at the morning assembly'],
]

/** What the school has stored for its messages and pages. */
export default function repository({ add, all, at, get }: Sample) {
  const entry = (index: number, [filename, desc, classID]: (typeof pictures)[number]) => {
    const user = get('Users', index % 3 ? 'user-teacher' : 'user-principal')
    return {
      _id: `GRN-${filename}`,
      schoolID: 'GRN',
      ...(classID && { classID }),
      desc,
      loadedBy: user.profile!.userName!,
      loadedUserId: user._id,
      loadedUserName: user.username!,
      creationDate: at(-5 * index - 2),
    }
  }
  for (const [index, one] of pictures.entries())
    add('ImagesC', {
      ...entry(index, one),
      attachURL: (['imageLoadL', 'imageLoadM', 'imageLoadS'] as const).map(way => sampleFile(one[0], way)),
    })
  for (const [index, one] of files.entries())
    add('ImagesC1', { ...entry(index, one), attachURL: [sampleFile(one[0], 'resLoad')] })

  add('ImageGallery', {
    _id: 'GRN-gallery-garden',
    etype: 'Student',
    imgid: all('Student')
      .slice(0, 7)
      .map(each => each._id),
    show: true,
    sklid: 'GRN',
    creationDate: at(-9),
    imggalDesc: 'A morning in the school garden',
    imglist: [
      ['School garden.jpg', 'The first flowers', 'image'],
      ['Library week.jpg', 'Reading under the tree', 'image'],
      ['Morning assembly.mp4', 'The song for the garden', 'mp4'],
    ].map(([filename = '', imgTitle = '', vtype]) => ({
      imgTitle,
      vtype,
      imgl: sampleFile(filename, 'imageLoadL').src,
    })),
  })
}
