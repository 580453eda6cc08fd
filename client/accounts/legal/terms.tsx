/*
 * Renders the terms of use as fixed text, in the same way as the privacy policy: LegalText frames
 * the page and adds the contact section below, and Points letters the lists. Nothing here records
 * that somebody has agreed; the page just shows the words. The privacy policy refers to this page
 * by its title, so a new title has to be carried over there.
 */
import { LegalText, Points } from './LegalText.tsx'

/** What people agree to when they make an account. */
export default function Terms() {
  // LegalText lays its children out in a grid with a gap, so paragraphs and lists stand as direct
  // children to be spaced evenly, and h2 is the level for which it brings a style. The {' '}
  // before the bold sentence keeps a space that JSX would drop at the line break. Entries serve as
  // their own keys in Points, so no two in one list may be equal. They are single-quoted strings,
  // in which the curly apostrophe of 'owner’s' needs no escape but a straight one would end the
  // string. The longest list has 16 entries and runs from a to p.
  return (
    <LegalText title="Terms of Use">
      <p>
        Please read these terms before you use Orbilane. You may use it only if you accept them.{' '}
        <b>By using the service you agree to these terms.</b>
      </p>
      <p>You may</p>
      <Points
        of={[
          'read what your school shows to you;',
          'write messages, requests and answers to your school;',
          'download and print what concerns you or your children;',
          'give files and pictures to your school where a page asks for them.',
        ]}
      />
      <p>The service is for your own dealings with your school, private or as its employee, and for nothing else.</p>
      <p>What you find here belongs to the school, to other people or to us. You must not</p>
      <Points
        of={[
          'publish it elsewhere without the owner’s permission;',
          'sell or rent it;',
          'change it and pass it off as the original;',
          'copy it by means of programs;',
          'remove names and notes that say whose it is.',
        ]}
      />
      <p>We may close parts of the service, or all of it, to anybody who does not keep to these terms.</p>
      <p>You must not</p>
      <Points
        of={[
          'use the service for anything that the law forbids;',
          'pretend to be somebody else;',
          'look for ways into accounts or records that are not yours;',
          'disturb the service or load it with needless work;',
          'bring in programs that do harm.',
        ]}
      />
      <p>You must not use what you learn here about people to approach them with offers or advertising.</p>
      <p>What you tell about yourself must be true, and you keep it up to date.</p>
      <p>
        An account is for one person, and your school decides whether it gets access. Do not share it. Tell your school
        at once if somebody else uses it. Keep your password to yourself: you answer for what happens because you did
        not.
      </p>
      <p>We and your school may</p>
      <Points of={['refuse, limit or close an account;', 'ask you to choose a new password before you go on.']} />
      <p>
        What you write, load or record here is your content. It stays yours. You allow your school and us to store it
        and to show it to those for whom it is meant, for as long as the school keeps it.
      </p>
      <p>Your content must not</p>
      <Points
        of={[
          'break the law;',
          'break a promise that you have made to somebody;',
          'insult or threaten anybody;',
          'bully or shame a child;',
          'despise people for their origin, faith, sex, age or a disability;',
          'show violence or nakedness;',
          'put anybody in danger;',
          'tell untruths about people;',
          'tell what was told in confidence;',
          'show people who do not want to be shown;',
          'give away addresses, numbers or passwords of others;',
          'belong to somebody who has not agreed;',
          'pretend to come from the school;',
          'advertise;',
          'ask for money, unless the school does;',
          'hold programs or links that do harm.',
        ]}
      />
      <p>We take care, but we cannot promise that</p>
      <Points
        of={[
          'the service is always there and free of faults;',
          'what schools and other people write is right;',
          'the service fits a purpose other than the one it is made for.',
        ]}
      />
      <p>We may change the service or end it. Your school hears of that in good time.</p>
      <p>As far as the law allows, we do not answer for losses that come from</p>
      <Points
        of={[
          'the service being out of reach;',
          'what schools and other people write or do;',
          'the use of an account by somebody else;',
          'the loss of content of which you have no copy.',
        ]}
      />
      <p>Whoever breaks these terms has to expect that we or the school</p>
      <Points
        of={[
          'send a warning;',
          'remove content;',
          'stop the account for a while;',
          'close it for good;',
          'keep the device from reaching the service;',
          'ask for the damage to be made good;',
          'tell the authorities.',
        ]}
      />
      <p>
        We may revise these terms. The new ones stand on this page and hold from the day on which they appear; by using
        the service after that day you accept them.
      </p>
      <h2>Links to other sites</h2>
      <p>Schools and other people put links to other sites into their texts. We do not check those sites.</p>
      <p>Their own terms hold there.</p>
    </LegalText>
  )
}
