/*
 * Shows the notice with one entry per waiting visitor, each with a button to deny and one to
 * approve. It keeps no state: answers go to `onAnswer` with the ID of the request, and the caller
 * decides which visitors stay in the list.
 */
import type { DenEntryRequest } from '#contract/places/dens.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Failure } from '#ui/notices/Failure.tsx';
import { Avatar } from '#ui/people/Avatar.tsx';
import styles from './atYourDoor.module.css';

type AtYourDoorProps = {
  /**
   * May be empty while an error is shown, in which case only the header and the error remain.
   */
  readonly waiting: readonly DenEntryRequest[];
  /** Why the user's last answer couldn't be sent. */
  readonly error: string;
  /**
   * Disables the buttons of all visitors, not just those of the one being answered.
   */
  readonly busy: boolean;
  /**
   * `allow` is false for "Deny" and true for "Approve visit".
   */
  onAnswer(requestId: DenEntryRequest['id'], allow: boolean): void;
  /**
   * Runs from the error notice, which is left out while `error` is empty.
   */
  onRetry(): Promise<void>;
};

/** Lists the visitors who ask to enter the user's den. */
export default function AtYourDoor({ waiting, error, busy, onAnswer, onRetry }: AtYourDoorProps) {
  return (
    <section className={`float ${styles.door}`} aria-label="Room entry requests" data-notice>
      <header>
        <i aria-hidden="true">🚪</i>
        <div>
          <h2 className="heading">Someone's at your room</h2>
          <small>Approval is for this visit only.</small>
        </div>
      </header>
      {error && <Failure text={error} onRetry={onRetry} />}
      <ul>
        {waiting.map(({ id, visitorName }) => (
          <li key={id}>
            <Avatar name={visitorName} size={36} />
            <p>
              <b>
                <bdi>{visitorName}</bdi>
              </b>{' '}
              wants to enter your room.
            </p>
            <Button disabled={busy} onClick={() => onAnswer(id, false)}>
              Deny
            </Button>
            <Button kind="warm" disabled={busy} onClick={() => onAnswer(id, true)}>
              Approve visit
            </Button>
          </li>
        ))}
      </ul>
    </section>
  );
}
