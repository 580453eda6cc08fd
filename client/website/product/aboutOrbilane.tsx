/*
 * Presents the product to schools on one long page, from the opening banner down to a carousel of
 * notices. The words come from words.ts as arrays of tuples, which the sections here unpack into
 * lists, cards and slides. Buttons lead either to the product's site, to a section further down or
 * to the panel for questions, depending on the button and on whether config.productInfoAddress is
 * set.
 */
import { Check } from 'lucide-preact'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { config } from '../../core/service/config.ts'
import { Button } from '../../kit/Button.tsx'
import { Carousel } from '../../kit/Carousel.tsx'
import { OutsideLink } from '../../kit/OutsideLink.tsx'
import { Section, showSection } from '../Section.tsx'
import { advantages, benefits, features, notices, reasons, slides, statements, steps } from './words.ts'

/**
 * Shared by the buttons that ask for a demo or put a question, so that they open the same panel.
 */
const askUs = () => slidePanel.showPanel('schoolreg')

/** The product, for a school that thinks of taking it. */
export default function AboutOrbilane() {
  // The order here is the order on the page. White sections alternate with ones that keep the
  // default background, so moving or adding a section may put two of a kind next to each other.
  return (
    <>
      <Opening />
      <About />
      <Steps />
      <Vision />
      <Features />
      <Reasons />
      <Carousel
        label="Notices"
        slides={notices.map(([title, text]) => <Notice key={title} title={title} text={text} />)}
      />
    </>
  )
}

/** Leads to the product's site. Where there is none, this page has to do. */
const MoreInfo = ({ label, otherwise }: { label: string; otherwise: () => void }) =>
  config.productInfoAddress ? (
    <OutsideLink class="btn" to={config.productInfoAddress}>
      {label}
    </OutsideLink>
  ) : (
    <button type="button" class="btn" onClick={otherwise}>
      {label}
    </button>
  )

/** The application as a phone shows it. */
const Phone = ({ picture, shows }: { picture: string; shows: string }) => (
  <img
    src={`/product/${picture}.webp`}
    alt={shows}
    width={360}
    height={640}
    loading="lazy"
    class="mx-auto w-56 rounded-3xl border-6 border-slate-800 bg-[url(/preloader.gif)] bg-base-100 bg-center bg-no-repeat shadow-xl"
  />
)

/**
 * Without a product site, "More Info" goes to the section with the id "about" on this same page.
 * Both buttons beside it open the panel for questions, whatever the configuration says.
 */
const Opening = () => (
  <header class="grid justify-items-center gap-4 bg-slate-800 px-7 py-14 text-center text-white md:py-24">
    <h1 class="font-bold text-5xl md:text-6xl">Orbilane</h1>
    <p class="grid font-bold text-xl md:text-2xl">
      <span>The whole school day in one place.</span>
      <span class="text-sky-200">In every family’s pocket.</span>
    </p>
    <p class="max-w-xl">
      A complete information management platform for schools. School, teacher, parent and student work together, and all
      know the same.
    </p>
    <div class="mt-2 flex flex-wrap justify-center gap-3">
      <MoreInfo label="More Info" otherwise={() => showSection('about')} />
      <Button class="border-white" onClick={askUs}>
        Request Demo
      </Button>
      <button type="button" class="btn" onClick={askUs}>
        Interested/Query?
      </button>
    </div>
  </header>
)

/**
 * The id must stay "about", because the opening's "More Info" button looks for the section by that
 * name.
 */
const About = () => (
  <Section id="about" title="ABOUT ORBILANE" background="white">
    <p class="mx-auto max-w-2xl text-center text-lg">
      Orbilane is an information management platform for schools and colleges, built around the phone. It is a web app
      and a phone app, and it comes as a service: we run it, you use it.
    </p>
    <ul class="mx-auto grid gap-x-12 gap-y-3 md:grid-cols-2">
      {advantages.map(advantage => (
        <li key={advantage} class="flex gap-2">
          <Check size={20} class="mt-0.5 shrink-0 text-primary" />
          {advantage}
        </li>
      ))}
    </ul>
  </Section>
)

/**
 * The numbers come from the position in the array: index 0 shows as 1, so the four steps read 1 to
 * 4. They stand two in a row on narrow screens and four in a row from the md width on.
 */
