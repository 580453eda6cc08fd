import type { ComponentChildren } from 'preact'
import { useEffect, useRef } from 'preact/hooks'
import type { SklWeb } from '../../contract/website/webPage.ts'
import { smallNameOf } from '../core/school/helpers.ts'
import { Html } from '../kit/Html.tsx'
import { coloursOnPicture, lengthOf, pictureOf, timeOf } from './looks.ts'

const shade = 'linear-gradient(transparent, rgb(0 0 0 / 0.3))'

/** The school's name and slogan on its main picture, as wide as the page. */
export const WideBanner = ({ web, ...rest }: Placed & { web: SklWeb }) => (
  <Banner
    {...rest}
    web={web}
    name={<Html class="p-2 font-bold text-5xl" of={web.sklNameLong} />}
    slogan={<Html class="p-2 text-2xl" of={web.sklSlogan} />}
    top={web.vHMainText}
    style={{ height: lengthOf(web.vHMainImg) ?? '60vh', backgroundImage: layers(web.sklMainImg) }}
  />
)

/** The same for phones, with a picture of its own. */
export const NarrowBanner = ({ web, pans, ...rest }: Placed & { web: SklWeb; pans?: boolean }) => (
  <Banner
    {...rest}
    web={web}
    name={<Html class="px-2 font-bold text-2xl" of={smallNameOf(web)} />}
    slogan={<Html class="px-2" of={web.sklSloganS} />}
    top={web.vHMobileText}
    pass={pans ? timeOf(web.animsec) : 0}
    style={{
      height: lengthOf(web.vHMobileImg) ?? '30vh',
      ...(pans
        ? { minHeight: 200, backgroundSize: 'auto', backgroundImage: pictureOf(web.sklMainImgS) }
        : { backgroundImage: layers(web.sklMainImgS) }),
    }}
  />
)

const layers = (address: string | undefined) => [shade, pictureOf(address)].filter(Boolean).join(', ')

interface Placed {
  /** At which widths it shows. */
  class: string
  /** Under the slogan. */
  children?: ComponentChildren
}

interface Props extends Placed {
  web: SklWeb
  name: ComponentChildren
  slogan: ComponentChildren
  /** Where the middle of the texts is. */
  top: string | undefined
  style: Record<string, string | number | undefined>
  /** How long the picture takes to pass from its top to its bottom, in milliseconds. */
  pass?: number
}

function Banner({ web, name, slogan, top, style, pass, class: more, children }: Props) {
  const picture = useRef<HTMLElement>(null)
  useEffect(() => {
    if (!pass || matchMedia('(prefers-reduced-motion: reduce)').matches) return
    const pan = picture.current!.animate(
      { backgroundPositionY: ['0%', '100%'] },
      { duration: pass, direction: 'alternate', iterations: Infinity },
    )
    return () => pan.cancel()
  }, [pass])
  return (
    <header ref={picture} class={`relative max-h-dvh overflow-hidden bg-(--bar) bg-cover ${more}`} style={style}>
      <div
        class="absolute left-1/2 w-max max-w-[calc(100%-4rem)] -translate-1/2 rounded-box px-3 py-2 text-center backdrop-blur-xs sm:px-6"
        style={{ top: lengthOf(top) ?? '70%', ...coloursOnPicture(web.sklNameClr, web.sklNameClrS) }}
      >
        <h1>{name}</h1>
        {slogan}
        {children}
      </div>
    </header>
  )
}
