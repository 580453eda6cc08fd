/*
 * Leaves listing and searching to ClassFinder, narrowed to classes of kind 'Main'.
 */
import { School } from 'lucide-preact'
import { _ } from '../core/texts/index.ts'
import { ClassFinder } from './ClassFinder.tsx'

export default function ClsList() {
  return <ClassFinder title={_('clsList_1', 'Class List')} icon={School} kind="Main" placeholder="Search Class here" />
}
