import { readdirSync, readFileSync } from 'node:fs'
import { parseSync } from 'vite'
import { expect, test } from 'vitest'

type Node = { type?: string; start: number; end: number; async?: boolean; object?: { name?: string } }

/** Where a function reads what the page is about although it has waited for something before. */
function readAfterWaiting(file: string) {
  const source = readFileSync(`client/${file}`, 'utf8')
  const found: string[] = []
  /** `work` is the function that waits, with the place from which on it has waited. */
  function walk(node: Node | Node[] | undefined, work: { waited: number } | undefined) {
    if (typeof node !== 'object' || !node) return
    if (Array.isArray(node)) return void node.map(each => walk(each, work))
    const { type = '', start, end, async, object } = node
    const isLater = type === 'MemberExpression' && object?.name === 'state' && !!work && start > work.waited
    if (isLater) found.push(`${file}: ${source.slice(0, end).split('\n').at(-1)!.trim()}`)
    const within = !/Function/.test(type) || (!async && type.startsWith('Arrow')) ? work : async && { waited: Infinity }
    for (const part of Object.values(node)) walk(part as Node, within || undefined)
    if (type === 'AwaitExpression' && work) work.waited = Math.min(work.waited, end)
  }
  if (source.includes('await')) walk(parseSync(file, source).program as unknown as Node, undefined)
  return found
}

test('a press is about what the page showed when it was made: by the time of an answer, people may be on another one', () => {
  const files = readdirSync('client', { recursive: true }).map(String)
  expect(files.filter(file => /(?<!\.test)\.tsx?$/.test(file)).flatMap(readAfterWaiting)).toEqual([])
})
