import { menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Library', 'Menu', () => [
  [['Library', 'Search and Access library Books, Allocate books, accept books.'], '/libBookLibrary'],
  [['Library Book Report', 'Get inventory of all the books in the Library, filter and download'], '/libBookListExcel'],
  [['Load books', 'Load books into Library in Excel format, manage books'], '/libBookLoad'],
  [['Library Aging Report', 'Get the aging report of the books that are loaned out of the library'], '/libBookAge'],
  [
    [
      'Library Reserved/Requested Book Report',
      'Get report of the books that reserved by users or requested for by the users',
    ],
    '/libBookReq',
  ],
  [
    [
      'Library Jobs',
      'Admin jobs for managing library and to send automatic notifications to users for due date, reserved books etc.',
    ],
    '/libBookJobs',
  ],
])