const Steps = () => (
  <Section title="Easy and quick to set up">
    <ol class="-mx-3 grid grid-cols-2 gap-3 md:mx-0 md:grid-cols-4">
      {steps.map(([title, text], index) => (
        <li key={title} class="card-box grid min-h-69 content-start justify-items-center gap-3 pt-8 text-center">
          <span class="grid size-14 place-items-center rounded-full bg-primary font-bold text-2xl text-primary-content">
            {index + 1}
          </span>
          <h3 class="font-semibold text-lg">{title}</h3>
          <p class="text-base-content/70 max-md:text-sm">{text}</p>
        </li>
      ))}
    </ol>
  </Section>
)

/**
 * Two equal columns from the md width on, and one below the other on narrower screens. Shared by
 * the sections that set words beside a picture.
 */
const halves = 'mx-auto grid w-full max-w-4xl items-center gap-8 md:grid-cols-2'

/**
 * The benefits come before the phone in the markup, so on a narrow screen the picture follows the
 * words.
 */
const Vision = () => (
  <Section title="Orbilane Vision" background="white">
    <p class="mx-auto max-w-2xl text-center text-xl italic">
      Everybody who cares for a child knows what the child needs today.
    </p>
    <p class="mx-auto max-w-2xl text-center">
      Children do better when home and school pull in the same direction. That takes no more meetings and no more paper,
      only the right news with the right person in good time.
    </p>
    <div class={`mt-6 ${halves}`}>
      <div class="grid gap-6">
        {benefits.map(([title, text]) => (
          <div key={title}>
            <h3 class="font-semibold text-lg">{title}</h3>
            <p class="text-base-content/70">{text}</p>
          </div>
        ))}
      </div>
      <Phone picture="home" shows="The home menu of a parent" />
    </div>
  </Section>
)

/**
 * Icon is capitalised because JSX takes a lowercase tag for an HTML element and not for a
 * component. The statements below the cards switch sides: at index 0 the text stands left of the
 * phone, at index 1 the remainder is 1 and md:order-last moves the text to the right. On narrow
 * screens the text stays above its picture.
 */
const Features = () => (
  <Section title="Orbilane Product Features">
    <ul class="mx-auto grid w-full max-w-4xl gap-3 md:grid-cols-2">
      {features.map(([Icon, title, text]) => (
        <li key={title} class="card-box flex items-center gap-3">
          <span class="tile-icon shrink-0">
            <Icon size={20} />
          </span>
          <div>
            <h3 class="font-semibold">{title}</h3>
            <p class="text-base-content/70 text-sm">{text}</p>
          </div>
        </li>
      ))}
    </ul>
    {statements.map(([picture, shows, title, text], index) => (
      <div key={title} class={`mt-8 ${halves}`}>
        <div class={index % 2 ? 'md:order-last' : ''}>
          <h3 class="font-bold text-2xl">{title}</h3>
          <hr class="my-4 w-16 border-primary border-t-3" />
          <p class="text-lg">{text}</p>
        </div>
        <Phone picture={picture} shows={shows} />
      </div>
    ))}
  </Section>
)

/**
 * The added grid-cols-1 gives the single column of narrow screens a minimum width of zero. Without
 * it the column could grow to the width of the carousel's content and push past the screen. From
 * the md width on, the two columns of halves take over.
 */
const Reasons = () => (
  <Section title="Why Orbilane" background="white">
    <div class={`grid-cols-1 ${halves}`}>
      <div class="card-box grid justify-items-start gap-5">
        <ul class="grid gap-3">
          {reasons.map(reason => (
            <li key={reason} class="border-primary border-l-3 pl-3">
              <q>{reason}</q>
            </li>
          ))}
        </ul>
        <Button onClick={askUs}>Interested/Query?</Button>
      </div>
      <div class="overflow-hidden rounded-box bg-slate-600">
        <Carousel
          label="Pictures of the app"
          slides={slides.map(([picture, shows]) => (
            <div key={picture} class="w-full pt-6 pb-10">
              <Phone picture={picture} shows={shows} />
            </div>
          ))}
        />
      </div>
    </div>
  </Section>
)

/**
 * One slide of the closing carousel. Its button falls back to the panel for questions where the
 * product has no site, while the one in the opening scrolls down the page instead.
 */
const Notice = ({ title, text }: { title: string; text: string }) => (
  <div class="grid w-full content-center justify-items-center gap-3 bg-slate-800 px-14 pt-10 pb-14 text-center text-white">
    <h2 class="font-bold text-xl md:text-2xl">{title}</h2>
    <p class="max-w-xl">{text}</p>
    <MoreInfo label="Find out more" otherwise={askUs} />
  </div>
)
