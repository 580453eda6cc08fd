/*
 * Gives the family an overview of the student's fee accounts, with one card for each and the
 * latest year first. A card shows what is outstanding, worked out by sumsOf just as at the desk,
 * and links to the page of that account, where the details are.
 */
import { ChevronRight, Wallet } from 'lucide-preact'
import { sumsOf } from '../../../contract/fees/account.ts'
import { feeOffice } from '../../../contract/fees/roles.ts'
import { formatAmount } from '../../../contract/money.ts'
import { state } from '../../core/person/state.ts'
import { StudentFee } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { _ } from '../../core/texts/index.ts'
import { Cards, RecordCard } from '../../kit/Cards.tsx'
import { StudentPage } from '../../kit/StudentPage.tsx'
import { pageOf } from '../payList.ts'

/** The fee accounts of the student in context, one for each year. */
export default function StdFee() {
  // Fills the cache that the cards read from, and is passed on to Cards as asked, so the list
  // knows how its loading stands.
  const asked = useSubscription('feedetails', state.student)
  // The student used for the search is the one StudentPage hands in, and keptFor names the role
  // and the explanation for keeping others out.
  return (
    <StudentPage
      title={_('stdFee_1', 'Fee')}
      icon={Wallet}
      keptFor={[feeOffice, 'A fee account is between the family and the fee office.']}
    >
      {student => (
        <Cards of={StudentFee.find({ studentKey: student._id }, { sort: { year: -1 } })} asked={asked}>
          {account => (
            <RecordCard
              title={`${_('stdFee_2', 'Fee Details for')} ${_('stdFee_3', 'Year')}:${account.year}`}
              actions={
                <a class="btn btn-ghost" href={pageOf(account)}>
                  Select <ChevronRight size={18} />
                </a>
              }
            >
              <p>
                {_('stdFee_4', 'Outstanding')}: <b class="text-lg">{formatAmount(sumsOf(account).outstanding)}</b>
              </p>
            </RecordCard>
          )}
        </Cards>
      )}
    </StudentPage>
  )
}
