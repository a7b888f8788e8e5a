/*
 * Lists sign-ups that are not finished yet, in two groups that each disappear when empty. The
 * buttons change nothing themselves: they pass a question to the parent's dialog, along with the
 * function to run once the admin agrees. Declining a request and cancelling a sign-up use the same
 * admin call with the entry's id, and only the wording differs. Approving has a call of its own
 * and is the one question marked as not dangerous.
 */
import type { AdminInvitesPage } from '#contract/installation/adminRecords.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Tag } from '#ui/marks/Tag.tsx';
import { adminApi } from '../../adminApi.ts';
import type { ConfirmRequest } from '../../parts/AskDialog.tsx';
import { Section } from '../../parts/Section.tsx';
import { formatRelative } from '../../words/formats.ts';
import styles from './invites.module.css';

/**
 * Only the requests and the pending sign-ups are read from the page. A display name is left out
 * when it equals the user name. The address tag counts the others from the same address, so a
 * count of 2 reads '2 more from' and a count of 0 shows no tag.
 */
type NewcomersProps = {
  readonly page: AdminInvitesPage;
  /**
   * Opens the parent's confirm dialog. The request must carry the function that change returns and
   * not a call already started, or the change would happen before the admin has agreed.
   */
  ask(request: ConfirmRequest): void;
  /** Returns a function that makes the change and reloads the lists. */
  change(call: (token: string) => Promise<unknown>): () => Promise<unknown>;
};

/** People who want to join. Some wait for the owner's approval, others still have to enter the code from their email. */
export const Newcomers = ({ page: { requests, pending }, ask, change }: NewcomersProps) => (
  <>
    {requests.length > 0 && (
      <Section title="Asking to join">
        <ul className={styles.newcomers}>
          {requests.map(({ id, userName, displayName, email, createdAt, sameAddress, ipAddress, note }) => (
            <li key={id}>
              <div className="grow">
                <p>
                  <b>@{userName}</b> {displayName !== userName && `(${displayName}) `}
                  {email} · {formatRelative(createdAt)}
                  {sameAddress > 0 && (
                    <>
                      {' · '}
                      <Tag size="large" kind="warn">
                        {sameAddress} more from {ipAddress}
                      </Tag>
                    </>
                  )}
                </p>
                {note && <p className={styles.note}>“{note}”</p>}
              </div>
              <Button
                onClick={() =>
                  ask({
                    title: `Let @${userName} in?`,
                    body: `This creates their account and emails ${email} that they can sign in.`,
                    label: 'Approve',
                    danger: false,
                    run: change(token => adminApi.adminApproveRequest(token, id)),
                  })
                }
              >
                Approve
              </Button>
              <Button
                kind="quiet"
                onClick={() =>
                  ask({
                    title: `Decline @${userName}'s request?`,
                    body: 'The request is deleted and no email is sent. They can ask again later.',
                    label: 'Decline',
                    run: change(token => adminApi.adminCancelSignup(token, id)),
                  })
                }
              >
                Decline
              </Button>
            </li>
          ))}
        </ul>
      </Section>
    )}
    {pending.length > 0 && (
      <Section title="Waiting for their email code">
        <ul className={styles.newcomers}>
          {pending.map(({ id, userName, email, invite, createdAt }) => (
            <li key={id}>
              <p className="grow">
                <b>@{userName}</b> {email} · invite <code>{invite}</code> · {formatRelative(createdAt)}
              </p>
              <Button
                kind="quiet"
                onClick={() =>
                  ask({
                    title: `Cancel @${userName}'s sign-up?`,
                    body: 'Their code stops working. They can sign up again while the invite is valid.',
                    label: 'Cancel sign-up',
                    run: change(token => adminApi.adminCancelSignup(token, id)),
                  })
                }
              >
                Cancel
              </Button>
            </li>
          ))}
        </ul>
      </Section>
    )}
  </>
);
