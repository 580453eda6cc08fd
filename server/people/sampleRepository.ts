/*
 * Stores the sample pictures and files of GRN and builds galleries for students and classes.
 * Pictures and files share one way of making an entry and differ in their attachments. Galleries
 * refer to students, classes and files by id or name, so accounts and students must be in the
 * sample before.
 */
import { Accounts } from '../../contract/accounts/kinds.ts'
import { Galleries, RepositoryFiles, RepositoryPictures, Students } from '../../contract/people/kinds.ts'
import { sampleFile } from '../sample/files.ts'
import type { Sample } from '../sample/sample.ts'

/**
 * The optional third value ends up as classID, though it can be any heading, such as Transport.
 */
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

const galleries: [name: string, etype: 'Student' | 'Class', show: boolean, desc: string, Record<string, string>][] = [
  [
    'garden',
    'Student',
    true,
    'A morning in the school garden',
    {
      'School garden.jpg': 'The first flowers',
      'Library week.jpg': 'Reading under the tree',
      'Morning assembly.mp4': 'The song for the garden',
    },
  ],
  [
    'term',
    'Class',
    true,
    'This term in pictures',
    {
      'Sports day.jpg': 'The last metres of the relay',
      'Science fair.jpg': 'Our volcano',
      'Morning assembly.mp4': 'We lead the assembly',
    },
  ],
  ['rehearsal', 'Class', false, 'Rehearsals for the annual day', { 'Annual day.jpg': 'The choir finds its places' }],
]

/** What the school has stored for its messages and pages. */
export default function repository({ add, all, at, get, year }: Sample) {
  // Every third entry, from index 0, is loaded by the principal, the others by the teacher. Dates
  // go back with the index: at(-2), at(-7), at(-12). The filename is part of the id, so it must be
  // unique within its list.
  const entry = (index: number, [filename, desc, classID]: (typeof pictures)[number]) => {
    const user = get(Accounts, index % 3 ? 'user-teacher' : 'user-principal')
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
  // Each picture has three attachments, the large one first. The other two come from the file with
  // small in its name but carry the original filename, so all three show the same name.
  for (const [index, one] of pictures.entries())
    add(RepositoryPictures, {
      ...entry(index, one),
      attachURL: [
        sampleFile(one[0], 'imageLoadL'),
        ...(['imageLoadM', 'imageLoadS'] as const).map(way => ({
          ...sampleFile(one[0].replace('.jpg', ' small.jpg'), way),
          filename: one[0],
        })),
      ],
    })
  for (const [index, one] of files.entries())
    add(RepositoryFiles, { ...entry(index, one), attachURL: [sampleFile(one[0], 'resLoad')] })

  // These are the known children as long as they are added to the sample first, so the student
  // gallery belongs to children whose families can sign in.
  const students = all(Students).slice(0, 7)
  // Must name existing main classes. These three are the ones Diya, Ishaan and Rohan are in.
  const classes = ['2-A', '5-A', '8-A'].map(name => `GRN-${year}-${name}`)
  // The keys are the values of etype, so a gallery picks its list of ids directly by its kind.
  const targets = { Student: students.map(each => each._id), Class: classes }
  for (const [index, [name, etype, show, imggalDesc, items]] of galleries.entries())
    add(Galleries, {
      _id: `GRN-gallery-${name}`,
      etype,
      show,
      imggalDesc,
      imgid: targets[etype],
      sklid: 'GRN',
      creationDate: at(-9 - 7 * index),
      imglist: Object.entries(items).map(([filename, imgTitle]) => ({
        imgTitle,
        vtype: filename.endsWith('.mp4') ? 'mp4' : 'image',
        imgl: sampleFile(filename, 'imageLoadL').src,
      })),
    })
}
