/*
 * Lays out buttons, badges, alerts and texts in each colour and manner, once on a card and once on
 * the bare page, to be compared by eye.
 */
import { applySchoolColour } from '../../client/shell/pageHead.ts'

/** Written out, since only the classes that stand in a file are built. */
const colours = [
  ['', '', '', 'text-base-content/60'],
  ['btn-neutral', 'badge-neutral', '', 'text-neutral'],
  ['btn-primary', 'badge-primary', '', 'text-primary'],
  ['btn-accent', 'badge-accent', '', 'text-accent'],
  ['btn-info', 'badge-info', 'alert-info', 'text-info'],
  ['btn-success', 'badge-success', 'alert-success', 'text-success'],
  ['btn-warning', 'badge-warning', 'alert-warning', 'text-warning'],
  ['btn-error', 'badge-error', 'alert-error', 'text-error'],
]

/**
 * Each row holds the classes for button, badge and alert in that order, as `colours` does; the
 * empty first row is the plain manner. Eight colours in three manners make 24 sets on each ground.
 */
const manners = [
  ['', '', ''],
  ['btn-soft', 'badge-soft', 'alert-soft'],
  ['btn-outline', 'badge-outline', 'alert-outline'],
]

/** Every colour of the theme in every manner, on a card and on the page. */
export default function Colours() {
  // `?school=` in the address tries a school's own colour; without it an empty text is passed.
  applySchoolColour({ sklNavClr: new URLSearchParams(location.search).get('school') ?? '' })
  return ['card-box', 'p-4'].map(ground => (
    <div key={ground} class={`grid gap-2 ${ground}`}>
      <span class="status status-error animate-pulse" />
      <p class="label">A label</p>
      <p class="tab">Another tab</p>
      {colours.map(([button, badge, alert, text]) => (
        <div key={text} class="flex flex-wrap items-center gap-2">
          {manners.map(([ofButton, ofBadge, ofAlert]) => (
            <>
              <span class={`btn ${button} ${ofButton}`}>Button</span>
              <span class={`badge ${badge} ${ofBadge}`}>Badge</span>
              <span class={`alert ${alert} ${ofAlert}`}>Alert</span>
            </>
          ))}
          <span class={text}>Text</span>
        </div>
      ))}
    </div>
  ))
}
