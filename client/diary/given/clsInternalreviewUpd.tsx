/*
 * Edits a review with a fixed set of fields.
 */
import { type Chosen, EditAppraisal } from './AppraisalForms.tsx'

/**
 * Student and subject are missing here, unlike in the form for a new review.
 */
const fields = ['observationDate', 'status', 'description', 'rating', 'attachFiles', 'shareReview'] as const

export default ({ record }: Chosen) => <EditAppraisal record={record} title="Edit Review" form={() => ({ fields })} />
