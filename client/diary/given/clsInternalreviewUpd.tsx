import { EditAppraisal } from './AppraisalForms.tsx'

const fields = ['observationDate', 'status', 'description', 'rating', 'attachFiles', 'shareReview'] as const

export default () => <EditAppraisal title="Edit Review" form={() => ({ fields })} />
