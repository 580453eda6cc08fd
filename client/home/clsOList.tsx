/*
 * Uses the same ClassFinder as the class list, but for the kind 'Other'.
 */
import { Shapes } from 'lucide-preact'
import { _ } from '../core/texts/index.ts'
import { ClassFinder } from './ClassFinder.tsx'

export default function ClsOList() {
  return (
    <ClassFinder title={_('clsOList_1', 'Other Groups')} icon={Shapes} kind="Other" placeholder="Search Groups here" />
  )
}
