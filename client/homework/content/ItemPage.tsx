import type { ComponentChildren, ComponentProps } from 'preact'
import type { Doc } from '../../../contract/collections.ts'
import { state } from '../../core/person/state.ts'
import type { Asked } from '../../core/service/answers.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { Page } from '../../kit/Page.tsx'
import { NotThere } from '../../kit/states.tsx'
import { classAndChild } from './classes.ts'

interface Props<T> extends Pick<ComponentProps<typeof Page>, 'title' | 'icon' | 'wide'> {
  of: T | undefined
  /** Where an address may lead to an item of another class than the one in context. */
  classId?: string
  /** What brings all of it: a list has only as much as its card shows. */
  asked: Asked | Asked[]
  children: (item: T) => ComponentChildren
}

/** The frame of a page about one item of the class in context. Nothing that it holds is carried over to another item. */
export function ItemPage<T extends Doc>({ of, classId = state.class, asked, children, ...page }: Props<T>) {
  useSubscription('classesone', classId)
  const isHere = of && ![asked].flat().some(each => each.busy || each.error !== undefined)
  return (
    <Page key={of?._id} {...page} about={classAndChild(classId)}>
      {isHere ? children(of) : <NotThere of={asked} />}
    </Page>
  )
}
