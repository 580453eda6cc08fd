import { admin, management, staff } from '../../contract/access.ts'
import { fromPath, page, pair, panel, type Route } from '../core/navigation/route.ts'
import { state } from '../core/person/state.ts'

export const routes: Route[] = [
  pair('/stdHome/:_id', { left: 'stdHome', screen: 'stdInfo', small: 'stdHome', set: fromPath('student') }),
  pair('/stdInfo', { left: 'stdHome', screen: 'stdInfo' }),
  pair('/stdInfoMain', { left: 'schlHome', screen: 'stdInfo', needs: 'student' }),
  pair('/stdInfoUpd', { left: 'stdHome', screen: 'student2', feature: 'studentEditing' }),
  pair('/stdInfoUpdLoc', { left: 'stdHome', screen: 'student2map' }),
  pair('/selfservice', { left: 'stdHome', screen: 'selfservice' }),
  pair('/clsStudentlist', { left: 'clsHome', screen: 'clsStudentlist', set: { clsStudentlist: true } }),
  pair('/clsTeacherlist', { left: 'clsHome', screen: 'clsTeacherlist' }),
  pair('/schlStudentlist', {
    left: 'schlHome',
    screen: 'schlStdlist',
    feature: 'studentList',
    who: ['receptionist', ...staff],
    set: () => ({
      ssele: undefined,
      clsStudentlist: false,
      toggleStatus: false,
      ...(state.role === 'SchoolAdmin' && { class: undefined }),
    }),
  }),
  pair('/staff', {
    left: 'schlHome',
    screen: 'schlTeacher',
    feature: 'staffList',
    who: ['superApprover', ...staff],
    set: { ssele: undefined, toggleStatus: false },
  }),

  pair('/staffhome', { left: 'staffHome', screen: 'teacherInfo', small: 'staffHome', who: staff }),
  pair('/teacherInfo', { left: 'staffHome', screen: 'teacherInfo', who: staff }),
  pair('/teacherInfoMain', {
    left: 'schlHome',
    screen: 'teacherInfo',
    who: staff,
    needs: 'employee',
  }),

  page('/studentupdate', {
    screen: 'student',
    who: admin,
    otherwise: 'home',
    set: { student: undefined },
    subscribe: () => [['schools']],
  }),
  page('/teacher', { screen: 'teacherForm', who: admin, otherwise: 'home', set: { employee: undefined } }),
  page('/exceldata/:_id', { screen: 'e1master', who: management, otherwise: 'home', set: fromPath('iselect') }),
  page('/exceldataclsstd', { screen: 'e1clsstd', who: management, otherwise: 'home' }),

  page('/photoloader', { screen: 'photoloader', who: admin, otherwise: 'home' }),
  page('/resourceloader', { screen: 'resourceloader', who: admin, otherwise: 'home' }),
  page('/resupd', { screen: 'fileupF1', who: staff, otherwise: 'home' }),
  page('/resupd1', { screen: 'fileupF', who: staff, otherwise: 'home' }),
  page('/resupd2', { screen: 'fileupCB', who: admin, otherwise: 'home', set: { cfrm2: true } }),
  page('/resupd3', { screen: 'fileupFB', who: admin, otherwise: 'home', set: { cfrm2: true } }),
  page('/imggalupdt', { screen: 'imgUpd', who: management, otherwise: 'refused', set: { imgsel: undefined } }),
  page('/imggalupdtCls', { screen: 'imgUpd', who: staff, otherwise: 'refused', set: { imgsel: undefined } }),
  page('/imggalupdone/:_id', { screen: 'imgUpd1', who: staff, otherwise: 'refused', set: fromPath('imgsel') }),
  page('/imggalins', { screen: 'imgIns', who: staff, otherwise: 'refused' }),
  page('/imggalinscls', { screen: 'imgInsCls', who: staff, needs: 'class', otherwise: 'refused' }),

  panel('/mtag', { screen: 'menuTag', who: management }),
  panel('/idliststd', { screen: 'idListStd', who: management }),
  panel('/idlistemp', { screen: 'idListEmp', who: management }),
  panel('/idreport1', { screen: 'idReport1', who: management }),
  panel('/idreport2', { screen: 'idReport2', who: management }),
  panel('/idtracking', { screen: 'tracking', who: admin }),
  panel('/idtrackingjob', { screen: 'trackingJob', who: admin }),
]
