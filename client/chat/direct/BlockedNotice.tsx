import type { PublicUser } from '#contract/people/session.ts';
import { ignoreFailure } from '#core/async.ts';
import { useBlocks } from '#core/people/blocks.ts';
import { Button } from '#ui/controls/Button.tsx';
import styles from './direct.module.css';

/** Stands where one would write. */
export const BlockedNotice = ({ person }: { readonly person: Pick<PublicUser, 'id' | 'displayName'> }) => (
  <div className={styles.blocked}>
    <p className="grow">
      You blocked {person.displayName}. You can read your old messages, but neither of you can send new ones
      or call.
    </p>
    <Button
      kind="warm"
      onClick={() => ignoreFailure(useBlocks.getState().unblock(person.id), 'the notice stays')}
    >
      Unblock
    </Button>
  </div>
);
