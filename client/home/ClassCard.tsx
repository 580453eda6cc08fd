/*
 * Draws a card with the facts of one class and its picture. Lines passed in more follow the five
 * fixed ones, and children go below the whole. A picture that fails to load is handed to
 * orPlaceholder.
 */
import type { ComponentChildren } from 'preact'
import type { Classyear } from '../../contract/classes/classyear.ts'
import { headingOf } from '../core/school/classInContext.ts'
import { _ } from '../core/texts/index.ts'
import { Details, type Line } from '../kit/Details.tsx'
import { Card } from '../kit/Page.tsx'
import { orPlaceholder } from '../kit/Photo.tsx'
import { useClassPictures } from './classPictures.ts'

/** What a class, a group or a bus route is, with its picture. */
export function ClassCard({ of, more = [], children }: { of: Classyear; more?: Line[]; children?: ComponentChildren }) {
  // The hook takes a list, hence the array of one. It returns a lookup, which is asked further
  // down with the type and the badge id of the class.
  const pictureOf = useClassPictures([of])
  return (
    <Card title={headingOf(of)}>
      <div class="flex items-start justify-between gap-3">
        <Details
          of={[
            [_('clsHomeDetail_1', 'Id'), of._id],
            [_('clsHomeDetail_2', 'Type'), of.typeOfClass],
            [_('clsHomeDetail_3', 'Description'), of.classDescription],
            [_('clsHomeDetail_4', 'Status'), of.status ? 'Active' : 'Not Active'],
            [_('clsHomeDetail_5', 'Year'), of.year],
            ...more,
          ]}
        />
        <img
          src={pictureOf(of.typeOfClass, of.classbadgeId)}
          alt=""
          onError={orPlaceholder}
          class="w-14 shrink-0 sm:w-20"
        />
      </div>
      {children}
    </Card>
  )
}
