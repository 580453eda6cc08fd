import { mainAmong } from '../../../contract/people/mainClass.ts'
import { type FeatureName, features, hiddenFromFamilies, isOn } from '../../../contract/setup/features.ts'
import { read, whole } from '../navigation/router.ts'
import { subjectAt } from '../navigation/subject.ts'
import { type Acting, actingIn } from '../person/acting.ts'
import { ownLists } from '../person/own.ts'
import { allowed, roles, school, usrRole } from '../person/session.ts'
import { type Subject, state } from '../person/state.ts'
import { Classyear, SchoolOpt, Student } from '../service/caches.ts'
import { Subs } from '../service/subscriptions.ts'

/** The id of a student's main class: from the record, or for a family from its own list. */
const mainClassOf = (student: string | undefined) =>
  mainAmong(Student.findOne(student)?.currClasses)?.classId ??
  ownLists()?.classlist?.find(each => each.studentId === student && each.type === 'Main')?.id

const switches = () => ({ options: SchoolOpt.findOne({ schoolId: state.school }), school: school() })

/** Why the families of the class in context don't find it, or this in it. */
export function hiddenHere(name?: FeatureName) {
  const aClass = Classyear.findOne(state.class)
  return aClass && hiddenFromFamilies(aClass, name, switches())
}

/** Whether the switches that a feature goes by are known: the school's, and those of a class. */
export function isKnown(name: FeatureName, about: Partial<Subject>) {
  const by = features[name]
  const classes = [by.class && about.class, by.ownClass && mainClassOf(about.student)]
  const asked = classes.flatMap(id => (id ? Subs.subscribe('classesone', id) : []))
  return [Subs.subscribe('sklweb', state.school!), ...asked].every(({ ready }) => ready.value)
}

/**
 * Whether the person finds a feature on a page about this: neither the operator nor the school or the class has switched it
 * off. `as` asks whether somebody else would.
 */
export const shows = (name: FeatureName, about: Partial<Subject> = state, as?: Acting): boolean =>
  !!state.school &&
  isOn(name, {
    ...switches(),
    class: Classyear.findOne(about.class),
    ownClass: Classyear.findOne(mainClassOf(about.student)),
    acting: as ?? (usrRole.value && actingIn(usrRole.value, about, allowed)),
    roles: as ? undefined : roles.value,
  })

/** Whether the person finds the page of an address: it is for them, and nobody has switched it off. */
export function offers(address: string) {
  const at = read(new URL(whole(address), location.href))
  const { who = 'signedIn', feature } = at.route ?? { who: 'anyone' }
  return allowed(who) && (!feature || shows(feature, subjectAt(at)))
}
