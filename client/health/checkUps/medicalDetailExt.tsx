/*
 * Renders the form for a new check-up with `classMenu` switched on.
 */
import MedicalDetail from './medicalDetail.tsx'

export default function MedicalDetailExt() {
  return <MedicalDetail classMenu />
}
