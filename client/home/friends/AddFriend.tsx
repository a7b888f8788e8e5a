import { AtSign } from 'lucide-react';
import { type FormEvent, useState } from 'react';
import { useSocial } from '#core/messages/social.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import styles from './friends.module.css';
import { addFriendField } from './friendsPage.ts';

/** Asks somebody to be friends, by username. */
export function AddFriend() {
  const [name, setName] = useState('');
  const [isSending, setIsSending] = useState(false);
  const [result, setResult] = useState<{ readonly text: string; readonly isError: boolean } | null>(null);
  const wanted = name.trim();

  const send = async (event: FormEvent) => {
    event.preventDefault();
    if (!wanted || isSending) return;
    setIsSending(true);
    const problem = await useSocial.getState().sendRequest(wanted);
    setIsSending(false);
    setResult({ text: problem ?? `Request sent to ${wanted}.`, isError: problem !== null });
    // What was typed meanwhile stays.
    if (problem === null) setName(typed => (typed.trim() === wanted ? '' : typed));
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
            setResult(null);
          }}
        />
        <Button type="submit" disabled={!wanted} busy={isSending && 'Send request'}>
          Send request
        </Button>
      </form>
      {result && (
        <p
          className={`hint ${result.isError ? 'error' : ''} ${styles.result}`}
          role={result.isError ? 'alert' : 'status'}
        >
          {result.text}
        </p>
      )}
    </>
  );
}
