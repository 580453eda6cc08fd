import { useSignal } from '@preact/signals'
import { Camera, GraduationCap, MapPin, Phone } from 'lucide-preact'
import type { StoredFile } from '../../contract/fields.ts'
import type { ContactSchema, Student as StudentRecord } from '../../contract/people/student.ts'
import { readPosition } from '../../contract/position.ts'
import { Student } from '../core/caches.ts'
import { aurl, lday } from '../core/helpers.ts'
import { toast } from '../core/notices.ts'
import { school } from '../core/session.ts'
import { slidePanel } from '../core/slidePanel.ts'
import { state } from '../core/state.ts'
import { useSubscription } from '../core/subscriptions.ts'
import { _ } from '../core/texts/index.ts'
import { Points } from '../kit/Badge.tsx'
import { Button } from '../kit/Button.tsx'
import { Details, Texts } from '../kit/Details.tsx'
import { showLarge } from '../kit/files/lightbox.ts'
import { MapView } from '../kit/map/MapView.tsx'
import { Card, Page } from '../kit/Page.tsx'
import { orPlaceholder, Photo } from '../kit/Photo.tsx'
import { Missing } from '../kit/states.tsx'
import { Table } from '../kit/Table.tsx'
import { Awards, pursuit } from './Achievements.tsx'
import { StudentActions } from './StudentActions.tsx'
import { Gallery, galleryFor } from './stdGallery.tsx'

/**
 * Asked anew at every call, because the role lives in shared state. It governs hidden classes,
 * taking photos and what StudentActions offers. Any role other than these two, or none at all,
 * counts as not staff.
 */
const isStaff = () => state.role === 'Teacher' || state.role === 'SchoolAdmin'

/** Telephone numbers and the like: whoever acts as a teacher sees them only where the school says so. */
const showsContacts = () => state.role !== 'Teacher' || !!school()?.optSklTeachNoInfo

