/*
 * Offers a dialog that creates a class, group or bus route and stays open for the next one. What
 * is typed lives in a draft held by the component, so the labels can follow the chosen type.
 * Before saving, the parts of the id are checked against the naming rules and the cached classes;
 * after the insert the pick lists are marked as outdated.
 */
import { Plus } from 'lucide-preact'
import { NewClass } from '../../../contract/classes/forms.ts'
import { classIdOf, newClassProblem } from '../../../contract/classes/names.ts'
import { isSameId } from '../../../contract/ids.ts'
import { school } from '../../core/person/session.ts'
import { state } from '../../core/person/state.ts'
import { outdatePickLists } from '../../core/school/pickLists.ts'
import { Classyear } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { useDraft, type Values } from '../../kit/form/draft.ts'
import { FormButton } from '../../kit/form/FormDialog.tsx'

const firstYear = 2015

function years() {
  // Next year is included so that its classes can be prepared. With currYear 2024, last is 2025
  // and the length is 2025 - 2015 + 1 = 11, from '2015' to '2025'. Without a school the length is
  // NaN, which gives an empty list.
  const last = Number(school()?.currYear) + 1
  return Array.from({ length: last - firstYear + 1 }, (_, count) => String(firstYear + count))
}

const start = { status: true, hideClass: false }

const mainLooks = {
  class1: { label: 'Class Code(no spaces)' },
  section: { label: 'Section(no spaces)', placeholder: 'Section' },
  validStDt: { label: 'Class Start Date' },
}
const groupLooks = {
  class1: { label: 'Group Code(no spaces)' },
  section: { label: 'Section(no spaces)', placeholder: 'Section/Sub Classification' },
  classDescription: { label: 'Description' },
  validStDt: { label: 'Start Date' },
}

/** What is wrong with the parts of the id, said at the field that it is about. */
function namingProblem(entered: Values) {
  const [year, class1, section] = ['year', 'class1', 'section'].map(field => String(entered[field] ?? '').trim())
  const naming = { schoolID: state.school, year, class1, section }
  // A function, so that the cache is searched only once the naming rules have found nothing wrong.
  const isTaken = () =>
    Classyear.find({ schoolID: state.school, year }).some(aClass => isSameId(classIdOf(aClass), classIdOf(naming)))
  const problem = newClassProblem(naming) ?? (isTaken() && 'ID already exists!')
  if (!problem) return undefined
  // One message goes to one field: a missing year comes first, then messages that begin with
  // 'Section', and all others, a taken id included, go to class1. Rewording a message of
  // newClassProblem can therefore move it to another field.
  return { [!year ? 'year' : problem.startsWith('Section') ? 'section' : 'class1']: problem }
}

/** Creates classes, groups and bus routes, one after the other. */
export function AddClass() {
  const draft = useDraft()
  return (
    <FormButton
      label="Add Group"
      icon={Plus}
      title="Add a Group/Class"
      wide
      schema={NewClass}
      draft={draft}
      start={{ ...start, year: school()?.currYear }}
      about={[]}
      looks={{
        typeOfClass: { label: 'Type of Class/Group' },
        hideClass: { input: 'radio' },
        year: { choices: years() },
        ...(draft.values.typeOfClass === 'Main' ? mainLooks : groupLooks),
      }}
      precheck={namingProblem}
      stamp={{ schoolID: state.school }}
      stays
      save={made => call('insClass', made).then(outdatePickLists)}
      done="Class inserted"
      failed="Some problem with Class insert! "
    >
      <h3 class="font-semibold">Create Groups/Class for {school()?.schoolName}</h3>
    </FormButton>
  )
}
