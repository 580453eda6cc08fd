/*
 * Shows the full record of the student in context, once it has arrived without an error. StdInfo
 * holds the subscriptions and gives the record to Sections, which lays out the cards and keeps the
 * one piece of local state, whether the further details are open. The cards defined here draw from
 * the record they are given and change nothing themselves: the photo opens a side panel and the
 * location links to another page.
 */
import { useSignal } from '@preact/signals'
import { Camera, GraduationCap, MapPin } from 'lucide-preact'
import { datedNames } from '../../../contract/classes/years.ts'
import { formatDay } from '../../../contract/days.ts'
import { studentCalled } from '../../../contract/people/names.ts'
import type { Student as StudentRecord } from '../../../contract/people/student.ts'
import { readPosition } from '../../../contract/position.ts'
import { withheld, yesOrNo } from '../../../contract/words.ts'
import { slidePanel } from '../../core/navigation/slidePanel.ts'
import { isStaff } from '../../core/person/acting.ts'
import { state } from '../../core/person/state.ts'
import { shows } from '../../core/school/features.ts'
import { Student } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { toast } from '../../core/work/notices.ts'
import { Points } from '../../kit/Badge.tsx'
import { Button } from '../../kit/Button.tsx'
import { Details, Texts } from '../../kit/Details.tsx'
import { MapView } from '../../kit/map/MapView.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Photo } from '../../kit/Photo.tsx'
import { Missing } from '../../kit/states.tsx'
import { Awards, activity, currentBadges } from '../Achievements.tsx'
import { Gallery, galleryFor } from '../galleries/Gallery.tsx'
import { needsIn, needsTold, showsContacts } from '../withheld.ts'
import { ParentsAndFamily, StudentClasses } from './Sections.tsx'
import { StudentActions } from './StudentActions.tsx'

/** All that the school knows of the student in context. */
export default function StdInfo() {
  // The answer isn't kept because the page doesn't wait for the gallery. Sections reads the
  // pictures through galleryFor and adds their card when there are some.
  useSubscription('imagesgallery', state.student)
  const asked = useSubscription('studentone', state.student)
  // A list may have brought a part of the record, whose gaps would read as "No".
  const student = asked.ready && asked.error === undefined ? Student.findOne(state.student) : undefined
  // The key ties Sections to one student. When another comes into context Preact mounts it anew,
  // so the further details start closed instead of staying open from the student before.
  return (
    <Page title={_('stdInfo_0', 'Student Info')} icon={GraduationCap}>
      {student ? (
        <Sections key={student._id} of={student} />
      ) : (
        <Missing of={asked} rows={6}>
          You are not allowed to see this student details
        </Missing>
      )}
    </Page>
  )
}

/**
 * Serves as a ref, which Preact calls with the element on mounting and with null on unmounting,
 * hence the optional call. It must stay outside the component: an inline function would be a new
 * ref at each render, and the page would jump back to the details every time.
 */
const comeIntoView = (part: HTMLElement | null) => part?.scrollIntoView()

function Sections({ of }: { of: StudentRecord }) {
  const more = useSignal(false)
  const gallery = galleryFor(of._id)
  // The awards card is limited to what currentBadges returns, as its title says. With nothing
  // returned the card is left out, even if the record holds other badges.
  const badges = currentBadges(of.currBadges)
  return (
    <>
      <Identity of={of} />
      <StudentActions
        of={of}
        isStaff={isStaff()}
        onMore={() => {
          // The same button opens and closes the details. Opening mounts the block below, and that
          // mounting is what scrolls it into view.
          more.value = !more.value
        }}
      />
      {more.value && (
        <div ref={comeIntoView} class="scroll-mt-20">
          <MoreDetails of={of} />
        </div>
      )}
      {badges.length > 0 && (
        <Card title={`${_('stdInfo_31', 'Awards & Badges')} (${_('stdInfo_32', 'current ones')}..)`}>
          <Awards of={badges} on={_('stdBadges_4', 'on')} />
        </Card>
      )}
      {gallery.length > 0 && (
        <Card title={_('stdGallery_0', 'Gallery')}>
          <Gallery of={gallery} />
        </Card>
      )}
      <AboutAndAddress of={of} />
      <StudentClasses of={of} />
      <HomeLocation of={of} />
      <ParentsAndFamily of={of} />
    </>
  )
}

function takePhoto() {
  // Staff can open the panel at any school, others only where photoEditing is switched on. The
  // question is settled at the click, so the button is there for everyone and a refusal comes as a
  // message.
  if (isStaff() || shows('photoEditing')) slidePanel.showPanel('stdPhoto')
  else toast.error('Error - Your school does not allow you to update the photos')
}

