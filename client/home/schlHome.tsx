import { GraduationCap, Users } from 'lucide-preact'
import { useEffect } from 'preact/hooks'
import { call } from '../core/connection.ts'
import { displayName, usrRole } from '../core/session.ts'
import { setState } from '../core/state.ts'
import { _ } from '../core/texts/index.ts'
import { NoData } from '../kit/states.tsx'

/** The role in which the flags of the role record let a person act: the later the stronger. */
export function baseRole(role: typeof usrRole.value): string | undefined {
  if (role?.admin) return 'SchoolAdmin'
  if (role?.student) return 'Student'
  if (role?.parent) return 'Parent'
  if (role?.teacher || role?.employee) return 'Teacher'
  return undefined
}

export default function SchlHome() {
  const role = usrRole.value
  const lists = role?.alist?.addInfo
  useEffect(() => {
    void call('usrAList').catch(() => {})
  }, [])
  useEffect(() => {
    const base = baseRole(role)
    if (base) setState({ role: base, crole: base })
  }, [role])

  const classes = [...(lists?.classtlist ?? []), ...(lists?.classlist ?? [])]
  return (
    <section class="grid gap-4 p-4">
      <header>
        <small class="text-base-content/70">{_('schlHomeWelcome')}</small>
        <h1 class="font-semibold text-xl">{displayName()}</h1>
      </header>
      <h2 class="font-semibold text-base-content/70 text-sm">{_('schlHomeTile_18')}</h2>
      {classes.length ? (
        <div class="grid grid-cols-3 gap-3">
          {classes.map(one => (
            <a key={one.id + ('studentId' in one ? one.studentId : '')} class="tile" href={`/clsHome/${one.id}`}>
              <span class="tile-icon">{one.type === 'Main' ? <GraduationCap size={20} /> : <Users size={20} />}</span>
              <b>{one.classNo}</b>
              <small>{'studentName' in one ? one.studentName : one.desc}</small>
            </a>
          ))}
        </div>
      ) : (
        <NoData />
      )}
    </section>
  )
}
