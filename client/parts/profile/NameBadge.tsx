import { getMediaUrl } from '#core/platform/origins.ts';
import styles from './marks.module.css';

type NameBadgeProps = {
  text: string | null;
  /** An emoji, or the URL of a picture. */
  icon?: string | null;
  color: string | null;
};

/** True if a badge's icon is a picture, not an emoji. */
export const isBadgePicture = (icon: string): boolean => /^(https?:|\/api\/uploads\/)/.test(icon);

/** A short text or icon that a person has chosen to show after their name. */
export function NameBadge({ text, icon, color }: NameBadgeProps) {
  if (!text && !icon) return null;
  return (
    <span className={styles.badge} style={{ '--role': color || undefined }} title={text ?? undefined}>
      {icon && (isBadgePicture(icon) ? <img src={getMediaUrl(icon)} alt="" /> : <span>{icon}</span>)}
      {text && <span className="truncate">{text}</span>}
    </span>
  );
}
