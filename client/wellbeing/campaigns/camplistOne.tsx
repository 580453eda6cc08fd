/*
 * Shows the campaign whose id is in `state.record`: its texts, the commands that change it, and
 * tabs for questions, preview, respondents, responses and report. The page reads the cache only
 * once its subscription is ready, then hands the record down as `of`. What it offers depends on
 * status and type: questions can be added, edited or deleted only in `preparation`, and notes can
 * be chosen only in `progress`. Changes go out through `call` or the `Campaign` cache, and the
 * parts draw themselves from the record they are given.
 */
import { Copy, Megaphone, Send, Trash2, Workflow } from 'lucide-preact'
import { openSteps } from '../../../contract/steps.ts'
import { type CampaignMain, campaigners, campaignSteps } from '../../../contract/wellbeing/campaign.ts'
import type { CampaignQuestion } from '../../../contract/wellbeing/question.ts'
import { counted } from '../../../contract/words.ts'
import { go } from '../../core/navigation/router.ts'
import { state } from '../../core/person/state.ts'
import { ldate } from '../../core/school/helpers.ts'
import { Campaign } from '../../core/service/caches.ts'
import { call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { asking } from '../../core/work/actions.ts'
import { patiently, useOpeningReport } from '../../core/work/reports.ts'
import { ActionButton, DeleteButton } from '../../kit/ActionButton.tsx'
import { Details, Texts } from '../../kit/Details.tsx'
import { Html } from '../../kit/Html.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { ReportResult } from '../../kit/report/ReportResult.tsx'
import { Missing, NoData } from '../../kit/states.tsx'
import { Tabs } from '../../kit/Tabs.tsx'
import { askingToTakeBack } from '../../messages/index.ts'
import { EditCampaign, TargetGroup } from './CampaignForms.tsx'
import { QuestionpCreate, QuestionpOne, questionsOf } from './QuestionForms.tsx'
import { QuestionpOneDisp } from './QuestionpOneDisp.tsx'
import { Respondents, Responses } from './Responses.tsx'
import { Walk } from './Walk.tsx'

type Props = { of: CampaignMain }

/**
 * Shared by the deletion of a campaign and of a question. `Question` spreads it into
 * `DeleteButton`, so its keys have to stay names of that button's props.
 */
const deleting = { done: 'It has been deleted.', failed: 'You are not allowed to delete - ' }

/** One campaign, from its preparation to its report. */
export default function CamplistOne() {
  const delivered = useSubscription('campone', state.record)
  // The list brings only the headlines of a campaign.
  const campaign = delivered.ready ? Campaign.findOne({ doctype: 'Main', _id: state.record }) : undefined
  // Undefined until the campaign is there, so Edit and Delete never act on a missing record. The
  // question before deleting depends on status: in `progress` the answer of `askingToTakeBack`
  // goes on to `Campaign.remove` as `meant`, otherwise a plain yes becomes 'change'. Afterwards it
  // leaves for /campaign, because the record shown here is gone.
  const actions = campaign && (
    <>
      <EditCampaign of={campaign} />
      <ActionButton
        label="Delete"
        icon={Trash2}
        look="ghost"
        class="text-error"
        ask={async () =>
          campaign.status === 'progress' ? askingToTakeBack()() : (await asking.toDelete()()) && 'change'
        }
        run={meant => Campaign.remove(campaign._id, meant)}
        done={['Deleted!', deleting.done]}
        failed={deleting.failed}
        after={() => go('/campaign')}
      />
    </>
  )
  // The key gives each campaign an `Editor` of its own, so nothing held in the state of its parts
  // carries over when `state.record` changes to another campaign.
  return (
    <Page title="Campaign Details" icon={Megaphone} actions={actions}>
      {campaign ? (
        <Editor key={campaign._id} of={campaign} />
      ) : (
        <Missing of={delivered}>There is no such campaign</Missing>
      )}
    </Page>
  )
}

/**
 * The tabs get functions instead of finished elements, so the content of a tab is built when
 * `Tabs` calls for it.
 */
const Editor = ({ of }: Props) => (
  <>
    <div class="card-box grid grid-cols-1 gap-4">
      <Details
        of={[
          ['Description:', of.campaignDesc],
          ['Type:', of.campaignType],
          ['Status:', of.status],
          ['Start Date:', ldate(of.stDate)],
          ['End Date:', ldate(of.enDate)],
        ]}
      />
      <Texts
        of={[
          ['Cover Note or Memo for Recipients:', <Html key="cover" of={of.inviteMailBody} />],
          ['Request Note for Recipient participation:', <Html key="request" of={of.firstMailBody} />],
          ['Reminder Note for Recipients:', <Html key="reminder" of={of.reminderMailBody} />],
        ]}
      />
    </div>
    <Commands of={of} />
    <Tabs
      tabs={[
        ['Questions', () => <Questions of={of} />],
        ['Preview', () => <Preview of={of} />],
        ['Respondent', () => <Respondents of={of} />],
        ['Response', () => <Responses of={of} />],
        ['Reports', () => <Report of={of} />],
      ]}
    />
  </>
)

/** One of a few values, under their labels. */
function askingFor<V extends string>(
  title: string,
  placeholder: string,
  values: V[],
  labels: Record<V, string>,
  text?: string,
) {
  const choices = values.map(value => ({ value, label: labels[value] }))
  const ask = asking.choice(title, choices, { text, placeholder, missing: 'You need to select' })
  // Finding the answer among `values` gives it the type V again. Anything that was not offered
  // comes out as undefined, so it can't reach `run` as a step or note type.
  return () => ask().then(answer => values.find(value => value === answer))
}

/**
 * `askingFor` takes the label of each offered step from here, so a step that can be chosen needs
 * an entry. `preparation` has none, as these labels are for moving on from it.
 */
const stepLabels = { progress: 'Launch Campaign', complete: 'Close Campaign', abandon: 'Abandon Campaign' }
/**
 * The keys are sent to `campaignReminder` as the type of note, while the words appear only in the
 * dialog.
 */
const noteLabels = { First: 'First Request Note', Remind: 'Reminder Note' }

/**
 * Both dialogs are built anew on each render, so the steps and notes on offer follow the current
 * status. In `preparation` the list of notes is empty and Send Note is refused with a hint to
 * change the status first; in `progress` it offers First and Remind.
 */
function Commands({ of }: Props) {
  const { _id, schoolId, status } = of
  const steps = openSteps(campaignSteps, status, campaigners)
  const notes: (keyof typeof noteLabels)[] = status === 'progress' ? ['First', 'Remind'] : []
  // The text under the choice of status. Before the launch it tells how many people are on the
  // target list, with a missing list counting as 0; in every other status it tells what abandoning
  // means for those already told.
  const asked =
    status === 'preparation'
      ? `Once launched, it is for ${counted(of.targetList?.length ?? 0, 'person', 'people')}.`
      : 'If you abandon it, whoever was told of it hears that it doesn’t hold any more.'
  const askStep = askingFor('Select status', 'Select status to change to', steps, stepLabels, asked)
  const askNote = askingFor('Select ', 'Select Message note type', notes, noteLabels)
  // The buttons for a new question and for the target group appear only in `preparation` and never
  // for a memo, which has no questions.
  return (
    <div class="flex flex-wrap gap-2">
      <ActionButton
        label="Change Status"
        icon={Workflow}
        ask={askStep}
        run={step => call('campLaunch', _id, step)}
        done={['Changed!', 'It has been changed.']}
        failed="You are not allowed - "
      />
      {of.campaignType !== 'memo' && status === 'preparation' && (
        <>
          <QuestionpCreate to={of} />
          <TargetGroup of={of} />
        </>
      )}
      <ActionButton
        label="Send Note"
        icon={Send}
        look="soft"
        refused={status === 'preparation' && 'Change Status to progress before sending mail'}
        toast={status === 'preparation'}
        ask={askNote}
        run={type => call('campaignReminder', schoolId, _id, type)}
        done={told => `Report Sent. ${told}`}
        failed="You are not allowed - "
      />
      <ActionButton
        label="Clone"
        icon={Copy}
        look="soft"
        ask={asking.sure(
          'Once Cloned you can do the changes to the campaign!',
          'Yes, clone it!',
          'Are you sure to Clone?',
        )}
        run={() => call('cloneCampaign', { school: schoolId, mid: _id })}
        toast
        done={['Info', 'Cloned. Check and update']}
        failed={['error', 'Ooops! ..met with an error ']}
      />
    </div>
  )
}

function Questions({ of }: Props) {
  const questions = questionsOf(of._id)
  // The text depends on the type, because an empty list is the normal state of a memo but an
  // unfinished one for other campaigns.
  if (!questions.length)
    return <NoData>{of.campaignType === 'memo' ? 'A memo needs no questions' : 'No questions yet'}</NoData>
  return questions.map(question => (
    <Card key={question._id}>
      <Question of={question} campaign={of} />
    </Card>
  ))
}

/**
 * Used in the Questions tab and in the Preview, so the edit and delete buttons show in both while
 * the campaign is in `preparation`. The key on `answerType` starts a fresh display when the type
 * of answer changes, so that input meant for the old type is dropped.
 */
const Question = ({ of, campaign }: { of: CampaignQuestion; campaign: CampaignMain }) => (
  <article aria-label={`Question ${of.questionCode}`}>
    <header class="mb-1 flex items-center">
      <span class="grow text-base-content/70 text-sm">
        {of.sequence} · {of.questionCode}
      </span>
      {campaign.status === 'preparation' && (
        <>
          <QuestionpOne of={of} />
          <DeleteButton {...deleting} run={() => Campaign.remove(of._id)} />
        </>
      )}
    </header>
    <QuestionpOneDisp key={of.answerType} of={of} />
  </article>
)

/**
 * Dates without a value are left out, and a memo shows no “Response by”, as nobody has to respond
 * to it. The walk through the questions appears only if `surveyQ` has entries, and its `atEnd`
 * merely returns a text instead of calling the server.
 */
const Preview = ({ of }: Props) => (
  <>
    <div class="card-box grid grid-cols-1 gap-2">
      <h2 class="text-center font-bold">{of.campaignDesc}</h2>
      {of.stDate && <p class="text-sm">Dated: {ldate(of.stDate)}</p>}
      {of.campaignType !== 'memo' && of.enDate && <p class="text-sm">Response by: {ldate(of.enDate)}</p>}
      <Html of={of.inviteMailBody} />
    </div>
    {!!of.surveyQ?.length && (
      <Walk of={of} title={of.campaignDesc} atEnd={() => 'Already at the end'}>
        {question => <Question of={question} campaign={of} />}
      </Walk>
    )}
  </>
)

function Report({ of: { _id, schoolId } }: Props) {
  // `patiently` is spread first, so the `kept` and `about` given here win over any values of its
  // own. The campaign's id is in `about` because the name 'creport' is the same for every
  // campaign.
  const report = useOpeningReport(() => call('creport', { school: schoolId, mid: _id }), {
    ...patiently,
    kept: 'creport',
    about: _id,
  })
  return (
    <ReportResult of={report} quiet>
      {markup => <Html of={markup} class="card-box" />}
    </ReportResult>
  )
}
