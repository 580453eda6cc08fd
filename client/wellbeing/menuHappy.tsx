import { entry, menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Happy/Covid', 'Menu', () => [
  entry(['Happy Report Data', 'Extract and Analyse Happiness data from the system'], '/gdfexcelRep'),
  entry(['Happy Report Std', 'Report of Student Happiness data, trend and Comments'], '/gdfhappyreport1'),
  entry(['Happy Report Staff', 'Report of Staff Happiness data, trend and Comments'], '/gdfhappyreport2'),
  entry(['Happy Report Help', 'Report of Staff and Student who have asked for help'], '/gdfhappyreport3'),
  entry(
    ['Happy Dashboard', 'Report of Happiness trend in the School. Shows report as 7 day, 30 day moving average'],
    '/gdfexcelDash',
  ),
  entry(
    ['Manage Happiness', 'Manage and update the status of one on one interaction and help given to Student and Staff'],
    '/gdffeedback',
  ),
  entry(['Health Report', 'Report of Health trend in School'], '/gdfexcelHealthRep'),
])
