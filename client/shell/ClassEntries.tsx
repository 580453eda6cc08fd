import { classMenu } from '../classes/index.ts'
import { barEntries } from '../kit/MenuPage.tsx'

/** What the person at this device finds in the menu of the class in context. */
export default function ClassEntries() {
  return classMenu().map((group, place) => (
    <ul key={place} class="border-base-300 not-first-of-type:border-t">
      {barEntries(group).map(([text, to]) => (
        <li key={text}>
          <a class="menu-entry" href={String(to)}>
            {text}
          </a>
        </li>
      ))}
    </ul>
  ))
}
