/*
 * Lists the people the user has blocked, each with a button to unblock them. The list comes from
 * the shared blocks store, which is reloaded on mounting and can be reloaded by Loaded, which also
 * gets the loading text, the empty text and the rows. Each row runs its own action, so a failure
 * belongs to that person alone.
 */
import { useEffect } from 'react';
import type { PublicUser } from '#contract/people/session.ts';
import { useAction } from '#core/actions/useAction.ts';
import { useMediaQuery } from '#core/page/widths.ts';
import { blocks, unblock as unblockPerson } from '#core/people/blocks.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Loaded } from '#ui/notices/Loaded.tsx';
import { PersonRow } from '../server/people/PersonRow.tsx';
import settings from '../settings.module.css';

export function BlockedPeople() {
  const { data, error } = blocks.store();
  // Only the wording of the hint depends on this: a coarse pointer gets long-press, any other
  // right-click.
  const isTouched = useMediaQuery('(pointer: coarse)');
  // void discards the result, because React would take a returned value for the cleanup function.
  useEffect(() => void blocks.reload(), []);
  return (
    <section>
      <h3 className="heading">Blocked people</h3>
      <p className="hint">
        Blocked people can't message, call, buzz or friend-request you, and their messages in shared servers
        are folded away. They are not told. Block someone from their name's{' '}
        {isTouched ? 'long-press' : 'right-click'} menu.
      </p>
      <Loaded
        from={{ data, error, reload: blocks.reload }}
        loading={
          <p className={settings.none} role="status">
            Loading…
          </p>
        }
        empty={<p className={settings.none}>You haven't blocked anyone.</p>}
      >
        {people => (
          <ul>
            {people.map(person => (
              <BlockedPerson key={person.id} person={person} />
            ))}
          </ul>
        )}
      </Loaded>
    </section>
  );
}

function BlockedPerson({ person }: { person: PublicUser }) {
  const { busy, outcome, run } = useAction();
  const unblock = () => run({ errorText: 'Could not unblock them.' }, () => unblockPerson(person.id));
  return (
    <PersonRow person={person} outcome={outcome}>
      <Button
        size="small"
        aria-label={`Unblock ${person.displayName}`}
        busy={busy && 'Unblock'}
        onClick={unblock}
      >
        Unblock
      </Button>
    </PersonRow>
  );
}
