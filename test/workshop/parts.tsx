/*
 * Puts the small shared parts on one page with fixed samples. Two of them report back through
 * signals: the tree writes the id it opened into an output, and the first slider keeps its own
 * position. The other parts get constants and store nothing here.
 */
import { useSignal } from '@preact/signals'
import { Carousel } from '../../client/kit/Carousel.tsx'
import { Card } from '../../client/kit/Page.tsx'
import { Slider } from '../../client/kit/Slider.tsx'
import { Stars } from '../../client/kit/Stars.tsx'
import { Ticker } from '../../client/kit/Ticker.tsx'
import { Tree } from '../../client/kit/Tree.tsx'

/**
 * The id stands only in the markup of the text, as data-id; the node has no field for it.
 */
const leaf = (id: string, name: string) => ({ text: `<span class="btntreedet" data-id="${id}">${name}</span>` })
const nodes = [
  {
    text: 'Mathematics',
    nodes: [{ text: 'Fractions', nodes: [leaf('f1', 'Halves'), leaf('f2', 'Thirds')] }, leaf('m1', 'Test')],
  },
  { text: 'Science', nodes: [leaf('s1', 'Plants <img src=x onerror=alert()>')] },
]
/**
 * Six entries, so the starting mood of 5 is the index of the last, NA. The second slider adds five
 * letters, which makes eleven, and its 10 is again the last index.
 */
const five = ['Excellent', 'Very good', 'Satisfactory', 'Poor', 'Very poor', 'NA']

/** Small parts that several screens share. */
export default function Parts() {
  const opened = useSignal('')
  const mood = useSignal(5)
  return (
    <>
      <Card title="List of Resources">
        <Tree nodes={nodes} onOpen={id => (opened.value = id)} />
        <output aria-label="Opened">{opened.value}</output>
      </Card>
      <Card title="Rating">
        <Stars of={3} />
      </Card>
      <Card>
        <Slider label="How was it?" ticks={five} value={mood.value} onValue={value => (mood.value = value)} />
        <Slider label="And in detail?" ticks={[...five, ...'abcde']} value={10} onValue={() => {}} />
      </Card>
      <Ticker of="<p>Small steps <b>every day</b>.</p><p>Be kind.</p>" />
      <Carousel
        label="School"
        slides={['/i1.png', '/class.png', '/bus.png'].map(picture => (
          <img
            key={picture}
            src={picture}
            alt={picture}
            style={{ height: '200px', width: '100%', objectFit: 'cover' }}
          />
        ))}
      />
    </>
  )
}
