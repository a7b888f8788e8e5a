/*
 * Renders the user as others would see them, on the profile card and as a row in a member list,
 * while the form is being edited. Unsaved values come from `previewUser`, `basics` and `extras`,
 * and `user` supplies what is stored already, such as the nameplate. It only reads the form.
 */
import type { PublicUser } from '#contract/people/session.ts';
import type { EditedExtras } from '#core/people/profileExtras.ts';
import { themeSongEmbedUrl } from '#core/people/themeSong.ts';
import { getAvatarProps } from '#parts/avatarProps.ts';
import { nameplateStyle } from '#parts/nameplate.ts';
import { ProfileHead } from '#parts/profile/card/ProfileHead.tsx';
import { NameBadge } from '#parts/profile/NameBadge.tsx';
import { NowLine } from '#parts/profile/NowLine.tsx';
import { Avatar } from '#ui/people/Avatar.tsx';
import editor from './profileEditor.module.css';
import styles from './profilePage.module.css';
import type { ProfileForm } from './useProfileForm.ts';

export function ProfilePreview({ form: { user, previewUser, basics, extras } }: { form: ProfileForm }) {
  // An emptied name field falls back to the stored name, so that the row isn't left nameless.
  const name = basics.displayName || user.displayName;
  return (
    <section className={styles.preview} aria-label="Live preview">
      <header>
        <h2 className="heading">Live preview</h2>
        <p className="hint">Updates as you edit. Save to show it to everyone.</p>
      </header>
      {extras && <ProfileCardPreview user={previewUser} value={extras} />}
      <h3 className="heading">In member lists</h3>
      <div className={styles.member} style={nameplateStyle(user.nameplateUrl)}>
        {user.avatarUrl && <Avatar {...getAvatarProps(previewUser)} size={36} />}
        <b className="truncate">{name}</b>
        <NameBadge text={basics.badgeText} icon={basics.badgeIcon} color={basics.badgeColor} />
      </div>
    </section>
  );
}

type ProfileCardPreviewProps = {
  user: PublicUser;
  value: EditedExtras;
};

/**
 * Gets the extras as they were typed, so it trims the texts itself. The song line needs a link
 * that can be embedded, and a title of only spaces becomes "My theme song".
 */
const ProfileCardPreview = ({ user, value }: ProfileCardPreviewProps) => (
  <section className={editor.preview} aria-label="Profile card preview">
    <ProfileHead person={user} extras={value} isSmall>
      {user.customStatus && <p className="text">{user.customStatus}</p>}
      <NowLine extras={{ nowType: value.nowType, nowText: value.nowText.trim() }} />
      {themeSongEmbedUrl(value.themeSongUrl.trim()) && (
        <p>♫ {value.themeSongTitle.trim() || 'My theme song'}</p>
      )}
    </ProfileHead>
  </section>
);
