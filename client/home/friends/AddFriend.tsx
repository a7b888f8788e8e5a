/*
 * Renders the form that sends a friend request by username, with the outcome below it. Submitting
 * trims the name and hands the request to `run`, whose result decides whether the field is
 * emptied.
 */
import { AtSign } from 'lucide-react';
import { type FormEvent, useState } from 'react';
import { useAction } from '#core/actions/useAction.ts';
import { sendFriendRequest } from '#core/people/friends.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import styles from './friends.module.css';
import { addFriendField } from './friendsPage.ts';

export function AddFriend() {
  const [name, setName] = useState('');
  const { busy, outcome, setOutcome, run } = useAction();
  const add = async (event: FormEvent) => {
    event.preventDefault();
    const userName = name.trim();
    if (!userName) return;
    const isSent = await run({ errorText: 'Could not send request.' }, async () => {
      await sendFriendRequest(userName);
      return `Request sent to ${userName}.`;
    });
    // The field can be edited while the request runs, so it is emptied only if it still holds what
    // was submitted. If "sam" was sent and "samuel" has been typed since, "samuel" stays.
    if (isSent) setName(now => (now === name ? '' : now));
  };
  return (
    <>
      <form className={styles.add} onSubmit={add}>
        <Field
          ref={addFriendField}
          icon={<AtSign />}
          aria-label="Friend's username"
          placeholder="Enter username"
          autoCapitalize="none"
          autoComplete="off"
          spellCheck={false}
          value={name}
          onChange={event => {
            // An outcome belongs to the name that was sent, so it goes away as soon as the name is
            // edited.
            setName(event.target.value);
            setOutcome(null);
          }}
        />
        <Button type="submit" disabled={!name.trim()} busy={busy && 'Send request'}>
          Send request
        </Button>
      </form>
      {outcome && <OutcomeLine {...outcome} />}
    </>
  );
}
