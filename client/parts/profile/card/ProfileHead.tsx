/*
 * Draws the top of a profile: the banner, then the avatar with optional buttons opposite it, then
 * the name with mood and badge above the user name. The person supplies names, pictures and badge,
 * while the extras add only the banner preset and mood, so the head can be drawn before they load.
 * Both pictures pass through one wrapper, which is a button that opens the photo viewer if it gets
 * a URL, and a plain box if not.
 */
import type { ReactNode } from 'react';
import type { OwnProfileExtras } from '#contract/people/profiles.ts';
import type { PublicUser } from '#contract/people/session.ts';
import { openDialog } from '#core/navigation/screens.ts';
import { bannerBackground } from '#core/people/profileExtras.ts';
import { getMediaUrl } from '#core/platform/origins.ts';
import { getAvatarProps } from '#parts/avatarProps.ts';
import { joinClasses } from '#ui/joinClasses.ts';
import { Avatar } from '#ui/people/Avatar.tsx';
import { MoodEmoji } from '../MoodEmoji.tsx';
import { NameBadge } from '../NameBadge.tsx';
import styles from './profileHead.module.css';

type ProfileHeadProps = {
  person: PublicUser;
  /** Null until loaded. */
  extras: Pick<OwnProfileExtras, 'bannerPreset' | 'mood'> | null;
  isSmall?: boolean;
  /** True if clicking a picture opens it at full size. */
  isViewable?: boolean;
  /** The presence dot on the avatar. */
  dot?: ReactNode;
  /** Buttons opposite the avatar. */
  actions?: ReactNode;
  /** Shown below the name. */
  children?: ReactNode;
};

/**
 * A picture gets a URL only if `isViewable` is set, so a person without a banner has nothing to
 * click there even when viewing is allowed.
 */
export function ProfileHead({
  person,
  extras,
  isSmall,
  isViewable,
  dot,
  actions,
  children,
}: ProfileHeadProps) {
  const { displayName, userName, bannerUrl, avatarUrl } = person;
  // Null both while the extras load and when no preset is chosen. Without a banner picture,
  // `data-plain` is then true, and it turns false once a preset arrives.
  const preset = extras?.bannerPreset ?? null;
  return (
    <div className={joinClasses(isSmall && styles.small)}>
      <Viewable
        url={isViewable ? bannerUrl : null}
        name={`${displayName} — banner`}
        label="View banner"
        className={styles.banner}
      >
        <span style={{ background: bannerBackground(person, preset) }} data-plain={!bannerUrl && !preset} />
      </Viewable>
      <div className={styles.head}>
        <Viewable
          url={isViewable ? avatarUrl : null}
          name={`${displayName} — avatar`}
          label="View profile picture"
          className={styles.face}
        >
          <Avatar {...getAvatarProps(person)}>{dot}</Avatar>
        </Viewable>
        {actions && <div className={styles.actions}>{actions}</div>}
      </div>
      <div className={styles.name}>
        <h2 className="heading">
          <span className="truncate" title={displayName}>
            {displayName}
          </span>
          <MoodEmoji mood={extras?.mood ?? null} />
          <NameBadge text={person.badgeText} icon={person.badgeIcon} color={person.badgeColor} />
        </h2>
        <small>@{userName}</small>
        {children}
      </div>
    </div>
  );
}

type ViewableProps = {
  /**
   * Null, like an empty string, gives a plain box with the same class and children.
   */
  url: string | null;
  name: string;
  /**
   * Both the tooltip and the accessible name of the button. The plain box doesn't use it.
   */
  label: string;
  className?: string;
  children: ReactNode;
};

/** A picture that opens at full size on click. */
const Viewable = ({ url, name, label, className, children }: ViewableProps) =>
  url ? (
    <button
      type="button"
      className={className}
      title={label}
      aria-label={label}
      onClick={() => openDialog('photoViewer', { url: getMediaUrl(url), name })}
    >
      {children}
    </button>
  ) : (
    <div className={className}>{children}</div>
  );
