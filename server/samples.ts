import accounts from './accounts/sample.ts'
import requests from './accounts/sampleRequests.ts'
import use from './accounts/sampleUse.ts'
import admissions from './admissions/sample.ts'
import staffAttendance from './attendance/staff/sample.ts'
import attendance from './attendance/students/sample.ts'
import awards from './diary/sample.ts'
import diaries from './diary/sampleDays.ts'
import fees from './fees/sample.ts'
import health from './health/sample.ts'
import homework from './homework/sample.ts'
import library from './library/sample.ts'
import meetings from './meetings/sample.ts'
import messages from './messages/sample.ts'
import people from './people/sample.ts'
import office from './people/sampleOffice.ts'
import repository from './people/sampleRepository.ts'
import tags from './people/tags/sample.ts'
import planning from './planning/sample.ts'
import quizzes from './quizzes/sample.ts'
import resources from './quizzes/sampleResources.ts'
import reports from './reports/sample.ts'
import results from './results/sample.ts'
import setup from './setup/sample.ts'
import filed from './setup/sampleFiled.ts'
import offer from './setup/sampleOffer.ts'
import transport from './transport/sample.ts'
import website from './website/sample.ts'
import wellbeing from './wellbeing/sample.ts'

/** Each feature's sample records, in this order: a feature may build on what those before it have made. */
export const samples = {
  // What all build on: the schools with their classes, the people in them, and who of those can sign in.
  setup,
  people,
  accounts,

  // What has happened there, by the alphabet unless one needs another.
  admissions,
  attendance,
  diaries,
  fees,
  filed,
  health,
  homework,
  library,
  meetings,
  messages,
  awards,
  office,
  planning,
  quizzes,
  reports,
  repository,
  requests,
  resources,
  results,
  staffAttendance,
  tags,
  transport,
  website,
  wellbeing,

  // After those, to which a group without members would be of no use.
  offer,

  // Last, so that the many families who only ever sign in cost the others nothing.
  use,
}
