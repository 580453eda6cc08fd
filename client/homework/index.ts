export {
  CopyButton,
  DatesButton,
  datesFirst,
  deleteWarning,
  ItemActions,
  NotifyButton,
  provided,
  ShowButton,
} from './content/Buttons.tsx'
export { Analysis, ContentList, Goto } from './content/ContentList.tsx'
export { isForOwn, ownStudent, subjectLook } from './content/classes.ts'
export { DueDot, dateLines, shownLine, Written } from './content/Facts.tsx'
export { InView } from './content/InView.tsx'
export { ItemPage } from './content/ItemPage.tsx'
export { RepositorySearch } from './content/RepositorySearch.tsx'
