/*
 * Offers the forms that create a campaign, edit it and choose its classes. All three share one
 * schema and one check of the dates. Creating goes through a server call, whereas both forms for
 * an existing campaign write their changes through the Campaign cache.
 */
import { Pencil, Plus, Users } from 'lucide-preact'
import type { Change } from '../../../contract/change.ts'
import { classLabel } from '../../../contract/classes/names.ts'
import { CampaignForm, type CampaignMain, datesProblem } from '../../../contract/wellbeing/campaign.ts'
import { state } from '../../core/person/state.ts'
import { classChoices } from '../../core/school/classChoices.ts'
import { Campaign, Classyear } from '../../core/service/caches.ts'
import { account, call } from '../../core/service/connection.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { FormButton } from '../../kit/form/FormDialog.tsx'

/** Those that it names already can be taken out also when they have been closed. */
function useClassChoices({ msgClass = [] }: Partial<CampaignMain> = {}) {
  // The class choices are read from the cache, which this subscription fills for the account.
  useSubscription('classes1', account.value ?? undefined)
  // The $ne also matches classes without any status. For a new campaign msgClass is empty, so no
  // closed class is offered.
  const closed = Classyear.find({ _id: { $in: msgClass }, status: { $ne: true } })
  return [
    ...classChoices(
      of => `${[of.class1, of.section].filter(Boolean).join(' ')} - ${of.classDescription ?? ''}(${of.typeOfClass})`,
    ),
    ...closed.map(of => ({ value: of._id, label: `${classLabel(of)}, closed` })),
  ]
}

const form = {
  schema: CampaignForm,
  wide: true,
  // The dates are judged together, and the problem is filed under the end date.
  refuse: (campaign: CampaignForm) => ({ enDate: datesProblem(campaign) }),
  done: ['success', ' Posted'] as const,
  failed: 'Some problem with Data entered or System ',
}

const updating = {
  ...form,
  title: 'Update',
  look: 'soft',
  submit: 'Update Campaign',
  reset: '',
  // Receives just the change, and takes the id from the record that was opened.
  save: (change: Change<CampaignMain>, { _id }: CampaignMain) => Campaign.update(_id, change),
} as const

/**
 * The school is stamped on rather than asked for, and ansOnce starts switched on.
 */
export const AddCampaign = () => (
  <FormButton
    {...form}
    label="Add"
    icon={Plus}
    title="Create Campaign"
    stays
    start={{ ansOnce: true }}
    looks={{ msgClass: { choices: useClassChoices(), placeholder: 'Select One' } }}
    stamp={{ schoolId: state.school }}
    submit="Add Campaign"
    save={campaign => call('addCamp', campaign)}
  />
)

/**
 * The campaign is passed to useClassChoices so that its closed classes keep a label and can be
 * removed.
 */
export const EditCampaign = ({ of }: { of: CampaignMain }) => (
  <FormButton
    {...updating}
    label="Edit"
    icon={Pencil}
    record={of}
    looks={{ campaignType: { input: 'radio' }, msgClass: { choices: useClassChoices(of) }, target: { input: 'radio' } }}
  >
    {of.status === 'progress' && (
      <p class="text-base-content/70">To notify everybody of what you change, send the note again.</p>
    )}
  </FormButton>
)

/**
 * The same update as in EditCampaign, narrowed to the one field msgClass and shown as checks.
 */
export const TargetGroup = ({ of }: { of: CampaignMain }) => (
  <FormButton
    {...updating}
    label="Target Group"
    icon={Users}
    record={of}
    fields={['msgClass']}
    looks={{ msgClass: { input: 'checks', choices: useClassChoices(of) } }}
  />
)
