/*
 * Explains how one measure is taken, in words beside a picture. If the config has a place for
 * pictures, the guide's PNG is loaded from there; otherwise a drawn figure is shown with the
 * guide's tape over it. One trailing slash is dropped, so /pics and /pics/ both lead to
 * /pics/arm.png for a picture named arm.
 */
import { config } from '../../core/service/config.ts'
import type { Guide } from './guides.ts'

/**
 * The tape is a path in the figure's 300 by 300 coordinates and comes last, so that it lies on
 * top. The paragraphs serve as keys and must differ within a guide.
 */
export const HowToMeasure = ({ of: { how, picture, tape } }: { of: Guide }) => (
  <div class="flex items-center gap-4 max-sm:flex-col">
    <div class="grid grow gap-2 text-base">
      {how.map(paragraph => (
        <p key={paragraph}>{paragraph}</p>
      ))}
    </div>
    {config.measurePictures ? (
      <img src={`${config.measurePictures.replace(/\/$/, '')}/${picture}.png`} alt="" width={300} height={300} />
    ) : (
      <svg viewBox="0 0 300 300" class="size-75 shrink-0" fill="none" stroke-linecap="round" aria-hidden="true">
        <g class="stroke-base-300">
          <path d="M150 30v2" stroke-width="40" />
          <path d="M150 50v14M117 72L97 160M183 72l20 88" stroke-width="16" />
          <path d="M150 70v84" stroke-width="52" stroke-linecap="butt" />
          <path d="M120 72h60M136 154l-3 124M164 154l3 124" stroke-width="23" />
        </g>
        <path d={tape} class="stroke-primary" stroke-width="4" />
      </svg>
    )}
  </div>
)
