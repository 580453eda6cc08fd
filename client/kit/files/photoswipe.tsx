import PhotoSwipe, { type SlideData } from 'photoswipe'
import { closedByBack } from '../../core/navigation/wayBack.ts'
import 'photoswipe/style.css'
import { render } from 'preact'
import { wholeAddress } from '../../core/navigation/links.ts'
import { kindOf, type Media } from './media.ts'
import { Video } from './Video.tsx'

const plays = ({ src }: Media) => ['site', 'video', 'sound'].includes(kindOf(src))

export function open(media: readonly Media[], first: number) {
  // Pressed twice while this code was on its way.
  if (document.querySelector('.pswp')) return
  const slides: SlideData[] = media.map(one =>
    plays(one) ? { type: 'html' } : { type: 'image', src: wholeAddress(one.src), alt: one.title ?? '' },
  )
  const lightbox = new PhotoSwipe({
    dataSource: slides,
    index: first,
    bgOpacity: 0.9,
    // What lies outside of an open dialog can't be reached.
    appendToEl: [...document.querySelectorAll<HTMLElement>('dialog:modal')].at(-1) ?? document.body,
    errorMsg: 'This picture can’t be shown.',
  })

  // The size of a picture is known only once it has been fetched.
  lightbox.on('gettingData', ({ data, index }) => {
    const slide = data as SlideData
    if (slide.type !== 'image' || slide.width) return
    const picture = new Image()
    picture.onload = picture.onerror = () => {
      Object.assign(slide, { width: picture.naturalWidth || 600, height: picture.naturalHeight || 400 })
      lightbox.refreshSlideContent(index)
    }
    picture.src = slide.src!
  })

  // A video plays only while it is the one in view.
  lightbox.on('contentActivate', ({ content }) => {
    const one = media[content.index]!
    if (!plays(one)) return
    render(
      <div class="grid h-full place-items-center p-4 sm:p-16">
        <div class="w-full max-w-5xl">
          <Video {...one} />
        </div>
      </div>,
      content.element!,
    )
  })
  lightbox.on('contentDeactivate', ({ content }) => {
    if (plays(media[content.index]!)) render(null, content.element!)
  })

  lightbox.on('uiRegister', () =>
    lightbox.ui!.registerElement({
      name: 'title',
      appendTo: 'root',
      onInit: element => {
        element.className = 'absolute inset-x-0 bottom-0 p-4 text-center text-sm text-white text-shadow-md'
        lightbox.on('change', () => {
          const { title = '' } = media[lightbox.currIndex]!
          element.textContent = title
          lightbox.element!.ariaLabel = title || 'Large view'
        })
      },
    }),
  )
  // A picture that is still opening can't be closed yet.
  const release = closedByBack(() => {
    lightbox.on('openingAnimationEnd', () => lightbox.close())
    lightbox.close()
  })
  lightbox.on('close', release)
  lightbox.init()
}
