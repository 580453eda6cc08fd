/*
 * Gives three buttons that open forms on a school's event card: one edits its content and
 * pictures, one its main description, and one adds a picture to its gallery. The content form and
 * the picture choosers below it work on one shared draft, so a ticked picture lands beside the
 * typed fields. The first two save by updating the card under its _id, while the third inserts a
 * separate record that points back to the card through parentId.
 */
import { ImagePlus, Pencil, Text } from 'lucide-preact'
import {
  cardProblem,
  type EventCard,
  GalleryEntry,
  mostPictures,
  type picturesIn,
  SchlEventCard,
} from '../../../contract/planning/cards.ts'
import { aurl } from '../../core/school/helpers.ts'
import { ImageOther, SchoolOther } from '../../core/service/caches.ts'
import { type Draft, useDraft } from '../../kit/form/draft.ts'
import { FormButton } from '../../kit/form/FormDialog.tsx'

export type Pictures = ReturnType<typeof picturesIn>

/**
 * The values are the strings 'true' and 'false', not booleans. With as const, input keeps the
 * literal type 'radio' instead of widening to string.
 */
const eitherOr = (yes: string, no: string) =>
  ({
    input: 'radio',
    choices: [
      { value: 'true', label: yes },
      { value: 'false', label: no },
    ],
  }) as const

export function EditContent({ of, pictures }: { of: EventCard; pictures: Pictures }) {
  // The draft is made here because the form and PictureChoices both need it: cardImage and img_url
  // are not among the form's fields and are entered only through draft.enter.
  const draft = useDraft()
  // What cardProblem finds is reported first; a missing gallery description is refused only when
  // it finds nothing. EditWriteUp, which has no such field, asks cardProblem alone.
  return (
    <FormButton
      label="Edit Content"
      icon={Pencil}
      title="Edit School Event/OnBoarding to Share"
      wide
      stays
      schema={SchlEventCard}
      fields={['intRef', 'status', 'targetFor', 'showHide', 'sortOrder', 'cardTitle', 'cardDesc', 'imggalDesc']}
      looks={{
        status: eitherOr('Complete', 'WorkInProgress'),
        showHide: eitherOr('Show', 'Hide'),
      }}
      draft={draft}
      record={of}
      below={<PictureChoices draft={draft} pictures={pictures} />}
      refuse={card =>
        cardProblem(card) ?? (card.imggalDesc ? undefined : { imggalDesc: 'Image Gallery Description is missing' })
      }
      save={change => SchoolOther.update(of._id, change)}
    />
  )
}

function PictureChoices({ draft, pictures }: { draft: Draft; pictures: Pictures }) {
  // The single image uses the same chooser as the many, as a list of none or one. With a chosen,
  // ticking b gives [a, b] and at(-1) enters b; unticking a gives an empty list and at(-1) enters
  // undefined, which clears the image.
  const { cardImage, img_url = [] }: Partial<EventCard> = draft.values
  return (
    <>
      <PictureChoice
        label="Select one image"
        of={pictures}
        chosen={cardImage ? [cardImage] : []}
        onChoose={chosen => draft.enter('cardImage', chosen.at(-1))}
      />
      <PictureChoice
        label="Select Images"
        of={pictures}
        chosen={img_url}
        onChoose={chosen => draft.enter('img_url', chosen)}
      />
    </>
  )
}

interface ChoiceProps {
  label: string
  of: Pictures
  /** Addresses of the large copies. */
  chosen: string[]
  /**
   * Receives the whole new list, not just the picture that was clicked.
   */
  onChoose: (chosen: string[]) => void
}

const PictureChoice = ({ label, of, chosen, onChoose }: ChoiceProps) => (
  <fieldset class="field">
    <legend class="mb-1.5">{label}</legend>
    <div class="flex flex-wrap gap-2">
      {!of.length && <p class="text-base-content/70">Add pictures to the gallery first.</p>}
      {of.map(({ large, small, filename }) => {
        const isChosen = chosen.includes(large)
        // Once mostPictures are chosen the unticked boxes are disabled, but ticked ones stay
        // usable so that one can be given up for another. New ticks go to the end, so the list
        // keeps the order of choosing.
        return (
          <label key={large} class="relative cursor-pointer">
            <img src={aurl(small)} alt={filename} class="size-24 rounded-field object-cover" />
            <input
              type="checkbox"
              class="checkbox checkbox-primary absolute top-1 left-1 not-checked:bg-base-100"
              checked={isChosen}
              disabled={!isChosen && chosen.length >= mostPictures}
              onChange={() => onChoose(isChosen ? chosen.filter(each => each !== large) : [...chosen, large])}
            />
          </label>
        )
      })}
    </div>
  </fieldset>
)

export const EditWriteUp = ({ of }: { of: EventCard }) => (
  <FormButton
    label="Edit Main Description"
    icon={Text}
    look="soft"
    title="Edit School Event to Share"
    wide
    stays
    schema={SchlEventCard}
    fields={['mainDesc']}
    record={of}
    refuse={cardProblem}
    save={change => SchoolOther.update(of._id, change)}
  />
)

/**
 * The start values tie the new record to its card: Workbench finds the gallery by this same
 * parentId.
 */
export const AddPictures = ({ of }: { of: EventCard }) => (
  <FormButton
    label="Add to Image Gallery"
    icon={ImagePlus}
    look="soft"
    title="Add Image to Gallery"
    submit="Update"
    stays
    schema={GalleryEntry}
    start={{ schoolID: of.schoolID, parentId: of._id }}
    save={entry => ImageOther.insert(entry)}
  />
)
