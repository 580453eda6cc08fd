/*
 * Lists message counts by month, day and type, from `repTabularSMSData`.
 */
import { call } from '../../core/service/connection.ts'
import { sms } from './columns.ts'
import { listPage } from './ListPage.tsx'

export default listPage('SMS/VoiceSMS List', sms, school => call('repTabularSMSData', school))
