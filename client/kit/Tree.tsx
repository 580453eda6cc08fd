/*
 * Draws nested nodes as lists. A node with inner nodes becomes a `details`, which the browser
 * opens and closes, with the component calling itself inside; a node without any becomes a button
 * that hands its id to `onOpen`.
 */
import { ChevronRight, FileText } from 'lucide-preact'
import type { TreeNode } from '../../contract/homework/content.ts'

const line =
  'flex min-h-10 w-full cursor-pointer items-center gap-2 rounded-field px-2 py-1 text-left hover:bg-base-200'

/** Folders within folders. The service writes each entry as markup, in which a leaf says what it opens. */
export const Tree = ({ nodes, onOpen }: { nodes: TreeNode[]; onOpen: (id: string) => void }) => (
  <ul>
    {nodes.map(({ text, nodes: inner = [] }, place) => {
      // Parsed into a document apart from the page: only the text and the id are taken out, and
      // the markup itself is never rendered.
      const { body } = new DOMParser().parseFromString(text, 'text/html')
      const name = body.textContent.trim()
      // Undefined when the markup names no id; a press on such a leaf does nothing.
      const id = body.querySelector<HTMLElement>('.btntreedet')?.dataset.id
      return (
        <li key={place}>
          {inner.length ? (
            <details>
              <summary class={line}>
                <ChevronRight size={18} class="shrink-0 transition-transform [[open]>summary>&]:rotate-90" />
                {name}
              </summary>
              <div class="pl-4">
                <Tree nodes={inner} onOpen={onOpen} />
              </div>
            </details>
          ) : (
            <button type="button" class={line} onClick={() => id && onOpen(id)}>
              <FileText size={18} class="shrink-0 text-primary" />
              {name}
            </button>
          )}
        </li>
      )
    })}
  </ul>
)
