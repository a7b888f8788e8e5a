/*
 * Lists the bots as cards and opens a dialog for managing one of them. Bots and servers come
 * together from one shared store, which is reloaded when the panel mounts. A card reports a press
 * through `onManage`, the panel remembers only the bot's ID, and the dialog gets the matching bot
 * from the current data. A change in the store therefore reaches the cards and the open dialog
 * alike.
 */
import { Check } from 'lucide-react';
import { useEffect, useState } from 'react';
import type { BotInfo, BotServer } from '#contract/places/bots.ts';
import { bots as botsData } from '#core/servers/bots.ts';
import { formatCount } from '#core/text/format.ts';
import { NameBadge } from '#parts/profile/NameBadge.tsx';
import { ServerIcon } from '#parts/ServerIcon.tsx';
import { Button } from '#ui/controls/Button.tsx';
import { Loaded } from '#ui/notices/Loaded.tsx';
import { Card } from '#ui/rows/Card.tsx';
import { BotAvatar } from './BotAvatar.tsx';
import { BotServersModal } from './BotServersModal.tsx';
import styles from './bots.module.css';
import { hasStoreAlerts } from './hasStoreAlerts.ts';

/** The bots of this installation, and the user's servers that have them. */
export default function BotsPanel() {
  const { data: overview, error } = botsData.store();
  // Null while the dialog is closed. If the bot with this ID is no longer in the data, the lookup
  // below finds nothing and the dialog disappears too.
  const [openId, setOpenId] = useState<string | null>(null);
  // `void` discards what `reload` returns, because React accepts only a cleanup function or
  // nothing from an effect. Data already in the store stays available to the first render.
  useEffect(() => void botsData.reload(), []);
  // Look up the bot by its ID, so that the dialog shows its latest data.
  const open = overview?.bots.find(({ id }) => id === openId);
  return (
    <div className={`scroll ${styles.panel}`}>
      <div className={styles.head}>
        <h2 className="heading">Apps & bots</h2>
        <p>Helpers you can add to servers you manage</p>
      </div>
      <Loaded
        from={{ data: overview?.bots, error, reload: botsData.reload }}
        loading={<p role="status">Loading bots…</p>}
        empty={<p>No bots yet.</p>}
      >
        {bots => (
          <div className={styles.cards}>
            {bots.map(bot => (
              <BotCard
                key={bot.id}
                bot={bot}
                servers={overview?.servers ?? []}
                onManage={() => setOpenId(bot.id)}
              />
            ))}
          </div>
        )}
      </Loaded>
      {open && overview && (
        <BotServersModal bot={open} servers={overview.servers} onClose={() => setOpenId(null)} />
      )}
    </div>
  );
}

type BotCardProps = {
  bot: BotInfo;
  /**
   * All servers from the overview, not just those with this bot. The card does the filtering.
   */
  servers: readonly BotServer[];
  onManage(): void;
};

function BotCard({ bot, servers, onManage }: BotCardProps) {
  // Starts from the user's servers, so IDs of servers that are not in that list are neither shown
  // nor counted. If the bot is in a, b and c and the user has c, a and d, the card lists c and a,
  // in the user's order, with a count of 2.
  const addedTo = servers.filter(({ id }) => bot.inServerIds.includes(id));
  return (
    <Card className={styles.bot}>
      <div className={styles.who}>
        <BotAvatar bot={bot} />
        <div className="grow">
          <h3 className="heading">
            <span className="truncate">{bot.displayName}</span>
            <NameBadge text={bot.badgeText} color={bot.badgeColor} />
          </h3>
          <small>@{bot.userName}</small>
        </div>
      </div>
      <p>{bot.description}</p>
      {addedTo.length === 0 ? (
        <small>Not added to any server yet</small>
      ) : (
        <div>
          <small>Added to {formatCount(addedTo.length, 'server')}</small>
          <ul className={styles.servers}>
            {addedTo.map(server => (
              <li key={server.id}>
                <ServerIcon server={server} size={20} />
                <span className="truncate">{server.name}</span>
                <Check className="icon-tiny" />
              </li>
            ))}
          </ul>
        </div>
      )}
      <Button className={styles.manage} onClick={onManage}>
        {hasStoreAlerts(bot) ? 'Manage servers & alerts' : 'Manage servers'}
      </Button>
    </Card>
  );
}
