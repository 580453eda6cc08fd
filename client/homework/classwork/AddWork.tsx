/*
 * Offers the button and form by which class work is created in the class in context. The author
 * fills in the listed fields, while school, class and status come from the stamp, and the result
 * goes straight into the Classwork collection.
 */
import { Plus } from 'lucide-preact'
import { ClassworkSchema, draft } from '../../../contract/homework/classwork.ts'
import { state } from '../../core/person/state.ts'
import { Classwork } from '../../core/service/caches.ts'
import { _ } from '../../core/texts/index.ts'
import { FormButton } from '../../kit/form/FormDialog.tsx'
import { subjectLook } from '../content/classes.ts'

/**
 * Shared with the forms for comments, responses and updates, so a change of wording here shows in
 * all of them.
 */
export const notSaved = 'Some problem with Data entered or System '

/** New class work for the class in context. It begins as its author's draft. */
export function AddWork() {
  // The stamp sets status to draft, so new work stays out of the student list, which asks for
  // active and closed work only, until its status is changed. School and class are read from state
  // when this renders.
  return (
    <FormButton
      label={_('clsWorklistStd_13', 'Add')}
      icon={Plus}
      title={_('clsWorklist_14', 'Create Flip Learn')}
      wide
      stays
      about={[state.class]}
      schema={ClassworkSchema}
      fields={[
        'workTitle',
        'subId',
        'lesson',
        'subtopic',
        'keywords',
        'gradeId',
        'workDesc',
        'imageLink',
        'fileURL',
        'workType',
        'submissionDate',
      ]}
      looks={{
        subId: subjectLook,
        gradeId: { missing: 'Please enter Grade Information' },
        lesson: { missing: 'Please enter Lesson Information' },
      }}
      stamp={{ schoolID: state.school, classID: state.class, status: draft }}
      save={work => Classwork.insert(work)}
      submit={_('clsWorklist_18', 'Add Flip Learn')}
      done={['success', 'Class work Posted']}
      failed={notSaved}
    />
  )
}
