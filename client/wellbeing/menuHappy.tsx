/*
 * Builds the counsellors' menu of happiness and health reports, each entry with a title, a
 * description and a path. The paths repeat those in `routes.ts`, so a path must be changed in both
 * places.
 */
import { counsellors } from '../../contract/wellbeing/roles.ts'
import { menuPage } from '../kit/MenuPage.tsx'

/**
 * The report of a single class, '/gdfhappyreport4', is not listed; its route pairs it with
 * `clsHome`.
 */
export default menuPage('Happy/Covid', 'Menu', () => ({
  title: 'Happy/Covid',
  heldBy: counsellors,
  entries: [
    [['Happy Report Data', 'Extract and Analyse Happiness data from the system'], '/gdfexcelRep', true],
    [['Happy Report Std', 'Report of Student Happiness data, trend and Comments'], '/gdfhappyreport1', true],
    [['Happy Report Staff', 'Report of Staff Happiness data, trend and Comments'], '/gdfhappyreport2', true],
    [['Happy Report Help', 'Report of Staff and Student who have asked for help'], '/gdfhappyreport3', true],
    [
      ['Happy Dashboard', 'Report of Happiness trend in the School. Shows report as 7 day, 30 day moving average'],
      '/gdfexcelDash',
      true,
    ],
    [
      [
        'Manage Happiness',
        'Manage and update the status of one on one interaction and help given to Student and Staff',
      ],
      '/gdffeedback',
      true,
    ],
    [['Health Report', 'Report of Health trend in School'], '/gdfexcelHealthRep', true],
  ],
}))
