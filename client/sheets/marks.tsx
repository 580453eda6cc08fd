/*
 * Loads marks from a sheet and works on marks that were loaded together before. LoadSheet sends
 * each batch to loadmarks with the sender's signature. The buttons beneath it are made from
 * `deeds`: each first asks for class-section, year and reference, then calls its method with the
 * answers and the school.
 */
import { ClipboardList } from 'lucide-preact'
import { sheetLayouts } from '../../contract/sheets/sheets.ts'
import { signature } from '../core/person/acting.ts'
import { state } from '../core/person/state.ts'
import { call } from '../core/service/connection.ts'
import { asking } from '../core/work/actions.ts'
import { oops } from '../core/work/notices.ts'
import { ActionButton } from '../kit/ActionButton.tsx'
import { Page } from '../kit/Page.tsx'
import { LoadSheet } from '../kit/sheet/LoadSheet.tsx'

/**
 * The same name goes to LoadSheet and into the batch that is sent.
 */
const dtype = 'Results'

/**
 * Shown as a list above the sheet. Each text is also the key of its item, so no two may be alike.
 */
const help = [
  'StudentID - Enter the Student ID ',
  'ClassSection - Enter the Class Section in the format Class-Section',
  'ResultType - Enter details for what term the result is being published eg. FA1 Result',
  'Category -  Enter the Category within the results eg. Practicals, Extracurricular, Overall Assessment',
  'Subject - Enter description of the subject ',
  'MarksRange - Enter the Marks Range from Highest to the Lowest',
  'Marks - Enter the Actual marks give for the Subject',
]

/** What can be done with marks that were loaded together. */
const deeds = [
  { label: 'Delete Marks', verb: 'delete', method: 'delMarks', done: 'Marks deleted!' },
  { label: 'Change status - show', verb: 'show', method: 'statusMarks', done: 'Marks status changed to Show!' },
] as const

/**
 * Builds the three questions, with the verb in the first and the last: "delete" gives "Enter
 * Class-Section to delete marks". The steps carry no field names, so their order has to fit what
 * delMarks and statusMarks expect.
 */
const askWhich = (verb: string) =>
  asking.inSteps([
    { title: 'Enter Class-Section', text: `Enter Class-Section to ${verb} marks` },
    { title: 'Enter Year', text: 'Enter academic year in YYYY format' },
    { title: 'Enter Reference', text: `Enter the Reference number on the marks to ${verb}` },
  ])

export default function Marks() {
  // LoadSheet gets no `load` here, unlike on the pages for events and classes, so this page
  // doesn't fetch marks that are already stored.
  return (
    <Page title={`Loading Marks for School ID : ${state.school}`} icon={ClipboardList} wide>
      <div class="grid gap-2 text-base-content/70 text-sm">
        <p>(Note - existing data, if it exists, will be overwritten if you select Update Application)</p>
        <ul class="list-disc pl-5">
          {help.map(line => (
            <li key={line}>{line}</li>
          ))}
        </ul>
      </div>
      <LoadSheet
        dtype={dtype}
        of={sheetLayouts.marks}
        keep
        send={(batch, press) => press('loadmarks', { ...batch, dtype, msgFrom: signature.value })}
      >
        {deeds.map(({ label, verb, method, done }) => (
          <ActionButton
            key={method}
            label={label}
            look="soft"
            ask={askWhich(verb)}
            run={which => call(method, which, state.school!)}
            done={['Hi...', done]}
            failed={oops}
          />
        ))}
      </LoadSheet>
    </Page>
  )
}
