/*
 * Maps the addresses of this area to their screens. Entries made by pair name a left part and a
 * screen, some with a separate one for small displays; entries made by page name one screen and
 * the roles it is for. Screens are given as text, such as 'imgUpd', so renaming one means changing
 * it here too. One screen may serve several addresses: imgUpd stands under one for management and
 * under another for staff.
 */
import { admin, management, staff } from '../../contract/access.ts'
import { page, pair, type Route } from '../core/navigation/route.ts'

/**
 * Other code writes these addresses out as text: imgUpd links to /imggalins and /imggalupdone, and
 * menuTag to /idliststd, /idlistemp, /idreport1 and /idreport2, so a change here must be made
 * there as well. Lists in `who` can be widened by spreading: /schlStudentlist is for staff and the
 * receptionist, /staff for staff and the superApprover. The forms of fileupF and fileupF1 have
 * addresses of their own, yet also open as dialogs within fileupFB and fileupCB.
 */
export const routes: Route[] = [
  pair('/stdHome/:student', { left: 'stdHome', screen: 'stdInfo', small: 'stdHome' }),
  pair('/stdInfo', { left: 'stdHome', screen: 'stdInfo' }),
  pair('/stdInfoMain', { about: 'student', left: 'schlHome', screen: 'stdInfo' }),
  pair('/stdInfoUpd', { left: 'stdHome', screen: 'student2', feature: 'studentEditing' }),
  pair('/stdInfoUpdLoc', { left: 'stdHome', screen: 'student2map' }),
  pair('/selfservice', { left: 'stdHome', screen: 'selfservice' }),
  pair('/clsStudentlist', { left: 'clsHome', screen: 'clsStudentlist' }),
  pair('/clsTeacherlist', { left: 'clsHome', screen: 'clsTeacherlist' }),
  pair('/schlStudentlist', {
    left: 'schlHome',
    screen: 'schlStdlist',
    feature: 'studentList',
    who: ['receptionist', ...staff],
  }),
  pair('/staff', { left: 'schlHome', screen: 'schlTeacher', feature: 'staffList', who: ['superApprover', ...staff] }),

  pair('/staffhome', { left: 'staffHome', screen: 'teacherInfo', small: 'staffHome', who: staff }),
  pair('/teacherInfo', { left: 'staffHome', screen: 'teacherInfo', who: staff }),
  pair('/teacherInfoMain', { about: 'employee', left: 'schlHome', screen: 'teacherInfo', who: staff }),

  page('/studentupdate', { perhaps: 'student', screen: 'student', who: admin, otherwise: 'home' }),
  page('/teacher', { perhaps: 'employee', screen: 'teacherForm', who: admin, otherwise: 'home' }),
  page('/exceldata/:record', { screen: 'e1master', who: management, otherwise: 'home' }),
  page('/exceldataclsstd', { screen: 'e1clsstd', who: management, otherwise: 'home' }),

  page('/photoloader', { screen: 'photoloader', who: admin, otherwise: 'home' }),
  page('/resourceloader', { screen: 'resourceloader', who: admin, otherwise: 'home' }),
  page('/resupd', { screen: 'fileupF1', who: staff, otherwise: 'home' }),
  page('/resupd1', { screen: 'fileupF', who: staff, otherwise: 'home' }),
  page('/resupd2', { screen: 'fileupCB', who: admin, otherwise: 'home' }),
  page('/resupd3', { screen: 'fileupFB', who: admin, otherwise: 'home' }),
  page('/imggalupdt', { screen: 'imgUpd', who: management, otherwise: 'refused' }),
  page('/imggalupdtCls', { screen: 'imgUpd', who: staff, otherwise: 'refused' }),
  page('/imggalupdone/:record', { screen: 'imgUpd1', who: staff, otherwise: 'refused' }),
  page('/imggalins', { screen: 'imgIns', who: staff, otherwise: 'refused' }),
  page('/imggalinscls', { about: 'class', screen: 'imgInsCls', who: staff, otherwise: 'refused' }),

  page('/mtag', { screen: 'menuTag', who: management }),
  page('/idliststd', { screen: 'idListStd', who: management }),
  page('/idlistemp', { screen: 'idListEmp', who: management }),
  page('/idreport1', { screen: 'idReport1', who: management }),
  page('/idreport2', { screen: 'idReport2', who: management }),
  page('/idtracking', { screen: 'tracking', who: admin }),
  page('/idtrackingjob', { screen: 'trackingJob', who: admin }),
]
