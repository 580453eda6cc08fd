/*
 * Shows a single award note, leaving the work to NotePage.
 */
import { Award } from 'lucide-preact'
import { NotePage } from './NotePage.tsx'

export default () => <NotePage of="Reco" icon={Award} title="Award" />
