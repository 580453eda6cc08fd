/*
 * Shows the class resource list under its own heading.
 */
import { _ } from '../../core/texts/index.ts'
import ClassResource from './classResource.tsx'

export default function ClsResource() {
  return <ClassResource title={_('clsResource_1', 'Class Resources')} />
}
