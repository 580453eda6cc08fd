import { signal } from '@preact/signals'
import { options } from 'preact'

/** Whether the page is drawn for paper, where nothing scrolls: all that it holds has to stand there. */
export const onPaper = signal(false)

/** The browser prints what stands when its event is over, so nothing may wait for the next frame. */
function layOut(paper: boolean) {
  const { debounceRendering } = options
  options.debounceRendering = draw => draw()
  onPaper.value = paper
  document.documentElement.classList.toggle('on-paper', paper)
  options.debounceRendering = debounceRendering
}

/** In pixels. A table that can't be narrower is easier to read on paper that lies on its side. */
const mostUpright = 750

/** Says of each table how narrow it can be: paper.css makes those smaller that are still too wide for the paper. */
function measureTables() {
  const inFront = [...document.querySelectorAll('.side-panel.in-view, dialog:modal')].at(-1) ?? document
  const tables = [...inFront.querySelectorAll('table')]
  document.body.classList.add('measuring')
  const widths = tables.map(table => table.offsetWidth)
  document.body.classList.remove('measuring')
  document.documentElement.classList.toggle('sideways', Math.max(...widths) > mostUpright)
  tables.forEach((table, index) => {
    table.style.setProperty('--narrowest', `${widths[index]}px`)
  })
}

export function watchPrinting() {
  addEventListener('beforeprint', () => {
    layOut(true)
    measureTables()
  })
  addEventListener('afterprint', () => layOut(false))
}
