/*
 * Lets a person pick a school from the answer to schlList and hands its schoolID to onChosen; it
 * sends nothing to the service itself. The string given as children introduces the choice.
 */
import { record, required, text } from '../../../contract/fields.ts'
import { useAnswer } from '../../core/service/answers.ts'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Card } from '../../kit/Page.tsx'

const accessReqSkl = record({ schoolID: required(text('School', { input: 'search' })) })

interface Props {
  onChosen: (school: string) => void
  children: string
}

/** All schools of the service, by name or code. */
export function ChooseSchool({ onChosen, children }: Props) {
  // Undefined until the answer is there, so the form is drawn first without choices.
  const schools = useAnswer('schlList').value?.schllist1
  return (
    <Card>
      <p class="mb-4">
        {children}
        <br />
        <small class="text-base-content/70">Ask your School for their code if you are not sure.</small>
      </p>
      <RecordForm
        passing
        schema={accessReqSkl}
        looks={{ schoolID: { choices: schools } }}
        save={({ schoolID }) => onChosen(schoolID)}
        submit="Select"
        done=""
      />
    </Card>
  )
}
