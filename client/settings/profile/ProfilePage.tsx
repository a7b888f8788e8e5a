/*
 * Lays out the profile settings as one form of three groups next to a live preview. The state
 * lives in the `form` object from the caller: texts and colours go through `editBasics`, the
 * extras through `editExtras`, and pictures through `images`. The first two wait for a save, while
 * avatar, banner and nameplate are stored as soon as they are picked. The button that saves is
 * outside this tree and refers to the form by its id.
 */
import type { ReactNode } from 'react';
import { getAvatarProps } from '#parts/avatarProps.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Swatches } from '#ui/controls/colors/Swatches.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { FileButton } from '#ui/controls/files/FileButton.tsx';
import { Failure } from '#ui/notices/Failure.tsx';
import { Avatar } from '#ui/people/Avatar.tsx';
import { Card } from '#ui/rows/Card.tsx';
import { ACCENT_SWATCHES } from '../appearance/colors.ts';
import { BadgeEditor } from './BadgeEditor.tsx';
import { BannerEditor } from './BannerEditor.tsx';
import { EditorHead } from './EditorHead.tsx';
import { ProfileExtrasEditor } from './ProfileExtrasEditor.tsx';
import { ProfilePreview } from './ProfilePreview.tsx';
import { NO_COLOR } from './profileEdit.ts';
import editor from './profileEditor.module.css';
import styles from './profilePage.module.css';
import type { ProfileForm } from './useProfileForm.ts';

/** Connects the "Save changes" button in the bar to the fields, so that Enter saves, too. */
export const PROFILE_FORM_ID = 'profile-form';

/**
 * Submitting does nothing but stop the browser from loading a page. Enter saves because the
 * browser clicks the form's submit button, whose click handler does the saving, and while that
 * button is disabled, Enter has no effect. The extras editor is left out until the extras are
 * loaded, so it can't send edits based on blank values.
 */
export const ProfilePage = ({ form }: { form: ProfileForm }) => (
  <form id={PROFILE_FORM_ID} className={styles.page} onSubmit={event => event.preventDefault()}>
    <div className={styles.groups}>
      <Group title="Basics" hint="Who you are around Quorvel">
        <Basics form={form} />
      </Group>
      <Group title="Look" hint="Banner, colours and the extras next to your name">
        <Appearance form={form} />
      </Group>
      <Group title="Vibe" hint="What you are up to right now">
        {form.extras && <ProfileExtrasEditor value={form.extras} onChange={form.editExtras} />}
      </Group>
    </div>
    <ProfilePreview form={form} />
  </form>
);

const Group = ({ title, hint, children }: { title: string; hint: string; children: ReactNode }) => (
  <section className={styles.group}>
    <header>
      <h2 className="heading">{title}</h2>
      <p className="hint">{hint}</p>
    </header>
    {children}
  </section>
);

/**
 * The avatar comes from `user`, the stored record, because it doesn't wait for a save. The two
 * texts come from `basics`, and each handler passes only the field that changed.
 */
function Basics({ form: { user, basics, editBasics, images } }: { form: ProfileForm }) {
  // Also disables "Remove", so that a picture can't be removed while its replacement is on the
  // way. A removal is tracked as "no avatar" and leaves this false.
  const isBusy = images.isBusyWith('avatar');
  return (
    <Card className={editor.editor}>
      <div className={styles.avatar}>
        <Avatar {...getAvatarProps(user)} size={96} />
        <div>
          <EditorHead title="Avatar">Your face around Quorvel.</EditorHead>
          <div className="row">
            <FileButton
              size="small"
              accept="image/*"
              busy={isBusy && 'Uploading…'}
              onPick={file => images.pick('avatar', file)}
            >
              Change avatar
            </FileButton>
            {user.avatarUrl && (
              <Button size="small" kind="quiet" disabled={isBusy} onClick={() => images.remove('avatar')}>
                Remove
              </Button>
            )}
          </div>
        </div>
      </div>
      <Field
        label="Display name"
        maxLength={48}
        value={basics.displayName}
        onChange={event => editBasics({ displayName: event.target.value })}
      />
      <Field
        label="Custom status"
        placeholder="What's up?"
        maxLength={128}
        value={basics.customStatus}
        onChange={event => editBasics({ customStatus: event.target.value })}
      />
    </Card>
  );
}

/**
 * Only the banner editor needs the loaded extras. Without them, colour, badge and nameplate can
 * still be edited, and a failed load shows an error with a retry.
 */
function Appearance({ form }: { form: ProfileForm }) {
  // `previewUser` goes to the banner editor, so that it gets a colour that isn't saved yet. An
  // empty `accentColor` is displayed as `NO_COLOR` in the swatches, but stays empty in the form
  // until a colour is picked.
  const { user, previewUser, basics, editBasics, extras, images } = form;
  const isBusy = images.isBusyWith('nameplate');
  return (
    <>
      {form.extrasError && <Failure text={form.extrasError} onRetry={form.reloadExtras} />}
      {extras && (
        <BannerEditor
          user={previewUser}
          value={extras}
          onChange={form.editExtras}
          busy={images.isBusyWith('banner')}
          onUpload={file => images.pick('banner', file)}
          onRemove={() => images.remove('banner')}
        />
      )}
      <Card className={editor.editor}>
        <EditorHead title="Profile colour">
          Fills your avatar and banner when there is no image or gradient
        </EditorHead>
        <Swatches
          label="Profile colour"
          colors={ACCENT_SWATCHES}
          custom="Custom profile colour"
          value={basics.accentColor || NO_COLOR}
          onChange={accentColor => editBasics({ accentColor })}
        />
      </Card>
      <BadgeEditor form={form} />
      <Card className={editor.editor}>
        <EditorHead title="Nameplate">
          An image or GIF behind your name in member and friend lists. Uploads save immediately.
        </EditorHead>
        <div className="row">
          <FileButton
            size="small"
            accept="image/*,.gif"
            busy={isBusy && 'Uploading…'}
            onPick={file => images.pick('nameplate', file)}
          >
            {user.nameplateUrl ? 'Replace nameplate' : 'Upload nameplate'}
          </FileButton>
          {user.nameplateUrl && (
            <Button size="small" kind="quiet" disabled={isBusy} onClick={() => images.remove('nameplate')}>
              Remove
            </Button>
          )}
        </div>
      </Card>
    </>
  );
}