/** All that the school knows of the student in context. */
export default function StdInfo() {
  useSubscription('sklweb', state.sklweb)
  useSubscription('imagesgallery', state.ssel)
  // Of the subscriptions here only this one's result is kept: Missing needs it for as long as no
  // record can be shown. All of them are called before any branch, so the order of hooks stays the
  // same in each render.
  const asked = useSubscription('studentone', state.ssel)
  // Reads the cache and sends no request. Without a record in the cache, the page falls back to
  // Missing.
  const student = Student.findOne(state.ssel)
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
 * Needs a record that is present, which StdInfo checks beforehand. StdInfo also keys it by the
 * student's _id, so a change of student mounts it afresh and the extra details are folded again.
 */
function Sections({ of }: { of: StudentRecord }) {
  // Shared between StudentActions, which flips it through onMore, and the card further down, which
  // is drawn only while it is true.
  const more = useSignal(false)
  const gallery = galleryFor(of._id)
  // Only badges that expire later than this moment remain. At noon, one that ran out at 11:59 is
  // dropped and one that ends at 12:01 stays; a badge without a date is dropped too, since
  // comparing undefined with a date gives false. The card is left out when nothing remains.
  const badges = (of.currBadges ?? []).filter(badge => badge.expDt > new Date())
  return (
    <>
      <Identity of={of} />
      <StudentActions
        of={of}
        isStaff={isStaff()}
        onMore={() => {
          // Pressing the same tile again hides the details, as the value is inverted and not just
          // set to true.
          more.value = !more.value
        }}
      />
      {more.value && <MoreDetails of={of} />}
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
      <Classes of={of} />
      <HomeLocation of={of} />
      <ParentsAndFamily of={of} />
    </>
  )
}

/**
 * The permission is checked on the press, not when the button is drawn, so everyone sees the
 * button and those who may not use it get a message.
 */
function takePhoto() {
  // Staff pass whatever the school's option says. For others the option must be set; while
  // school() gives nothing, they are turned down.
  if (isStaff() || school()?.optSklPhotoUpd) slidePanel.showPanel('stdPhoto')
  else toast.error('Error - Your school does not allow you to update the photos')
}

/**
 * Rows with a condition evaluate to false when it fails, so Details receives a mix of pairs and
 * false. The contact rows hang on showsContacts alone and say NA when the field is empty, so a row
 * that is absent means withheld, not unknown.
 */
const Identity = ({ of }: { of: StudentRecord }) => (
  <Card>
    <div class="flex flex-col gap-4 sm:flex-row-reverse sm:justify-between">
      <div class="flex items-center gap-3 sm:flex-col">
        <Photo of={of.picture} name={of.studentName ?? ''} class="size-24 rounded-box text-2xl sm:size-37" />
        <Button look="soft" onClick={takePhoto}>
          <Camera size={16} /> {_('stdInfo_24', 'Take photo')}
        </Button>
      </div>
      <div class="min-w-0">
        <h2 class="mb-3 font-semibold text-lg">
          {of.studentName} <Points of={of.points} />
        </h2>
        <Details
          of={[
            [_('stdInfo_1', 'Student Id'), of.studentID],
            showsContacts() && [_('stdInfo_9', 'Mail Id'), of.mailID || 'NA'],
            showsContacts() && [_('stdInfo_10', 'Mobile No'), of.studentMobileNo || 'NA'],
            [_('stdInfo_58', 'Special Needs'), of.splAbled ? 'Yes' : 'No'],
            [_('stdInfo_23', 'Allergy Details'), of.allergies || 'No'],
          ]}
        />
      </div>
    </div>
  </Card>
)

/**
 * Two kinds of rows stand here. Those with a fallback are there for every student and say NA or No
 * when nothing is recorded; those beginning with !! disappear when their field is empty. Some hang
 * on another field: the certificate number appears only with a caste, and sibling details only
 * when siblingSchool is set. Old classes are joined into one text, so 5A in 2020 and 6B in 2021
 * give "5A(2020),6B(2021)"; an empty list gives an empty text and therefore NA.
 */
const MoreDetails = ({ of }: { of: StudentRecord }) => (
  <Card>
    <Details
      of={[
        [_('stdInfo_2', 'Admission No'), of.admissionNo || 'NA'],
        [_('stdInfo_59', 'Date of Joining'), lday(of.doj) || 'NA'],
        [_('stdInfo_3', 'Aadhaar Id'), of.aadharID || 'NA'],
        [_('stdInfo_4', 'Alternate Id/EMIS'), of.emisNo || 'NA'],
        !!of.otherID && [_('stdInfo_5', 'Other Id'), of.otherID],
        [_('stdInfo_6', 'Status'), of.status ? 'Active' : 'Not Active'],
        [_('stdInfo_7', 'Gender'), of.gender || 'NA'],
        [_('stdInfo_8', 'Date of birth'), lday(of.dob) || 'NA'],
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
        [_('stdInfo_21', 'Siblings in School'), of.siblingSchool ? 'Yes' : 'No'],
        !!of.siblingSchool && [_('stdInfo_22', 'Sibling Details'), of.siblingDetails || 'NA'],
        ['Parent is employee', of.parentIsEmployee ? 'Yes' : 'No'],
        !!of.parentIsEmployee && ['Parent details', of.parentIsEmployeeDetails || 'NA'],
        ['Old Class', of.oldClasses?.map(({ cls, year }) => `${cls}(${year})`).join(',') || 'NA'],
      ]}
    />
  </Card>
)

/**
 * Only the address has a fallback here; the other texts are handed on as they are, even undefined.
 * The fields on sports and on extra-curricular activities go through pursuit in the same order:
 * taking part, training, membership.
 */
const AboutAndAddress = ({ of }: { of: StudentRecord }) => (
  <Card>
    <Texts
      of={[
        [_('stdInfo_33', 'About'), of.aboutYou],
        [_('stdInfo_34', 'Interest and Hobbies'), of.yourInterests],
        [_('stdInfo_53', 'Sports'), pursuit(of.sportsActParticipate, of.sportsTrain, of.sportsPartof)],
        [_('stdInfo_54', 'Achievements-Academic or Non-Academic outside of School'), of.otherAchievements],
        [
          _('stdInfo_55', 'Extra-Curricular activities'),
          pursuit(of.extraActParticipate, of.extraTrain, of.extraPartof),
        ],
        [_('stdInfo_56', 'Professional Body Association'), of.bodyAssociation],
        [_('stdInfo_35', 'Address'), of.address || 'NA'],
      ]}
    />
  </Card>
)

/**
 * Classes marked showHide are filtered out for everyone but staff, before the table sees them; a
 * family whose child has only such classes therefore reads the text for an empty table. The first
 * column joins what is known: "6A" with the description "Maths" gives "6A - Maths", and without a
 * description just "6A". The default list covers a record without currClasses.
 */
const Classes = ({ of: { studentName, currClasses = [] } }: { of: StudentRecord }) => (
  <Card title={`${_('stdInfo_36', 'Classes and Groups of')} ${studentName}`}>
    <Table
      rows={currClasses.filter(each => isStaff() || !each.showHide)}
      empty={_('stdInfo_43', 'Not associated with any class or group.')}
      columns={[
        [_('stdInfo_37', 'Group/Class'), each => [each.cls, each.classDescription].filter(Boolean).join(' - ')],
        [_('stdInfo_38', 'Year'), each => each.year],
        [_('stdInfo_39', 'Type'), each => each.type],
        [
          [_('stdInfo_40', 'Status'), _('stdInfo_41', 'of'), _('stdInfo_42', 'Class')].join(' '),
          each => (each.status ? 'Active' : 'InActive'),
        ],
      ]}
    />
  </Card>
)

function HomeLocation({ of: { loc } }: { of: StudentRecord }) {
  // Everything below goes by this parsed position and not by the raw loc. Without a usable one the
  // title asks for an update and no map is drawn, while the link for updating stays in both cases.
  const at = readPosition(loc)
  return (
    <Card title={at ? _('stdInfo_28', 'Your Location') : _('stdInfo_29', 'Location is missing ....Please update.')}>
      <div class="grid gap-3">
        {at && <MapView centre={at} zoom={15} marks={[{ at, look: { pin: '#c9372c' } }]} class="h-75" />}
        <a class="btn btn-soft justify-self-start" href="/stdInfoUpdLoc">
          <MapPin size={16} /> {_('stdInfo_30', 'Location Update')}
        </a>
      </div>
    </Card>
  )
}

/**
 * The defaults let a record without contacts or family pictures pass through the same code: the
 * parents' grid is then empty, and the family card shows its placeholder picture.
 */
function ParentsAndFamily({ of: { contact = [], familypicture_url: family = [] } }: { of: StudentRecord }) {
  // All pictures are one set to leaf through.
  const pictures = [
    ...contact.flatMap(each => titled(_('stdInfo_51', 'Parent Photo'), each.picture_url)),
    ...titled(_('stdInfo_52', 'Family Photo'), family),
  ]
  // Turns a pressed picture into its index in the joint list. With two parent photos and three
  // family photos, the first family photo opens at index 2. The search compares src and takes the
  // first match, so a file that occurs twice opens at its earlier place. Each picture with a
  // button must also be in the list, or findIndex gives -1.
  const show = (src: string) =>
    void showLarge(
      pictures,
      pictures.findIndex(each => each.src === src),
    )
  // Contacts are keyed by their place in the list, so the order of the array decides which Parent
  // is kept from one render to the next.
  return (
    <>
      <Card title={_('stdInfo_44', 'Parent Details')}>
        <div class="grid gap-5 sm:grid-cols-2">
          {contact.map((each, place) => (
            <Parent key={place} of={each} onShow={show} />
          ))}
        </div>
      </Card>
      <Card title={_('stdInfo_52', 'Family Photo')}>
        <Pictures of={family} title={_('stdInfo_52', 'Family Photo')} size="h-50 max-w-full" onShow={show} />
      </Card>
    </>
  )
}

/**
 * Keeps the order and the src untouched, which the search by src relies on. A missing list becomes
 * an empty one and adds nothing to the set.
 */
const titled = (title: string, files: readonly StoredFile[] = []) => files.map(({ src }) => ({ src, title }))

/**
 * Numbers need both a value and the viewer's right to see them, and there is no NA for a contact.
 * With no picture, or an empty list of them, Photo is drawn from the name alone; Pictures would
 * show its general placeholder instead.
 */
const Parent = ({ of, onShow }: { of: ContactSchema; onShow: (src: string) => void }) => (
  <section class="grid content-start gap-3" aria-label={of.name}>
    <Details
      of={[
        [_('stdInfo_45', 'Contact Name'), of.name],
        [_('stdInfo_46', 'Relationship'), of.relation],
        !!of.aboutParent && [_('stdInfo_57', 'About Parent'), of.aboutParent],
        !!of.mobileNo &&
          showsContacts() && [_('stdInfo_47', 'Mobile Number'), <Numbers key="mobile" of={of.mobileNo} />],
        !!of.phoneNo && showsContacts() && [_('stdInfo_48', 'Phone Number'), of.phoneNo],
        !!of.mailID && [_('stdInfo_49', 'Mail Id'), of.mailID],
        !!of.offAddress && [_('stdInfo_50', 'Office Address'), of.offAddress],
      ]}
    />
    {of.picture_url?.length ? (
      <Pictures of={of.picture_url} title={_('stdInfo_51', 'Parent Photo')} size="size-25" onShow={onShow} />
    ) : (
      <Photo of={undefined} name={of.name ?? ''} />
    )}
  </section>
)

/** Telephone numbers, separated by commas, each to be called. */
const Numbers = ({ of }: { of: string }) => (
  <>
    {of.split(',').map(number => (
      <a key={number} class="btn btn-soft mb-1" href={`tel:${number.replace(/\s/g, '')}`} aria-label={`Call ${number}`}>
        <Phone size={16} /> {number}
      </a>
    ))}
  </>
)

/**
 * What a row of thumbnails needs from its caller, for a parent as well as for the family.
 */
interface PicturesProps {
  /**
   * May be undefined, which is treated like an empty list.
   */
  of: readonly StoredFile[] | undefined
  /**
   * Serves as the alternative text of each picture, and with ": none yet" added for the
   * placeholder.
   */
  title: string
  /**
   * Class names for the real pictures only; the placeholder has a fixed size.
   */
  size: string
  /**
   * Gets the src as it is stored, not the address made by aurl, because the caller looks it up
   * among the stored ones.
   */
  onShow: (src: string) => void
}

/**
 * Each picture is a real button, so it can be reached with the keyboard. The src is the key, so it
 * should occur once in a list. A picture that fails to load is handed to orPlaceholder.
 */
const Pictures = ({ of = [], title, size, onShow }: PicturesProps) => (
  <div class="flex flex-wrap gap-2">
    {of.map(({ src }) => (
      <button key={src} type="button" onClick={() => onShow(src)}>
        <img src={aurl(src)} alt={title} class={`rounded-field object-cover ${size}`} onError={orPlaceholder} />
      </button>
    ))}
    {!of.length && <img src="/no-pic.jpg" alt={`${title}: none yet`} class="size-25 rounded-field" />}
  </div>
)
