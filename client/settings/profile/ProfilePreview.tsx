import { mediaUrl } from '#core/origins.ts';
import { nameplateStyle } from '#parts/nameplate.ts';
import { NameBadge } from '#parts/profile/NameBadge.tsx';
import { Avatar } from '#ui/people/Avatar.tsx';
import { ProfileCardPreview } from './ProfileCardPreview.tsx';
import styles from './profilePage.module.css';
import type { ProfileForm } from './useProfileForm.ts';

/** The user as others will see them: on their card, and in lists of people. */
export function ProfilePreview({ form: { user, previewUser, basics, extras } }: { form: ProfileForm }) {
  const name = basics.displayName || user.displayName;
  return (
    <section className={styles.preview} aria-label="Live preview">
      <header>
        <h2 className="h">Live preview</h2>
        <p className="hint">Updates as you edit. Save to show it to everyone.</p>
      </header>
      {extras && <ProfileCardPreview user={previewUser} value={extras} />}
      <h3 className="h">In member lists</h3>
      <div className={styles.member} style={nameplateStyle(user.nameplateUrl)}>
        {user.avatarUrl && <Avatar name={name} src={mediaUrl(user.avatarUrl)} size={36} />}
        <b className="cut">{name}</b>
        <NameBadge text={basics.badgeText} icon={basics.badgeIcon} color={basics.badgeColor} />
      </div>
    </section>
  );
}
