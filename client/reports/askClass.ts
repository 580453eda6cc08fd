import { ask } from '../core/work/notices.ts'

/** Asks for one of these classes, given as labels by their ids. It works offline too, as the copy of the ID cards does. */
export async function askClass(labels: Record<string, string>) {
  const choices = Object.entries({ '': 'Select', ...labels }).map(([value, label]) => ({ value, label }))
  const answers = await ask({
    title: 'select class',
    inputs: [{ type: 'select', choices }],
    cancel: 'Cancel',
    refuse: ([chosen]) => (chosen ? undefined : 'You need to select class :)'),
  })
  return answers?.[0]
}
