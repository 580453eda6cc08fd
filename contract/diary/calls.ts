import {
  answers,
  classId,
  day,
  form,
  id,
  method,
  oneOf,
  publication,
  school,
  studentId,
  text,
  unheeded,
  was,
  yesNo,
} from '../args.ts'
import type { AppraisalSummary, BadgeOption } from './appraisals.ts'
import { FamilyUpdate, GridUpdate } from './entries.ts'
import {
  ClsDiaryReports,
  type DiaryReport,
  type LastReset,
  LeaderboardOptions,
  type PointsLine,
  PointsReset,
} from './requests.ts'

export const methods = {
  /** Replaces what the parent or the student has said of a day. */
  dairyUpdate: method([form(FamilyUpdate), was]),
  /** Each replaces a block of the students that it names, and leaves the others'. */
  dairyUpdateTeacher: method([form(GridUpdate), was]),
  dairyUpdateScore: method([form(GridUpdate), was]),
  dairyUpdateSubject: method([form(GridUpdate), was]),
  /** Takes a grid out of a day again, by "teacher", "score" or the name of its subject. */
  dairyRemove: method([classId, day, text]),
  dairyClsReport: method([form(ClsDiaryReports)], answers<DiaryReport>()),

  /** Shows a review, appreciation or award to the family, or hides it again. Points count while it is shown. */
  showApprRec: method([id, unheeded, unheeded, unheeded, unheeded, yesNo], answers<string>()),
  badgeListAppr: method([], answers<BadgeOption[]>()),
  /** What a student was given: "2" in the class that it names, otherwise in all. */
  rep2: method([oneOf('1', '2', '3'), studentId, text, unheeded], answers<AppraisalSummary>()),

  resetBdgPoint: method([form(PointsReset)]),
  /** The last of these, the newest first. Each gives back the points that it took. */
  lastBdgResets: method([school], answers<LastReset[]>()),
  undoBdgReset: method([school, id]),
  setBdgOpt: method([form(LeaderboardOptions), was]),
  /** Those who have points, the most first. */
  pointsReport: method([school, oneOf('Student', 'Staff')], answers<PointsLine[]>()),
}

export const publications = {
  classdiary: publication([day, classId, school]),
  stddiary: publication([day, studentId, school, unheeded]),

  /** A class's reviews; its appreciations and awards; one of either. */
  clsstudentotherReview: publication([classId]),
  clsstudentotherAppr: publication([classId]),
  studentapprS: publication([id]),
  /** A student's ten newest awards, appreciations and (by either name) reviews. */
  awardsStd: publication([studentId]),
  studentotherApprA: publication([studentId]),
  studentotherApprB: publication([studentId]),
  studentotherApprR: publication([studentId]),
}
