/*
 * Shows a school's public web page: banners, then the courses it announces, with its news beside
 * them. The page draws nothing until the school's web record is in the cache, so the course
 * subscription starts only once that record exists. Both banners are rendered, and the width
 * classes decide which of them is seen.
 */
import { isWithin, schoolDay } from '../../contract/days.ts'
import { state } from '../core/person/state.ts'
import { formatcls } from '../core/school/helpers.ts'
import { Classyear, SklWeb } from '../core/service/caches.ts'
import { useSubscription } from '../core/service/subscriptions.ts'
import { _ } from '../core/texts/index.ts'
import { Html } from '../kit/Html.tsx'
import { ScrollBox } from '../kit/ScrollBox.tsx'
import { Missing } from '../kit/states.tsx'
import { NarrowBanner, WideBanner } from './Banner.tsx'
import { NewsList } from './News.tsx'
import { Section, showSection } from './Section.tsx'

/** What a school offers beside its classes, for those who look for a course. */
export default function Sklmkt() {
  // The record is looked up by the current school, and everything below, the course list included,
  // depends on it.
  const web = SklWeb.findOne({ sklID: state.school })
  if (!web) return null
  return (
    <>
      <WideBanner web={web} class="max-md:hidden">
        <button type="button" class="min-h-10 px-4 text-lg underline" onClick={() => showSection('vision')}>
          {_('skl2_0', 'About Us')}
        </button>
      </WideBanner>
      <NarrowBanner web={web} class="md:hidden" />
      <Section id="vision" title="Programs and Courses Offered">
        <div class="grid gap-6 md:grid-cols-[3fr_1fr]">
          <Courses />
          <aside class="card-box">
            <ScrollBox label="News" class="max-h-92">
              <NewsList />
            </ScrollBox>
          </aside>
        </div>
      </Section>
    </>
  )
}

function Courses() {
  const asked = useSubscription('course', state.school)
  // Only the end of validity is handed to the day check, so a start date plays no part in whether
  // a course is listed.
  const courses = Classyear.find(
    { schoolID: state.school, status: true, publishWeb: true },
    { sort: { class1: 1 } },
  ).filter(({ validEnDt }) => isWithin(schoolDay(), undefined, validEnDt))
  // The subscription goes along, so that Missing can tell an answer still on its way from an empty
  // list.
  if (!courses.length) return <Missing of={asked}>No courses are announced at present.</Missing>
  return (
    <ul class="grid content-start gap-4 min-[36rem]:grid-cols-2">
      {courses.map(({ _id, classDescription, classDescriptionLong, whoShouldAttend }) => (
        <li key={_id} class="card-box">
          <h3 class="mb-1 font-semibold text-lg">{classDescription || formatcls(_id)}</h3>
          <Html of={classDescriptionLong} />
          <Html class="text-base-content/70 text-sm" of={whoShouldAttend} />
        </li>
      ))}
    </ul>
  )
}
