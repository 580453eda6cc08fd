import { formPage, mayStaff } from './ClassPage.tsx'

/** The class's staff as a form. */
export default formPage(
  () => ({ title: "Teacher's Record Update", back: '/class2' }),
  of => ({ may: mayStaff(of), fields: ['classTeacher'] }),
)
