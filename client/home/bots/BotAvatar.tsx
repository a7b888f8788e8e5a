/*
 * Draws a decorative bot picture, hidden from screen readers, with the bot's accent color passed
 * to the styles.
 */
import { Bot, Music } from 'lucide-react';
import type { BotInfo } from '#contract/places/bots.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import styles from './bots.module.css';

/** A bot's picture, or an icon for the bot's purpose. */
export function BotAvatar({ bot: { avatarUrl, accentColor, userName } }: { bot: BotInfo }) {
  // Case matters: "nightdj" gets the music icon, "NightDJ" the robot.
  const Sign = userName.includes('dj') ? Music : Bot;
  return (
    <span className={styles.avatar} style={{ '--c': accentColor }} aria-hidden="true">
      {avatarUrl ? <img src={getMediaUrl(avatarUrl)} alt="" /> : <Sign className="icon-large" />}
    </span>
  );
}
