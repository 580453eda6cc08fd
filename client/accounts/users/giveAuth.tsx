/*
 * Looks up one account by its user name and lets its profile be changed in the same page. The
 * search stores the typed name in `looked`; the page reads it from there, subscribes with it and
 * takes the record from the `Users` cache. A found record opens the form, which saves through that
 * same cache; otherwise the empty state is shown with the subscription's own state in `asked`.
 */
import { UserCog } from 'lucide-preact'
import { SchemaUser } from '../../../contract/accounts/user.ts'
import { personal } from '../../core/person/state.ts'
import { Users } from '../../core/service/caches.ts'
import { useSubscription } from '../../core/service/subscriptions.ts'
import { RecordForm } from '../../kit/form/RecordForm.tsx'
import { Card, Page } from '../../kit/Page.tsx'
import { Missing } from '../../kit/states.tsx'
import { SearchForm } from '../SearchForm.tsx'

/**
 * Paths into the nested record, handed to the form beside the whole `user`. `as const` keeps them
 * as literal types instead of widening them to strings.
 */
const fields = [
  'profile.resetpwd',
  'profile.schoolID',
  'profile.userName',
  'profile.mobileNo',
  'profile.profile_pic_url',
  'profile.picture',
  'profile.location.loc',
  'profile.gdfdtpre',
  'profile.gdfdtpost',
] as const

/**
 * Held outside the component, so the name isn't lost when the page unmounts.
 */
const looked = personal<string | undefined>(undefined)

/** The operator looks up any account, and changes its profile. */
export default function GiveAuth() {
  const username = looked.value
  const asked = useSubscription('singleuserData', username)
  // Without a name the cache isn't asked at all, so no query with an undefined `username` can
  // match something.
  const user = username ? Users.findOne({ username }) : undefined
  return (
    <Page title="User ID Update" icon={UserCog}>
      <SearchForm
        label="userId..."
        submit="Select"
        text={username}
        onSearch={typed => {
          looked.value = typed
        }}
      />
      <p class="text-base-content/70 text-sm">An account of any school is found by its whole user name.</p>
      {user ? (
        <Card title={user.username}>
          <RecordForm
            schema={SchemaUser}
            fields={fields}
            record={user}
            save={(change, { _id }) => Users.update(_id, change)}
            submit="Send"
            done="Profile has been updated"
            failed="Some problem with Data entered or System "
          />
        </Card>
      ) : (
        <Missing of={asked}>No records found</Missing>
      )}
    </Page>
  )
}
