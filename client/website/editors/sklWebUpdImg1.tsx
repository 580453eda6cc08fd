/*
 * Puts the insert form and the repository together on one screen.
 */
import { Rep } from '../../kit/files/Rep.tsx'
import { InsertForm } from './InsertForm.tsx'

export default function SklWebUpdImg1() {
  return (
    <>
      <InsertForm />
      <Rep />
    </>
  )
}
