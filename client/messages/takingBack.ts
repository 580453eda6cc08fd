import { meanings } from '../../contract/meant.ts'
import { asking } from '../core/work/actions.ts'

/** Before something is deleted that people have been told of. */
export const askingToTakeBack = (withIt = '') =>
  asking.meant('Are you sure?', meanings.message, {
    text: ['You will not be able to recover this!', withIt].filter(Boolean).join(' '),
    confirm: 'Yes, delete it!',
    danger: true,
  })
