/*
 * Works out from the school's settings, the person's role and profile, and a given time whether a
 * check-in is due and whom it is about. `checkInDue` gets the half of the day from `halfAt` and
 * the people from `aboutWhom`, and returns undefined if either finds nothing.
 */
import dayjs from 'dayjs'
import type { RoleList, User } from '../../contract/accounts/user.ts'
import type { Day } from '../../contract/days.ts'
import type { School } from '../../contract/setup/school.ts'
import type { CheckIn, Half } from '../../contract/wellbeing/checkIn.ts'

/** The half of the day for which the school wants a check-in now. */
function halfAt(now: Date, mode: string): Half | undefined {
  // Hours and minutes as one number: 05:59 becomes 559, which is below 600, and 15:01 becomes
  // 1501, which is past 'Pre'.
  const time = Number(dayjs(now).format('HHmm'))
  if (time < 600) return undefined
  if (mode === 'once') return 'Pre'
  if (mode === 'twice') return time <= 1500 ? 'Pre' : 'Post'
  return undefined
}

/** The check-in that this person owes the school now, if any, and whether it opens by itself. */
export function checkInDue(
  school: Partial<School> | undefined,
  role: RoleList | undefined,
  profile: User['profile'],
  now: Date,
): { asked: CheckIn; opens: boolean } | undefined {
  const happy = !!school?.optSklHappy
  const health = !!school?.optSklCovid
  if (!role || !(happy || health)) return undefined
  const mode = (happy && school.optSklHappyParm1) || 'twice'
  const opening = (happy && school.optSklHappyParm2) || 'man'

  const half = halfAt(now, mode)
  const today = dayjs(now).format('YYYY-MM-DD')
  const last = half === 'Pre' ? profile?.gdfdtpre : profile?.gdfdtpost
  const whom = aboutWhom(role, today)
  // The profile keeps day and half joined, such as `2026-06-08Pre`, so yesterday's answer doesn't
  // match and the question comes again.
  if (!half || last === today + half || !whom.type1) return undefined
  return {
    opens: opening === 'man',
    asked: {
      ...whom,
      stdHappyChk: happy,
      staffHappyChk: happy,
      stdCovidChk: health,
      staffCovidChk: health,
      gdfDt: today,
      gdfFlgType: half,
    } as CheckIn,
  }
}

/** Where there is nobody to answer for, it names no `type1`. */
function aboutWhom(role: RoleList, today: Day): Partial<CheckIn> {
  const { student, parent, empId, empIdf, empName, classlist = [] } = role
  // Someone without a `from` counts as having started. Days are written YYYY-MM-DD, so comparing
  // them as text compares the dates.
  const atSchool = role.stdlist?.filter(({ left, from = today }) => !left && from <= today) ?? []
  const asked = { student1: false, student2: false, student3: false, staff: false } as Partial<CheckIn>
  const isStudent = student && atSchool.length > 0
  const isParent = parent && atSchool.length > 0
  if (isStudent) asked.type1 = 'Student'
  if (empId) Object.assign(asked, { type1: 'Staff', staff: true, staffId: empIdf, staffName: empName })
  if (isParent) asked.type1 = asked.type1 ? 'StaffParent' : 'Parent'
  const about = isParent ? atSchool.slice(0, 3) : isStudent ? atSchool.slice(0, 1) : []
  // The second child fills `student2`, `studentId2`, `studentName2` and `classes2`, the last with
  // ids of 'Main' classes only.
  for (const [index, { id, studentName }] of about.entries())
    Object.assign(asked, {
      [`student${index + 1}`]: true,
      [`studentId${index + 1}`]: id,
      [`studentName${index + 1}`]: studentName,
      [`classes${index + 1}`]: classlist.filter(one => one.studentId === id && one.type === 'Main').map(one => one.id),
    })
  return asked
}
