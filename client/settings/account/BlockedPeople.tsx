import { useEffect } from 'react';
import { ignoreFailure } from '#core/async.ts';
import { useBlocks } from '#core/people/blocks.ts';
import { useMediaQuery } from '#core/widths.ts';
import { faceOf } from '#parts/face.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Loaded } from '#ui/notices/Loaded.tsx';
import { Avatar } from '#ui/people/Avatar.tsx';
import settings from '../settings.module.css';
import styles from './account.module.css';

export function BlockedPeople() {
  const { users, loaded, hasFailed, load, unblock } = useBlocks();
  const isTouched = useMediaQuery('(pointer: coarse)');
  useEffect(() => void load(), [load]);
  return (
    <section>
      <h3 className="heading">Blocked people</h3>
      <p className="hint">
        Blocked people can't message, call, buzz or friend-request you, and their messages in shared servers
        are folded away. They are not told. Block someone from their name's{' '}
        {isTouched ? 'long-press' : 'right-click'} menu.
      </p>
      <Loaded
        from={{
          data: loaded ? users : undefined,
          error: hasFailed ? 'Could not load whom you have blocked.' : '',
          reload: load,
        }}
        loading={
          <p className={settings.none} role="status">
            Loading…
          </p>
        }
        empty={<p className={settings.none}>You haven't blocked anyone.</p>}
      >
        {people => (
          <ul className={styles.blocked}>
            {people.map(person => (
              <li key={person.id}>
                <Avatar {...faceOf(person)} size={36} />
                <span className="grow">
                  <b className="truncate">{person.displayName}</b>
                  <small>@{person.userName}</small>
                </span>
                <Button
                  size="small"
                  aria-label={`Unblock ${person.displayName}`}
                  onClick={() => ignoreFailure(unblock(person.id), 'the row stays, and with it the button')}
                >
                  Unblock
                </Button>
              </li>
            ))}
          </ul>
        )}
      </Loaded>
    </section>
  );
}
