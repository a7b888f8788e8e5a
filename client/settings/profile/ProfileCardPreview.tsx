/*
 * Draws the profile card from values that may still be unsaved. Texts are trimmed here because the
 * edited extras hold them as typed, and the song line appears only if the trimmed link yields an
 * embed URL. A song title of only spaces falls back to "My theme song".
 */
import type { PublicUser } from '#contract/people/session.ts';
import type { EditedExtras } from '#core/people/profileExtras.ts';
import { themeSongEmbedUrl } from '#core/people/themeSong.ts';
import { ProfileHead } from '#parts/profile/card/ProfileHead.tsx';
import { NowLine } from '#parts/profile/NowLine.tsx';
import styles from './profileEditor.module.css';

interface ProfileCardPreviewProps {
  user: PublicUser;
  value: EditedExtras;
}

/** How others will see the user. */
export const ProfileCardPreview = ({ user, value }: ProfileCardPreviewProps) => (
  <section className={styles.preview} aria-label="Profile card preview">
    <ProfileHead person={user} extras={value} isSmall>
      {user.customStatus && <p className="txt">{user.customStatus}</p>}
      <NowLine extras={{ nowType: value.nowType, nowText: value.nowText.trim() }} />
      {themeSongEmbedUrl(value.themeSongUrl.trim()) && (
        <p>♫ {value.themeSongTitle.trim() || 'My theme song'}</p>
      )}
    </ProfileHead>
  </section>
);
