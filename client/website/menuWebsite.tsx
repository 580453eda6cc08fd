import { linkTo } from '../core/navigation/addresses.ts'
import { state } from '../core/person/state.ts'
import { _ } from '../core/texts/index.ts'
import { entry, menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Website Management', 'Menu', () => [
  entry(
    [
      _('menuWebsite_1', 'School Main'),
      _('menuWebsite_1t', 'Define header, footer and main parameters for the School'),
    ],
    '/sklWebUpd1',
  ),
  entry(
    [_('menuWebsite_2', 'Main Description'), _('menuWebsite_2t', 'Define About us section for the school')],
    '/sklWebUpd11',
  ),
  entry(
    [
      _('menuWebsite_3', 'Thought and News of the day'),
      _('menuWebsite_3t', 'Enter Thought of the Day and News for the School'),
    ],
    '/sklWebUpd12',
  ),
  entry(
    [_('menuWebsite_4', 'Carousel'), _('menuWebsite_4t', 'Create Carousel for the School Onboarding/Website')],
    '/sklWebUpd2',
  ),
  entry(
    [
      _('menuWebsite_5', 'Manage Card 1'),
      _('menuWebsite_5t', 'Manage the Card 1 section of School Onboarding/Website'),
    ],
    '/sklWebUpdC1',
  ),
  entry(
    [
      _('menuWebsite_6', 'Manage Card 2'),
      _('menuWebsite_6t', 'Manage the Card 2 section of School Onboarding/Website'),
    ],
    '/sklWebUpdC2',
  ),
  entry(
    [
      _('menuWebsite_7', 'Manage Card 3'),
      _('menuWebsite_7t', 'Manage the Card 3 section of School Onboarding/Website'),
    ],
    '/sklWebUpdC3',
  ),
  entry(
    [
      _('menuWebsite_8', 'Manage Card 4'),
      _('menuWebsite_8t', 'Manage the Card 4 section of School Onboarding/Website'),
    ],
    '/sklWebUpdC4',
  ),
  entry(
    [_('menuWebsite_9', 'Video Gallery'), _('menuWebsite_9t', 'Manage video gallery for School Onboarding/Website')],
    '/sklWebUpdC5',
  ),
  entry(
    [_('menuWebsite_10', 'Image Gallery'), _('menuWebsite_10t', 'Manage image gallery for School Onboarding/Website')],
    '/sklWebUpdC6',
  ),
  entry(
    [_('menuWebsite_11', 'Footer'), _('menuWebsite_11t', 'Describe School Onboarding/Website footer')],
    '/sklWebUpd5',
  ),
  entry(
    [_('menuWebsite_12', 'Go to Onboarding Site'), _('menuWebsite_12t', 'Go to School Onboarding/Website')],
    linkTo('/a/:id', state.school!),
  ),
])
