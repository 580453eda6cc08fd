import { menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Happy/Covid', 'Menu', () => [
  [['Happy Report Data', 'Extract and Analyse Happiness data from the system'], '/gdfexcelRep'],
  [['Happy Report Std', 'Report of Student Happiness data, trend and Comments'], '/gdfhappyreport1'],
  [['Happy Report Staff', 'Report of Staff Happiness data, trend and Comments'], '/gdfhappyreport2'],
  [['Happy Report Help', 'Report of Staff and Student who have asked for help'], '/gdfhappyreport3'],
  [
    ['Happy Dashboard', 'Report of Happiness trend in the School. Shows report as 7 day, 30 day moving average'],
    '/gdfexcelDash',
  ],
  [
    ['Manage Happiness', 'Manage and update the status of one on one interaction and help given to Student and Staff'],
    '/gdffeedback',
  ],
  [['Health Report', 'Report of Health trend in School'], '/gdfexcelHealthRep'],
])