function Identity({ of }: { of: StudentRecord }) {
  // Nothing returned here means that the needs are not for this viewer to know, which differs from
  // there being none. The row then reads withheld, while a result is put as yes or no from its
  // any.
  const needs = needsIn(of)
  // "NA" and withheld say different things: the first that the viewer may see the field and it is
  // empty, the second that the viewer may not see it. The permission is tested first, so a
  // withheld row doesn't tell whether anything is on record.
  return (
    <Card>
      <div class="flex flex-col gap-4 sm:flex-row-reverse sm:justify-between">
        <div class="flex items-center gap-3 sm:flex-col">
          <Photo of={of.picture} name={studentCalled(of)} class="size-24 rounded-box text-2xl sm:size-37" />
          <Button look="soft" onClick={takePhoto}>
            <Camera size={16} /> {_('stdInfo_24', 'Take photo')}
          </Button>
        </div>
        <div class="min-w-0">
          <h2 class="mb-3 font-semibold text-lg">
            {studentCalled(of)} <Points of={of.points} />
          </h2>
          <Details
            of={[
              [_('stdInfo_1', 'Student Id'), of.studentID],
              [_('stdInfo_9', 'Mail Id'), showsContacts(of._id) ? of.mailID || 'NA' : withheld],
              [_('stdInfo_10', 'Mobile No'), showsContacts(of._id) ? of.studentMobileNo || 'NA' : withheld],
              [_('stdInfo_58', 'Special Needs'), needs ? yesOrNo(needs.any) : withheld],
              [_('stdInfo_23', 'Allergy Details'), needsTold(of) || 'No'],
            ]}
          />
        </div>
      </div>
    </Card>
  )
}

/**
 * Rows come in two kinds. Those without a condition are there for every student and read "NA" when
 * empty, while those behind a double negation turn into false and drop out. Some hang on another
 * field: a caste without a certificate number gives two rows, the second with "NA", and no caste
 * gives neither. The sibling and employee details follow their yes or no in the same way.
 */
const MoreDetails = ({ of }: { of: StudentRecord }) => (
  <Card>
    <Details
      of={[
        [_('stdInfo_2', 'Admission No'), of.admissionNo || 'NA'],
        [_('stdInfo_59', 'Date of Joining'), formatDay(of.doj) || 'NA'],
        [_('stdInfo_3', 'Aadhaar Id'), of.aadharID || 'NA'],
        [_('stdInfo_4', 'Alternate Id/EMIS'), of.emisNo || 'NA'],
        !!of.otherID && [_('stdInfo_5', 'Other Id'), of.otherID],
        [_('stdInfo_6', 'Status'), of.status ? 'Active' : 'Not Active'],
        [_('stdInfo_7', 'Gender'), of.gender || 'NA'],
        [_('stdInfo_8', 'Date of birth'), formatDay(of.dob) || 'NA'],
        [_('stdInfo_11', 'Blood Group'), of.bg || 'NA'],
        !!of.com && [_('stdInfo_12', 'Community'), of.com],
        !!of.caste && [_('stdInfo_13', 'Caste'), of.caste],
        !!of.caste && [_('stdInfo_14', 'Caste Certificate No'), of.casteCertificateNo || 'NA'],
        !!of.rel && [_('stdInfo_15', 'Religion'), of.rel],
        [_('stdInfo_16', 'Nationality'), of.nat || 'NA'],
        [_('stdInfo_17', 'Mother Tongue'), of.mt || 'NA'],
        !!of.sType && [_('stdInfo_18', 'Student Type'), of.sType],
        [_('stdInfo_19', 'Mode of Transport'), of.modeTransport || 'NA'],
        [_('stdInfo_20', 'Transporter Contact'), of.transportContact || 'NA'],
        [_('stdInfo_21', 'Siblings in School'), yesOrNo(of.siblingSchool)],
        !!of.siblingSchool && [_('stdInfo_22', 'Sibling Details'), of.siblingDetails || 'NA'],
        ['Parent is employee', yesOrNo(of.parentIsEmployee)],
        !!of.parentIsEmployee && ['Parent details', of.parentIsEmployeeDetails || 'NA'],
        ['Old Class', datedNames(of.oldClasses) || 'NA'],
      ]}
    />
  </Card>
)

/**
 * Only the address gets "NA" when it is empty; the other texts go to Texts as they are. For sports
 * and for extra-curricular activities, activity makes one entry out of three fields, taken in the
 * same order both times.
 */
const AboutAndAddress = ({ of }: { of: StudentRecord }) => (
  <Card>
    <Texts
      of={[
        [_('stdInfo_33', 'About'), of.aboutYou],
        [_('stdInfo_34', 'Interest and Hobbies'), of.yourInterests],
        [_('stdInfo_53', 'Sports'), activity(of.sportsActParticipate, of.sportsTrain, of.sportsPartof)],
        [_('stdInfo_54', 'Achievements-Academic or Non-Academic outside of School'), of.otherAchievements],
        [
          _('stdInfo_55', 'Extra-Curricular activities'),
          activity(of.extraActParticipate, of.extraTrain, of.extraPartof),
        ],
        [_('stdInfo_56', 'Professional Body Association'), of.bodyAssociation],
        [_('stdInfo_35', 'Address'), of.address || 'NA'],
      ]}
    />
  </Card>
)

function HomeLocation({ of: { loc } }: { of: StudentRecord }) {
  // The map is drawn only from a position that readPosition could make out of the stored value.
  // Without one the title asks for an update, and the link stays in both cases, so a location can
  // be entered as well as corrected.
  const at = readPosition(loc)
  return (
    <Card title={at ? _('stdInfo_28', 'Your Location') : _('stdInfo_29', 'Location is missing ....Please update.')}>
      <div class="grid gap-3">
        {at && (
          <MapView
            centre={at}
            zoom={15}
            marks={[{ at, look: { picture: '/myposition.png', size: 20 } }]}
            class="h-75"
          />
        )}
        <a class="btn btn-soft justify-self-start" href="/stdInfoUpdLoc">
          <MapPin size={16} /> {_('stdInfo_30', 'Location Update')}
        </a>
      </div>
    </Card>
  )
}
