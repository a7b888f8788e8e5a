/*
 * Lets the user add a bot to servers or remove it, and choose store alerts where the bot offers
 * them. Whether a server has the bot is read from the `bot` prop and not kept here, so a row
 * changes once the parent passes updated data. Each server's alert section loads its own list and
 * has its own action state, which keeps its errors next to its checkboxes, while errors from
 * adding and removing appear at the end of the dialog.
 */
import { Check, X } from 'lucide-react';
import type { BotInfo, BotServer, StoreAlert } from '#contract/places/bots.ts';
import { useAction } from '#core/actions/useAction.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { api } from '#core/requests/api.ts';
import { getRefusalText } from '#core/requests/failure.ts';
import { addBot, removeBot } from '#core/servers/bots.ts';
import { NameBadge } from '#parts/profile/NameBadge.tsx';
import { ServerIcon } from '#parts/ServerIcon.tsx';
import { Button } from '#ui/controls/Button.tsx';
import { CheckBox } from '#ui/controls/CheckBox.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { Loaded } from '#ui/notices/Loaded.tsx';
import { Outcome } from '#ui/notices/Outcome.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { BotAvatar } from './BotAvatar.tsx';
import styles from './bots.module.css';
import { hasStoreAlerts } from './hasStoreAlerts.ts';

type BotServersModalProps = {
  bot: BotInfo;
  /**
   * Includes servers the user can't manage. Those are listed without a button, but their alerts
   * can still be chosen if the bot is there.
   */
  servers: readonly BotServer[];
  onClose(): void;
};

export function BotServersModal({ bot, servers, onClose }: BotServersModalProps) {
  const { isBusyWith, error, run } = useAction(getRefusalText);
  const isAdded = ({ id }: BotServer) => bot.inServerIds.includes(id);

  // The direction is decided at the press: a server in `inServerIds` loses the bot, any other gets
  // it. `changed` carries the server's ID, which `isBusyWith` is asked for below, so that only the
  // button of that row shows progress.
  const toggleServer = (server: BotServer) =>
    isAdded(server)
      ? run({ errorText: 'Could not remove the bot.', changed: server.id }, () =>
          removeBot(bot.id, server.id),
        )
      : run({ errorText: 'Could not add the bot to that server.', changed: server.id }, () =>
          addBot(bot.id, server.id),
        );

  return (
    <Dialog
      title={
        <span className={styles.title}>
          <BotAvatar bot={bot} />
          <span className="truncate">{bot.displayName}</span>
          <NameBadge text={bot.badgeText} color={bot.badgeColor} />
        </span>
      }
      onClose={onClose}
      end={
        <IconButton label="Close" onClick={onClose}>
          <X />
        </IconButton>
      }
    >
      <p>
        {hasStoreAlerts(bot)
          ? 'Manage servers and choose which store alerts you receive.'
          : 'Choose which servers use this bot.'}
      </p>
      {servers.length === 0 && <p>You haven't joined any servers yet.</p>}
      <ul>
        {servers.map(server => (
          <li key={server.id} className={styles.server}>
            <div className={styles.line}>
              <ServerIcon server={server} size={36} />
              <b className="grow truncate">{server.name}</b>
              {isAdded(server) && (
                <span className={styles.added}>
                  <Check className="icon-tiny" /> Added
                </span>
              )}
              {server.canManage && (
                <Button
                  size="small"
                  kind={isAdded(server) ? 'quiet' : 'warm'}
                  aria-label={isAdded(server) ? `Remove from ${server.name}` : `Add to ${server.name}`}
                  busy={isBusyWith(server.id) && '…'}
                  onClick={() => toggleServer(server)}
                >
                  {isAdded(server) ? 'Remove' : 'Add'}
                </Button>
              )}
            </div>
            {hasStoreAlerts(bot) && isAdded(server) && <StoreAlerts server={server} />}
          </li>
        ))}
      </ul>
      {error && <Outcome text={error} isError />}
    </Dialog>
  );
}

/**
 * Rendered only for servers that have the bot. Removing the bot unmounts the section, and adding
 * it again loads the alerts anew.
 */
function StoreAlerts({ server }: { server: BotServer }) {
  const { isBusyWith, error, run } = useAction(getRefusalText);
  const alerts = useLoaded(server.id, {
    load: () => api.botAlertRoles(server.id),
    getErrorText: () => 'Could not load the store alerts.',
  });
  const toggle = ({ source, subscribed }: StoreAlert) => {
    // Requests the opposite of the state last loaded. The list is reloaded after a failure as well
    // as a success, because the checkbox shows the loaded value and not the press. `finally`
    // passes a failure on, so `run` can still report it.
    const change = () => api.setBotAlertRole(server.id, source, !subscribed).finally(alerts.reload);
    // The alert's source is the busy key here, so one checkbox is disabled while the others stay
    // usable.
    return run({ errorText: 'Could not update store alerts.', changed: source }, change);
  };
  return (
    <section className={styles.alerts}>
      <h3>Store alerts</h3>
      <Loaded
        from={alerts}
        loading={<p>Loading alert roles…</p>}
        empty={<p>This server has no store alerts.</p>}
      >
        {stores =>
          stores.map(alert => {
            const { source, name, color, subscribed } = alert;
            // The visible label is only the alert's name, so this one says what a press will do
            // and where. An unsubscribed alert "Deals" in the server "Lobby" reads "Receive Deals
            // alerts in Lobby", and once subscribed it starts with "Stop receiving".
            const label = `${subscribed ? 'Stop receiving' : 'Receive'} ${name} alerts in ${server.name}`;
            return (
              <CheckBox
                key={source}
                label={
                  <span className={styles.alert} style={{ '--c': color ?? 'var(--accent)' }}>
                    {name}
                  </span>
                }
                aria-label={label}
                checked={subscribed}
                disabled={isBusyWith(source)}
                onChange={() => toggle(alert)}
              />
            );
          })
        }
      </Loaded>
      {error && <OutcomeLine isError text={error} />}
    </section>
  );
}
