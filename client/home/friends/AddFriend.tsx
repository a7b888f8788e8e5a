import { AtSign } from 'lucide-react';
import { useAction } from '#core/actions/useAction.ts';
import { sendFriendRequest } from '#core/people/friends.ts';
import { useSendField } from '#parts/forms/useSendField.tsx';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import styles from './friends.module.css';
import { addFriendField } from './friendsPage.ts';

export function AddFriend() {
  const { outcome, setOutcome, run } = useAction();
  const name = useSendField(
    'friend to add',
    { text: '' },
    {
      run,
      press: ({ text }) => ({
        actionName: `Sending a friend request to ${text.trim()}`,
        errorText: 'Could not send request.',
      }),
      async send({ text }) {
        await sendFriendRequest(text);
        return `Request sent to ${text.trim()}.`;
      },
    },
  );
  return (
    <>
      <form className={styles.add} onSubmit={name.submit}>
        <Field
          ref={addFriendField}
          icon={<AtSign />}
          aria-label="Friend's username"
          placeholder="Enter username"
          autoCapitalize="none"
          autoComplete="off"
          spellCheck={false}
          hint={name.quote}
          value={name.fields.text}
          onChange={event => {
            name.edit({ text: event.target.value });
            setOutcome(null);
          }}
        />
        <Button
          type="submit"
          disabled={name.isEmpty && !name.isSending}
          busy={name.isSending && 'Send request'}
        >
          Send request
        </Button>
      </form>
      {outcome && <OutcomeLine {...outcome} />}
    </>
  );
}
