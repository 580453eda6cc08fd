/*
 * Shows the shared homework list with `teaching` set and a link to the creation page as its
 * action.
 */
import { Plus } from 'lucide-preact'
import { _ } from '../core/texts/index.ts'
import { HomeWorkList } from './HomeWorkList.tsx'

export default function ClsHomeWorkList() {
  return (
    <HomeWorkList
      teaching
      actions={
        <a class="btn btn-primary" href="/clsHomeWorkCreate">
          <Plus size={18} /> {_('clsHomeWorkList_2', 'Add')}
        </a>
      }
    />
  )
}
