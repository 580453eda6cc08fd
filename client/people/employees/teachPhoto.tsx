/*
 * Shows the employee's present photo and stores a new one in picture_url through the Teacher
 * cache, leaving the other fields out of the update.
 */
import { state } from '../../core/person/state.ts'
import { Teacher } from '../../core/service/caches.ts'
import { PhotoPanel } from '../../kit/files/PhotoPanel.tsx'

/** The photo of the employee in context. */
export default function TeachPhoto() {
  const id = state.employee!
  const employee = Teacher.findOne(id)
  return (
    <PhotoPanel
      about={employee?.teacherName}
      directive="cameraLoad"
      now={employee?.picture_url?.src}
      keep={photo => Teacher.update(id, { set: { picture_url: photo } })}
    />
  )
}
