/*
 * Lists a server's people and bots separately, and removes a person after a question in their row.
 * The member list is sorted, then split by `isBot`. One `removing` ID and one action outcome serve
 * all rows, so at most one row asks at a time and a failure appears inside that row's question.
 * After a successful removal the question closes; after a failed one it stays open for another
 * try.
 */
import { useMemo, useState } from 'react';
import type { ServerMember } from '#contract/places/servers.ts';
import { useAction } from '#core/actions/useAction.ts';
import { compareNames } from '#core/people/person.ts';
import { api } from '#core/requests/api.ts';
import { reloadLists, useLoadedList } from '#core/servers/serverLists.ts';
import { useAuth } from '#core/session/auth.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Failure } from '#ui/notices/Failure.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { InPlace } from '../InPlace.tsx';
import { PeopleList } from './PeopleList.tsx';
import styles from './people.module.css';

export function MembersPage({ serverId }: { serverId: string }) {
  const { data: members = [], error, reload } = useLoadedList(serverId, 'members');
  // The user's own row gets no Remove button, and neither does the owner's.
  const ownId = useAuth(({ user }) => user?.id);
  const [removing, setRemoving] = useState<string | null>(null);
  const { busy: isBusy, outcome, setOutcome, run } = useAction();
  // `toSorted` returns a copy, which leaves the loaded list in its own order.
  const sorted = useMemo(() => members.toSorted(compareNames), [members]);
  const people = sorted.filter(({ isBot }) => !isBot);
  const bots = sorted.filter(({ isBot }) => isBot);

  // Opens the question for a member, or closes it for null. The outcome is cleared each time
  // because all rows share it: a failure for one person would otherwise appear in the question
  // about the next.
  const ask = (userId: string | null) => {
    setOutcome(null);
    setRemoving(userId);
  };
  const remove = async ({ id, displayName }: ServerMember) => {
    // `finally` reloads the members after a failed request too, so the list shows what the server
    // has now.
    const kick = () => api.kick(id, serverId).finally(() => reloadLists(serverId, 'members'));
    // On failure `removing` stays set, and the error replaces the text "Remove …?" in the open
    // question.
    if (await run({ errorText: `Could not remove ${displayName}.` }, kick)) ask(null);
  };
  // Cancelling does nothing while a removal runs. If the question closed early, a later failure
  // would have no row to appear in.
  return (
    <>
      <section>
        <h3 className="heading">Members · {people.length}</h3>
        <p className="hint">
          Remove someone from the server. They lose access immediately and are signed out.
        </p>
        {error && <Failure text={error} onRetry={reload} />}
        <PeopleList
          people={people}
          controls={person =>
            person.id !== ownId &&
            !person.isOwner && (
              <InPlace
                className={styles.controls}
                isAsking={removing === person.id}
                onCancel={() => !isBusy && ask(null)}
                question={
                  <>
                    {outcome ? <OutcomeLine {...outcome} /> : <span>Remove {person.displayName}?</span>}
                    <Button data-cancel size="small" kind="quiet" disabled={isBusy} onClick={() => ask(null)}>
                      Cancel
                    </Button>
                    <Button
                      size="small"
                      kind="danger"
                      busy={isBusy && 'Removing…'}
                      onClick={() => remove(person)}
                    >
                      Remove
                    </Button>
                  </>
                }
              >
                <Button
                  size="small"
                  aria-label={`Remove ${person.displayName}`}
                  disabled={isBusy}
                  onClick={() => ask(person.id)}
                >
                  Remove
                </Button>
              </InPlace>
            )
          }
        />
      </section>
      {bots.length > 0 && (
        <section>
          <h3 className="heading">Bots · {bots.length}</h3>
          <p className="hint">Bots added to this server. Manage them from the Bots page in your Home.</p>
          <PeopleList people={bots} />
        </section>
      )}
    </>
  );
}
