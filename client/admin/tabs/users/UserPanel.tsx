/*
 * Shows one account in a detail panel and lets an admin act on it. The account is loaded by its
 * id, and the loaded record feeds the tags, facts, action buttons, activity and recent events.
 * Each action button first asks for confirmation; a confirmed action goes to the server, then the
 * owner of the panel is told and the account is loaded again. Links to the event log leave through
 * go, with the scope already filled in.
 */
import type { AdminUserAction, AdminUserDetail } from '#contract/installation/adminRecords.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Tag } from '#ui/marks/Tag.tsx';
import { adminApi } from '../../adminApi.ts';
import type { AdminTarget, AuditScope } from '../../console/sections.ts';
import { type ConfirmRequest, useConfirm } from '../../parts/AskDialog.tsx';
import { DetailPanel, type Fact, Facts } from '../../parts/DetailPanel.tsx';
import { EventList } from '../../parts/EventList.tsx';
import { Face } from '../../parts/Face.tsx';
import panel from '../../parts/panel.module.css';
import type { AdminCall } from '../../session/adminSession.ts';
import { formatBytes, formatDateTime, formatRelative } from '../../words/formats.ts';
import { AccountActivity } from './AccountActivity.tsx';
import { PresenceTag } from './PresenceTag.tsx';

type UserPanelProps = {
  readonly id: string;
  /**
   * Hands the admin token to the request it is given, so the panel never stores the token itself.
   */
  readonly run: AdminCall;
  onClose(): void;
  /** Called when the account may have changed. */
  onChanged(): void;
  /**
   * Moves the console to another tab. The panel uses it to open the event log for an address or
   * for this account.
   */
  go(target: AdminTarget): void;
};

export function UserPanel({ id, run, onClose, onChanged, go }: UserPanelProps) {
  // The id is both the key of the load and the account that is requested, so the two have to stay
  // the same value.
  const account = useLoaded(id, { load: () => run(token => adminApi.adminUser(token, id)) });
  const { ask, dialog } = useConfirm();
  // The filter starts as `all`, so only the address or user in `of` narrows the log. Because `of`
  // is spread last, a filter in it would win, which is why its type leaves that field out.
  const showEvents = (of: Omit<AuditScope, 'filter'>) =>
    go({ tab: 'events', events: { filter: 'all', ...of } });
  // Sends an action for this account and refreshes both views whether it succeeded or not, because
  // a request that ends in an error may still have changed something. A failure still reaches the
  // caller, since finally passes it on.
  const act = (action: AdminUserAction, body?: { reason?: string; identityVerified?: true }) =>
    run(token => adminApi.adminUserAction(token, id, action, body)).finally(() => {
      onChanged();
      // Returning the reload makes the action's promise wait for it, so the action counts as
      // finished only once the reload has settled. If the reload itself rejected, that error would
      // replace the action's result.
      return account.reload();
    });
  return (
    <DetailPanel
      of="account"
      from={account}
      head={({ displayName, userName, avatarUrl }) => ({
        face: <Face name={displayName} url={avatarUrl} size={52} />,
        title: displayName,
        sub: `@${userName}`,
      })}
      onClose={onClose}
    >
      {user => (
        <>
          <p className={panel.tags}>
            <PresenceTag {...user} />
            <Tag size="large">{user.role}</Tag>
            <Tag size="large" kind={user.mfa ? 'ok' : 'warn'}>
              {user.mfa ? 'MFA on' : 'No MFA'}
            </Tag>
          </p>
          <Facts facts={getFacts(user)} />
          <Actions user={user} ask={ask} act={act} />
          <AccountActivity activity={user.activity} onIp={ip => showEvents({ ip })} />
          <h3 className="heading">
            Recent security events
            <Button
              kind="quiet"
              size="small"
              onClick={() => showEvents({ user: { id, name: user.userName } })}
            >
              Full history
            </Button>
          </h3>
          <EventList compact events={user.events} />
          {dialog}
        </>
      )}
    </DetailPanel>
  );
}

/**
 * Builds the fact rows in the order they are shown. A row that doesn't apply becomes false instead
 * of being left out, as with recovery codes when MFA is off, so whatever reads the list has to
 * accept false entries.
 */
