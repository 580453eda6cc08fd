import type { ComponentChildren, ComponentProps } from 'preact'
import type { Doc } from '../../../contract/collections.ts'
import { state } from '../../core/person/state.ts'
import type { Asked } from '../../core/service/answers.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { Page } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'
import { classAndChild } from './classes.ts'

interface Props<T> extends Pick<ComponentProps<typeof Page>, 'title' | 'icon' | 'wide'> {
  of: T | undefined
  /** Where an address may lead to an item of another class than the one in context. */
  classId?: string
  /** What brings all of it: a list has only as much as its card shows. */
  asked: Asked | Asked[]
  /** The address of the list that it is chosen from. A panel lies over its list, and needs none. */
  list?: string
  children: (item: T) => ComponentChildren
}

/** The frame of a page about one item of the class in context. Nothing that it holds is carried over to another item. */
export function ItemPage<T extends Doc>({ of, classId = state.class, asked, list, children, ...page }: Props<T>) {
  useSubscription('classesone', classId)
  const isHere = of && ![asked].flat().some(each => each.busy || each.error !== undefined)
  return (
    <Page key={of?._id} {...page} about={classAndChild(classId)}>
      {isHere ? (
        children(of)
      ) : (
        <Missing of={asked}>
          Nothing is chosen, or it is no longer there.
          {list && (
            <a class="btn btn-soft mx-auto mt-3 flex w-fit" href={list}>
              Choose from the list
            </a>
          )}
        </Missing>
      )}
    </Page>
  )
}
