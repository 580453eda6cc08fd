export { ClassStaff } from './classes/ClassStaff.tsx'
export { ClassStudents } from './classes/ClassStudents.tsx'
export { ClassGallery } from './galleries/Gallery.tsx'
export { TopStdHeader } from './TopStdHeader.tsx'