function getFacts(user: AdminUserDetail): readonly Fact[] {
  const { email, emailVerified, mfaLockedUntil, uploads, servers } = user;
  // Starts with a space because it is added straight after the size: three files of 2 MB with one
  // flagged read `3 files, 2 MB (1 flagged)`. With none flagged it is empty and adds nothing.
  const flagged = uploads.flagged > 0 ? ` (${uploads.flagged} flagged)` : '';
  // Marks the servers the account owns, so the row reads like `Chess (owner), Music`. Without
  // servers the joined text is empty, and the row shows `None`.
  const serverNames = servers.map(({ name, owner }) => `${name}${owner ? ' (owner)' : ''}`);
  return [
    ['Email', email ? `${email}${emailVerified ? '' : ' (not verified)'}` : 'None'],
    ['Joined', formatDateTime(user.createdAt)],
    ['Last sign-in', formatDateTime(user.lastSignInAt)],
    ['Last active', formatRelative(user.lastActiveAt)],
    ['Signed-in devices', user.sessions],
    ['Trusted devices', user.trustedDevices],
    user.mfa && ['Recovery codes left', user.recoveryCodesLeft],
    mfaLockedUntil !== null && ['MFA locked until', formatDateTime(mfaLockedUntil)],
    ['Invited by', user.invitedBy ? `@${user.invitedBy}` : 'Unknown'],
    ['People they invited', user.invited],
    ['Reports about them', user.reportsAgainst],
    ['Uploads', `${uploads.files} files, ${formatBytes(uploads.bytes)}${flagged}`],
    ['Servers', serverNames.join(', ') || 'None'],
  ];
}

type ActionsProps = {
  readonly user: AdminUserDetail;
  /**
   * Asking changes nothing yet. The action is sent only by the run callback inside the request.
   */
  ask(request: ConfirmRequest): void;
  /**
   * Already bound to the account on show, so the buttons name an action but never an id.
   */
  act(
    action: AdminUserAction,
    body?: { readonly reason?: string; readonly identityVerified?: true },
  ): Promise<void>;
};

/**
 * Offers the actions that fit the account's current state. Bots and owners get a fixed text and no
 * buttons, and bots are checked first, so a bot with the Owner role gets the bot text. For the
 * others, the MFA reset appears only while MFA is on, and either enable or disable is offered,
 * never both.
 */
function Actions({ user, ask, act }: ActionsProps) {
  const { displayName, isBot, role, mfa, disabled } = user;
  if (isBot) return <p className={panel.fixed}>Built-in bots are managed from the Bots page.</p>;
  if (role === 'Owner')
    return <p className={panel.fixed}>Owner accounts can only be changed in the database.</p>;
  return (
    <div className={panel.actions}>
      <Button
        size="small"
        onClick={() =>
          ask({
            title: `Sign ${displayName} out everywhere?`,
            body: 'Every device is signed out at once, live connections close and trusted devices are forgotten. They can sign in again.',
            label: 'Sign out everywhere',
            run: () => act('sign-out'),
          })
        }
      >
        Sign out everywhere
      </Button>
      {mfa && (
        <Button
          size="small"
          onClick={() =>
            ask({
              title: `Reset MFA for ${displayName}?`,
              body: 'Their authenticator, recovery codes and trusted devices are removed and they are signed out. Only do this after checking who they are outside Quorvel.',
              label: 'Reset MFA',
              check: 'I checked who they are outside Quorvel',
              // The flag is a fixed true that rests on the `check` text in this same request, so
              // the two belong together: without the question, the request would claim something
              // nobody was asked.
              run: () => act('reset-mfa', { identityVerified: true }),
            })
          }
        >
          Reset MFA
        </Button>
      )}
      {disabled ? (
        <Button
          size="small"
          onClick={() =>
            ask({
              title: `Re-enable ${displayName}?`,
              body: 'They can sign in again. Sessions from before the disable stay ended.',
              label: 'Re-enable',
              reason: true,
              // Because the request sets `reason`, run takes the reason as its argument and passes
              // it on with the action.
              run: reason => act('enable', { reason }),
            })
          }
        >
          Re-enable account
        </Button>
      ) : (
        <Button
          kind="danger"
          size="small"
          onClick={() =>
            ask({
              title: `Disable ${displayName}?`,
              body: 'They are signed out everywhere at once and cannot sign in until you re-enable the account. Their messages stay.',
              label: 'Disable account',
              reason: true,
              // After a successful disable, act loads the account again, and the enable button
              // takes the place of this one.
              run: reason => act('disable', { reason }),
            })
          }
        >
          Disable account
        </Button>
      )}
    </div>
  );
}
