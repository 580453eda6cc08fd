/*
 * Renders the privacy policy as fixed text, without state or calls. LegalText supplies the
 * heading, the look of the h2 titles and a closing contact section, so whatever is added at the
 * end here still stands above that section. Points turns an array of strings into a list lettered
 * from a, which starts anew for each array.
 */
import { LegalText, Points } from './LegalText.tsx'

/** What becomes of the things that people tell. */
export default function Privacy() {
  // The sentence before a list has no full stop, because the entries finish it: they end in
  // semicolons and the last in a full stop, which has to move when the last entry changes. Letters
  // follow the order of the array, so 'keep strangers out.' is g, and an entry put in before it
  // makes it h. The statements about what is kept, shared or removed are plain strings that follow
  // no setting: when the service changes its ways, they have to be rewritten by hand.
  return (
    <LegalText title="Privacy Policy">
      <p>
        Orbilane carries what schools, teachers, parents and students have to tell each other. Much of it is about
        children.
      </p>
      <p>This page says what the service keeps about you, what for, and who gets to see it.</p>
      <h2>What we collect, and what for</h2>
      <p>The service keeps</p>
      <Points
        of={[
          'your user name, e-mail address and full name;',
          'your picture, your telephone number and the place of your home, if you give them;',
          'what your school records about you or your children, such as classes, attendance, results, fees and health;',
          'what you write, answer and load here.',
        ]}
      />
      <p>Ask people before you tell the service something about them.</p>
      <p>What you tell is yours, and we treat it with care.</p>
      <p>It is used to</p>
      <Points
        of={[
          'let you sign in;',
          'show you what concerns you;',
          'bring messages to those for whom they are meant;',
          'let the school do its work;',
          'answer your questions;',
          'find and mend faults;',
          'keep strangers out.',
        ]}
      />
      <p>Content that you publish is shown under the licence that the Terms of Use describe.</p>
      <p>We give nobody your data for advertising unless you have agreed.</p>
      <p>Others get to see your data only</p>
      <Points
        of={[
          'when they work for your school and need them there;',
          'when you have agreed;',
          'when they run a part of the service for us, such as the sending of mails or payments;',
          'when the law demands it;',
          'when somebody is in danger.',
        ]}
      />
      <p>Data are kept for no longer than the school needs them or the law demands.</p>
      <p>Passwords are stored in a form from which nobody can read them.</p>
      <p>The service shows each person only what that person’s role in the school allows.</p>
      <p>When you sign out, what the application kept on the device is removed.</p>
      <p>No service is perfectly safe, and we do not claim that ours is.</p>
      <p>Keep your password to yourself, and do not use it elsewhere.</p>
      <p>Sign out when you have used a device that others use too.</p>
      <p>Texts may hold links to other sites. What those collect is up to them.</p>
      <p>Read their privacy pages before you tell them anything.</p>
      <h2>Log data</h2>
      <p>
        Like every site, the service receives from your browser its kind, its network address and the time. No outside
        analytics service gets to know what you do here.
      </p>
      <h2>Changes to this policy</h2>
      <p>
        This policy holds from the day on which it appears on this page. We may change it, and tell of that by e-mail or
        here.
      </p>
    </LegalText>
  )
}
