/*
 * Builds the library's menu out of a title, the roles that hold it and a list of entries. Each
 * entry has a name with its description, a path, and either true or a text.
 */
import { librarians } from '../../contract/library/roles.ts'
import { menuPage } from '../kit/MenuPage.tsx'

/**
 * Each path needs its counterpart in routes.ts, where '/libBookLoad', for one, leads to the screen
 * inputsLibBook. The routes name the same librarians, so a change of roles concerns both places.
 */
export default menuPage('Library', 'Menu', () => ({
  title: 'Library',
  heldBy: librarians,
  entries: [
    [['Library', 'Search and Access library Books, Allocate books, accept books.'], '/libBookLibrary', true],
    [
      ['Library Book Report', 'Get inventory of all the books in the Library, filter and download'],
      '/libBookListExcel',
      'Library Books Report',
    ],
    [['Load books', 'Load books into Library in Excel format, manage books'], '/libBookLoad', 'Load Books'],
    [
      ['Library Aging Report', 'Get the aging report of the books that are loaned out of the library'],
      '/libBookAge',
      'Aging Report',
    ],
    [
      [
        'Library Reserved/Requested Book Report',
        'Get report of the books that reserved by users or requested for by the users',
      ],
      '/libBookReq',
      'Reserve/Request Report',
    ],
    [
      [
        'Library Jobs',
        'Admin jobs for managing library and to send automatic notifications to users for due date, reserved books etc.',
      ],
      '/libBookJobs',
      true,
    ],
  ],
}))
