/*
 * Shows a student's latest appreciations, awards and reviews as three lists on one page. Each
 * Newest makes its own subscription, so the lists load independently. The summary button on the
 * first list covers all kinds.
 */
import { Award, FileText } from 'lucide-preact'
import { acting } from '../../core/person/acting.ts'
import { _ } from '../../core/texts/index.ts'
import { FaceButton } from '../../kit/ActionButton.tsx'
import { StudentPage } from '../../kit/StudentPage.tsx'
import { Newest } from './Newest.tsx'
import { openSummary } from './Summary.tsx'

/**
 * Each `by` has to fit its `msgType`. The summary is asked for with `rtype` '3', no class and the
 * acting role, or an empty string when there is none; the class roster, by contrast, sends no
 * role.
 */
export default function StdBadges() {
  return (
    <StudentPage title={_('stdBadges_0', 'Badges, Awards, Achievements')} icon={Award}>
      {({ _id: std }) => (
        <>
          <Newest
            msgType="Appreciation"
            by="studentotherApprA"
            title={_('stdBadges_2', 'Appreciation/Badges Given')}
            action={
              <FaceButton
                look="ghost"
                icon={FileText}
                label={_('stdBadges_3', 'Summary')}
                onClick={() => openSummary('stdApprSumm', { rtype: '3', std, cls: '', role: acting.value ?? '' })}
              />
            }
          />
          <Newest msgType="Reco" by="awardsStd" title={_('stdBadges_6', 'Awards/Certificates Given')} />
          <Newest msgType="InternalDiary" by="studentotherApprB" title={_('stdBadges_9', 'Reviews/Feedback Given')} />
        </>
      )}
    </StudentPage>
  )
}
