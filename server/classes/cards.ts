/** What offices need of classes with which they don't work: which class it is, and who is on its roll. */
export const classCard = ['class1', 'section', 'year', 'typeOfClass', 'status'] as const
export const onRoll = [
  'studentList.studentID',
  'studentList.studentName',
  'studentList.rollNo',
  'studentList.dol',
] as const
