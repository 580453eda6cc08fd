import { entry, menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Library', 'Menu', () => [
  entry(['Library', 'Search and Access library Books, Allocate books, accept books.'], '/libBookLibrary'),
  entry(
    ['Library Book Report', 'Get inventory of all the books in the Library, filter and download'],
    '/libBookListExcel',
  ),
  entry(['Load books', 'Load books into Library in Excel format, manage books'], '/libBookLoad'),
  entry(
    ['Library Aging Report', 'Get the aging report of the books that are loaned out of the library'],
    '/libBookAge',
  ),
  entry(
    [
      'Library Reserved/Requested Book Report',
      'Get report of the books that reserved by users or requested for by the users',
    ],
    '/libBookReq',
  ),
  entry(
    [
      'Library Jobs',
      'Admin jobs for managing library and to send automatic notifications to users for due date, reserved books etc.',
    ],
    '/libBookJobs',
  ),
])
