import { Check, X } from 'lucide-react';
import { useEffect, useState } from 'react';
import type { BotInfo, BotServer, StoreAlert } from '#contract/places/bots.ts';
import { pressOnce } from '#core/presses.ts';
import { api } from '#core/requests/api.ts';
import { useBots } from '#core/servers/bots.ts';
import { NameBadge } from '#parts/profile/NameBadge.tsx';
import { ServerIcon } from '#parts/ServerIcon.tsx';
import { Button } from '#ui/controls/Button.tsx';
import { CheckBox } from '#ui/controls/CheckBox.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { BotAvatar } from './BotAvatar.tsx';
import styles from './bots.module.css';
import { hasStoreAlerts } from './hasStoreAlerts.ts';

type Alerts = Readonly<Record<string, readonly StoreAlert[]>>;

type BotServersModalProps = {
  bot: BotInfo;
  servers: readonly BotServer[];
  onClose(): void;
};

/** Adds a bot to the user's servers and takes it away again. */
export function BotServersModal({ bot, servers, onClose }: BotServersModalProps) {
  /** What is under way: a server's id, or that and a store. */
  const [running, setRunning] = useState<string | null>(null);
  const [alertError, setAlertError] = useState<string | null>(null);
  const [alerts, setAlerts] = useAlerts(bot);
  const changeError = useBots(state => state.error);
  const error = alertError ?? changeError;
  const isIn = ({ id }: BotServer) => bot.inServerIds.includes(id);

  /** One change at a time: a press during another one does nothing. */
  const run = async (key: string, change: () => Promise<unknown>) => {
    if (running !== null) return;
    setRunning(key);
    await change();
    setRunning(null);
  };
  const toggleServer = (server: BotServer) => {
    const { add, remove } = useBots.getState();
    return run(server.id, () => (isIn(server) ? remove : add)(bot.id, server.id));
  };
  const toggleAlert = (serverId: string, { source, subscribed }: StoreAlert) =>
    run(`${serverId}:${source}`, async () => {
      setAlertError(null);
      try {
        await api.setBotAlertRole(serverId, source, !subscribed);
        setAlerts(known => withAlert(known, serverId, source, !subscribed));
      } catch {
        setAlertError('Could not update store alerts.');
      }
    });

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
              {isIn(server) && (
                <span className={styles.added}>
                  <Check className="icon-tiny" /> Added
                </span>
              )}
              {server.canManage && (
                <Button
                  size="small"
                  kind={isIn(server) ? 'quiet' : 'warm'}
                  aria-label={isIn(server) ? `Remove from ${server.name}` : `Add to ${server.name}`}
                  busy={running === server.id && '…'}
                  onClick={() => pressOnce(`bot ${bot.id} ${server.id}`, () => toggleServer(server))}
                >
                  {isIn(server) ? 'Remove' : 'Add'}
                </Button>
              )}
            </div>
            {hasStoreAlerts(bot) && isIn(server) && (
              <StoreAlerts
                server={server}
                alerts={alerts[server.id] ?? []}
                running={running}
                onToggle={alert => toggleAlert(server.id, alert)}
              />
            )}
          </li>
        ))}
      </ul>
      {error && (
        <p className="error" role="alert">
          {error}
        </p>
      )}
    </Dialog>
  );
}

const withAlert = (alerts: Alerts, serverId: string, source: string, subscribed: boolean): Alerts => ({
  ...alerts,
  [serverId]: (alerts[serverId] ?? []).map(alert =>
    alert.source === source ? { ...alert, subscribed } : alert,
  ),
});

/** The stores of every server that has the bot, loaded again when it comes to another one. */
function useAlerts(bot: BotInfo) {
  const [alerts, setAlerts] = useState<Alerts>({});
  const serverIds = hasStoreAlerts(bot) ? bot.inServerIds.join() : '';
  useEffect(() => {
    let isOpen = true;
    const load = async (id: string) => [id, await api.botAlertRoles(id).catch(() => [])] as const;
    const ids = serverIds.split(',').filter(Boolean);
    void Promise.all(ids.map(load)).then(lists => isOpen && setAlerts(Object.fromEntries(lists)));
    return () => {
      isOpen = false;
    };
  }, [serverIds]);
  return [alerts, setAlerts] as const;
}

type StoreAlertsProps = {
  server: BotServer;
  alerts: readonly StoreAlert[];
  running: string | null;
  onToggle(alert: StoreAlert): void;
};

const StoreAlerts = ({ server, alerts, running, onToggle }: StoreAlertsProps) => (
  <section className={styles.alerts}>
    <h3>Store alerts</h3>
    {alerts.length === 0 && <p>Loading alert roles…</p>}
    {alerts.map(alert => {
      const { source, name, color, subscribed } = alert;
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
          disabled={running === `${server.id}:${source}`}
          onChange={() => onToggle(alert)}
        />
      );
    })}
  </section>
);
