import { AtSign } from 'lucide-react';
import { type FormEvent, useEffect, useState } from 'react';
import { useAction } from '#core/asking/useAction.ts';
import { askToBeFriends, useFriends } from '#core/people/friends.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import styles from './friends.module.css';
import { addFriendField } from './friendsPage.ts';

/** Asks somebody to be friends, by username. */
export function AddFriend() {
  const [name, setName] = useState('');
  const { busy, outcome, setOutcome, run } = useAction();
  const wanted = name.trim();
  const friendCount = useFriends().length;
  // A request that was accepted speaks for itself.
  // biome-ignore lint/correctness/useExhaustiveDependencies: at each change of their number
  useEffect(() => setOutcome(last => (last?.isError ? last : null)), [friendCount]);

  const send = (event: FormEvent) => {
    event.preventDefault();
    if (!wanted) return;
    const press = { deed: `Your friend request to ${wanted}`, otherwise: 'Could not send request.' };
    void run(press, async () => {
      await askToBeFriends(wanted);
      // What was typed meanwhile stays.
      setName(typed => (typed.trim() === wanted ? '' : typed));
      return `Request sent to ${wanted}.`;
    });
  };
  return (
    <>
      <form className={styles.add} onSubmit={send}>
        <Field
          ref={addFriendField}
          className="grow"
          icon={<AtSign />}
          aria-label="Friend's username"
          placeholder="Enter username"
          autoCapitalize="none"
          autoComplete="off"
          spellCheck={false}
          value={name}
          onChange={event => {
            setName(event.target.value);
            setOutcome(null);
          }}
        />
        <Button type="submit" disabled={!wanted} busy={busy && 'Send request'}>
          Send request
        </Button>
      </form>
      {outcome && <OutcomeLine {...outcome} />}
    </>
  );
}
