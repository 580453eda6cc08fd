/*
 * Draws a rating as five stars to read, or as six radio buttons to choose from. A star is filled
 * when its number is no more than the rating, so 3.5 fills three. The chosen rating is held by the
 * caller.
 */
import { Star } from 'lucide-preact'
import type { InputProps } from './form/input.ts'

/**
 * `StarInput` puts 0 before these. An undefined `value` checks no button, while 0 checks the
 * first; neither fills a star.
 */
const ratings = [1, 2, 3, 4, 5]

/** A rating to read. Where there is none, or no star, nothing shows. */
export const Stars = ({ of }: { of: number | undefined }) =>
  of ? (
    <span class="inline-flex text-warning" role="img" aria-label={`${of} of 5 stars`}>
      {ratings.map(rating => (
        <Star key={rating} size={16} class={rating <= of ? 'fill-accent' : ''} />
      ))}
    </span>
  ) : null

/** A rating to give, from no star to five. */
export const StarInput = ({ id, value, onValue }: InputProps<number>) => (
  <div class="flex items-center">
    {[0, ...ratings].map(rating => (
      <label
        key={rating}
        class="relative grid size-10 place-items-center rounded-field text-warning has-focus-visible:outline-2"
      >
        <input
          type="radio"
          class="absolute inset-0 size-full cursor-pointer opacity-0"
          name={id}
          aria-label={`${rating} of 5 stars`}
          checked={value === rating}
          onChange={() => onValue(rating)}
        />
        {rating ? (
          <Star class={rating <= (value ?? 0) ? 'fill-accent' : ''} />
        ) : (
          <span class="text-base-content">0</span>
        )}
      </label>
    ))}
  </div>
)
