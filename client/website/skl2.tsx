/*
 * Lays out a school's public site by giving SchoolSite two functions, one for the card tiles above
 * and one for everything below. Both receive the same web record. The carousel and the galleries
 * appear only when the record has entries for them.
 */
import type { SklWebSlide } from '../../contract/website/webPage.ts'
import { _ } from '../core/texts/index.ts'
import { Carousel } from '../kit/Carousel.tsx'
import { Html } from '../kit/Html.tsx'
import { CardSections, CardTiles } from './Cards.tsx'
import { Picture, PictureGallery, VideoGallery } from './Galleries.tsx'
import { colourOnShade } from './looks.ts'
import { SchoolSite } from './SchoolSite.tsx'
import { Section } from './Section.tsx'

/** A school's whole public site, on one long page. */
export default function Skl2() {
  // The double negation matters: a bare length of 0 would be printed on the page as a "0", while
  // false renders nothing.
  return (
    <SchoolSite
      above={web => <CardTiles web={web} />}
      below={web => (
        <>
          {!!web.carousel?.slides?.length && (
            <Carousel
              label="Highlights"
              slides={web.carousel.slides.map((slide, index) => <Slide key={index} {...slide} />)}
            />
          )}
          <CardSections web={web} />
          {!!web.videog?.length && (
            <Section id="gal" title={_('skl2_7', 'School Video Gallery')} background={web.videogClr}>
              {web.videog.map((group, index) => (
                <VideoGallery key={index} of={group} />
              ))}
            </Section>
          )}
          {!!web.imageg?.length && (
            <Section title={_('skl2_9', 'School Image Gallery')} background={web.imagegClr}>
              {web.imageg.map((gallery, index) => (
                <PictureGallery key={index} of={gallery} height="h-50" />
              ))}
            </Section>
          )}
        </>
      )}
    />
  )
}

/**
 * The dark strip appears if the caption has a title or a content. It is 60% black, so a white
 * picture comes through as 255 × 0.4 = 102, the grey against which colourOnShade picks its ink.
 * With no colour given the text turns out white, at a contrast of about 5.7.
 */
const Slide = ({ image, caption }: SklWebSlide) => (
  <figure class="relative w-full">
    <Picture of={image} class="h-50 w-full min-[36rem]:h-125" />
    {(caption?.title || caption?.content) && (
      <figcaption class="absolute inset-x-0 bottom-0 bg-black/60 px-14 pt-2 pb-10 text-center">
        <h3 class="font-bold md:text-3xl" style={colourOnShade(caption.titleColor)}>
          <Html of={caption.title} />
        </h3>
        <div class="text-sm md:text-lg" style={colourOnShade(caption.contentColor)}>
          <Html of={caption.content} />
        </div>
      </figcaption>
    )}
  </figure>
)
