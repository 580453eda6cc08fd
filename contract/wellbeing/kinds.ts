export { Campaigns } from './campaign.ts'
export { CheckIns, HelpRequests } from './records.ts'
