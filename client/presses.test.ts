import { readdirSync, readFileSync } from 'node:fs'
import { parseSync } from 'vite'
import { expect, test } from 'vitest'

interface Node {
  type?: string
  start: number
  end: number
  async?: boolean
  object?: { name?: string }
  property?: { name?: string }
  /** Of an attribute or a property. */
  name?: { name?: string }
  key?: { name?: string }
}

/** What a form does once its files have arrived. */
const afterFiles = ['stamp', 'precheck', 'refuse', 'save']

/** Where a function reads what the page is about although it has waited for something before. */
function readAfterWaiting(file: string) {
  const source = readFileSync(`client/${file}`, 'utf8')
  const found: string[] = []
  /** `work` is the function that waits, with the place from which on it has waited. */
  function walk(node: Node | Node[] | undefined, work: { waited: number } | undefined, isOfForm = false) {
    if (typeof node !== 'object' || !node) return
    if (Array.isArray(node)) return void node.map(each => walk(each, work, isOfForm))
    const { type = '', start, end, async, object, property, name, key } = node
    // The school stays, but for an operator.
    const isLater =
      type === 'MemberExpression' &&
      object?.name === 'state' &&
      !!work &&
      start > work.waited &&
      !(work.waited < 0 && property?.name === 'school')
    if (isLater) found.push(`${file}: ${source.slice(0, end).split('\n').at(-1)!.trim()}`)
    const isFunction = /Function/.test(type)
    const isPart = !isFunction || (!async && type.startsWith('Arrow'))
    const within = isFunction && isOfForm ? { waited: -1 } : isPart ? work : async && { waited: Infinity }
    const isGiven = /^(JSXAttribute|Property)$/.test(type) && afterFiles.includes((name ?? key)?.name ?? '')
    for (const part of Object.values(node))
      walk(part as Node, within || undefined, isGiven || (isOfForm && !isFunction))
    if (type === 'AwaitExpression' && work) work.waited = Math.min(work.waited, end)
  }
  if (/await|save/.test(source)) walk(parseSync(file, source).program as unknown as Node, undefined)
  return found
}

test('a press is about what the page showed when it was made: by the time of an answer, people may be on another one', () => {
  const files = readdirSync('client', { recursive: true }).map(String)
  expect(files.filter(file => /(?<!\.test)\.tsx?$/.test(file)).flatMap(readAfterWaiting)).toEqual([])
})
