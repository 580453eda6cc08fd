/*
 * Lists the addresses of the sheet pages, each with its screen, the roles that may open it and
 * what happens to others. Two addresses share the screen `inputs`: the one for the transport
 * office refuses others, while /inputdata/ sends them home.
 */
import { admin, management, staff } from '../../contract/access.ts'
import { transportOffice } from '../../contract/transport/roles.ts'
import { page, type Route } from '../core/navigation/route.ts'

/** Whoever loads sheets: each kind of sheet belongs to one of these offices. */
const loaders = ['finance', 'inventory', 'tailor', ...management] as const

export const routes: Route[] = [
  page('/inputdata/:record', { screen: 'inputs', who: loaders, otherwise: 'home' }),
  page('/inputdatacls/:record', { about: 'class', screen: 'inputsCls', who: staff, otherwise: 'home' }),
  page('/gpsinputdata/:record', { screen: 'inputs', who: transportOffice, otherwise: 'refused' }),
  page('/inputdatamarks', { screen: 'marks', who: admin, otherwise: 'home' }),
  page('/eventsL', { screen: 'eventsL', who: admin, otherwise: 'home' }),
]
