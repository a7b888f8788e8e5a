import { useSettings } from '#core/settings/settings.ts';
import styles from './stage.module.css';

type MutedByYouProps = { userId: string; className?: string };

/**
 * Shown next to someone's name if the user has muted them on this device, maybe days ago in another talk. Otherwise it would
 * look as if the other person had no microphone.
 */
export const MutedByYou = ({ userId, className = styles.mutedByYou }: MutedByYouProps) =>
  useSettings(({ mutedUsers, userVolumes }) => mutedUsers.includes(userId) || userVolumes[userId] === 0) && (
    <small className={className}>Muted by you</small>
  );
