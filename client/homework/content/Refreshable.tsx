/*
 * Shows an answer of the service in a box whose button has it made again. Until a run of anew has
 * given a value, the first answer is shown through Shown; from then on the newer value goes
 * straight to the same children function. Folders sets a tree into this frame.
 */
import { RefreshCw } from 'lucide-preact'
import type { ComponentChildren } from 'preact'
import type { TreeNode } from '../../../contract/homework/content.ts'
import type { Answered } from '../../core/service/answers.ts'
import { _ } from '../../core/texts/index.ts'
import { useReport } from '../../core/work/reports.ts'
import { FaceButton } from '../../kit/ActionButton.tsx'
import { NoData, Shown } from '../../kit/states.tsx'
import { Tree } from '../../kit/Tree.tsx'

interface Source<T> {
  /** As the service had it when the screen came, and how to have it made anew. */
  first: Answered<T>
  anew: () => Promise<T>
}

interface Props<T> extends Source<T> {
  title: string
  /** The button is only a picture. */
  bare?: boolean
  children: (value: T) => ComponentChildren
}

/** A view that the service makes, with the button that asks for it again. */
export function Refreshable<T>({ title, bare, first, anew, children }: Props<T>) {
  // The new value lives in this report and takes precedence over first, so later changes of first
  // no longer show. A result of undefined counts as none.
  const fresh = useReport(anew, {
    wait: ['Info!', 'Please wait processing may take time. Do not click again.'],
    done: ['Success!', 'Loaded'],
    // Whatever the error was, the reader gets this one text.
    failed: () => 'Problem in loading!',
  })
  return (
    <div class="card-box grid grid-cols-1 gap-3">
      <header class="flex items-center justify-between gap-2">
        <h2 class="font-semibold">{title}</h2>
        <FaceButton
          label={_('clsHomeWorkList_19', 'Refresh')}
          icon={RefreshCw}
          look="ghost"
          bare={bare}
          busy={fresh.busy}
          onClick={() => fresh.run()}
        />
      </header>
      {fresh.value === undefined ? <Shown of={first}>{children}</Shown> : children(fresh.value)}
    </div>
  )
}

interface FolderProps<T> extends Source<T> {
  nodesIn: (value: T) => TreeNode[]
  onOpen: (id: string) => void
}

/**
 * With nodes to show, nodesIn runs twice in a render, for the count and for the tree, so it has to
 * be cheap and free of side effects.
 */
export function Folders<T>({ nodesIn, onOpen, ...source }: FolderProps<T>) {
  return (
    <Refreshable title={_('clsHomeWorkList_15', 'List of Resources')} bare {...source}>
      {value => (nodesIn(value).length ? <Tree nodes={nodesIn(value)} onOpen={onOpen} /> : <NoData />)}
    </Refreshable>
  )
}
