export { CampaignAnswers, Campaigns, LapsedAnswers } from './campaign.ts'
export { HelpActions, HelpNotes, HelpRequests } from './help.ts'
export { CampaignQuestions } from './question.ts'
export { CheckIns } from './records.ts'
