import { superAdmin } from '../../contract/access.ts'
import { type Application, ageOn, familyFields, officeFields, sections } from '../../contract/admissions/application.ts'
import { Applications } from '../../contract/admissions/kinds.ts'
import { office } from '../../contract/admissions/roles.ts'
import { asksForFee, isDraft, mayHandIn, type Party, takesDocuments } from '../../contract/admissions/stages.ts'
import { dayAt, dayOf, momentOn, todayAnywhere } from '../../contract/days.ts'
import { Employees } from '../../contract/people/kinds.ts'
import { SchoolOptions, Schools } from '../../contract/setup/kinds.ts'
import { admissionFields, allShown, classesOpenIn, takesApplications } from '../../contract/setup/switches.ts'
import type { Records } from '../core/records/records.ts'
import { type Context, wrong } from '../core/rights/access.ts'
import { rule } from '../core/rights/rules.ts'

export const optionsOf = (store: Records, schoolId: string) => store.first(SchoolOptions, { schoolId })

export const partyTo = ({ is, store }: Context, schoolId: string): Party =>
  is(office) && store.get(Schools, schoolId) ? 'office' : 'applicant'

const handsIn = (context: Context, of: Application) => mayHandIn(of, partyTo(context, of.schoolId))

type Applying = Pick<Application, 'schoolId' | 'applicationForClass' | 'dateOfBirth'>

/** A class that has closed meanwhile stays with those who applied for it. */
export function checkApplying({ everything }: Context, of: Applying, before?: Applying) {
  const open = [...classesOpenIn(optionsOf(everything, of.schoolId)), before?.applicationForClass]
  if (!open.includes(of.applicationForClass)) throw wrong('The school takes no applications for this class.')
  if (dayOf(of.dateOfBirth) > todayAnywhere().latest) throw wrong('The date of birth is in the future.')
}

function stamp({ asker, everything }: Context, of: Application, before: Application | undefined) {
  const now = new Date()
  const named = everything.get(Employees, of.interviewTeacher)
  return {
    age: ageOn(dayAt(of.createdAT ?? now), of.dateOfBirth),
    modiDate: now,
    modiId: asker.userId,
    // Who has left the school since then keeps the name.
    ...(of.interviewTeacher !== before?.interviewTeacher && {
      interviewTeacherName: named?.schoolID === of.schoolId ? named.teacherName : of.interviewTeacher,
    }),
    ...(of.othComm !== before?.othComm && { othCommDt: of.othComm ? now : undefined }),
  }
}

/** What an application is asked, and until when. Those who have applied need it after the closing too. */
const questions = [
  'admitOpen',
  'admitEnd',
  'admitClass',
  'transportDetailsOpt',
  'hostelDetailsOpt',
  'medicalDetailsOpt',
  'salaryDetailsOpt',
  'religionDetailsOpt',
] as const

export const rules = [
  // Applicants have no account: their key is the application's id, which can't be guessed and which the password
  // brings back. So nothing may deliver applications to others than the office but by their id.
  rule(Applications, {
    read: [{ who: 'anyone', fields: familyFields }, { who: office }],
    update: [
      { who: 'anyone', if: (_, of) => isDraft(of), fields: Object.values(sections).flat() },
      { who: 'anyone', if: (context, of) => takesDocuments(of) && handsIn(context, of), fields: ['attachURLMulti'] },
      {
        who: 'anyone',
        if: (context, of) => asksForFee(of) && handsIn(context, of),
        fields: ['paymentReceiptNoParent'],
      },
      // What the school sends would else go on to a mistyped address.
      { who: office, fields: [...officeFields, 'contactEmail', 'contactNumber'] },
    ],
    secret: ['formPass', 'devices'],
    check: checkApplying,
    stamp,
  }),

  rule(SchoolOptions, {
    read: [
      { who: 'anyone', fields: questions },
      { who: 'anyone', if: (_, of) => takesApplications(of), fields: ['admitTerms', 'admitTermsEligibility'] },
      { who: office },
    ],
    insert: [{ who: office, fields: admissionFields }],
    update: [{ who: office, fields: admissionFields }],
    follow({ store }, options, before, meant) {
      if (meant !== 'slip' || !options || !before || options.admitYear === before.admitYear) return
      const { schoolId, admitYear } = before
      for (const { _id, createdAT } of store.find(Applications, { schoolId, admitYear }))
        if (!options.admitOpen || (createdAT && createdAT >= momentOn(options.admitOpen)))
          store.update(Applications, _id, { set: { admitYear: options.admitYear } })
    },
    stamp: ({ is }, { schoolId }, before) => (before || is(superAdmin) ? {} : { ...allShown, _id: schoolId }),
  }),
]
