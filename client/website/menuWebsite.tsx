/*
 * Builds the administrators' menu for editing the school's website, each entry being an id, an
 * address and a label. The list comes from a function, so state.school is read when the menu is
 * made and not when the module loads. Only the last entry needs it, as it leads to the school's
 * own site.
 */
import { linkTo } from '../core/navigation/addresses.ts'
import { state } from '../core/person/state.ts'
import { menuPage } from '../kit/MenuPage.tsx'

export default menuPage('Website Management', 'Menu', () => ({
  title: 'Website',
  entries: [
    ['menuWebsite_1', '/sklWebUpd1', 'School Main'],
    ['menuWebsite_2', '/sklWebUpd11', 'Main Description'],
    ['menuWebsite_3', '/sklWebUpd12', 'Thought/News of the day'],
    ['menuWebsite_4', '/sklWebUpd2', 'Carousel'],
    ['menuWebsite_5', '/sklWebUpdC1', 'Card 1'],
    ['menuWebsite_6', '/sklWebUpdC2', 'Card 2'],
    ['menuWebsite_7', '/sklWebUpdC3', 'Card 3'],
    ['menuWebsite_8', '/sklWebUpdC4', 'Card 4'],
    ['menuWebsite_9', '/sklWebUpdC5', 'Video Gallery'],
    ['menuWebsite_10', '/sklWebUpdC6', 'Image Gallery'],
    ['menuWebsite_11', '/sklWebUpd5', 'Footer'],
    ['menuWebsite_12', linkTo('/a/:id', state.school!), 'Go to Site'],
  ],
}))
