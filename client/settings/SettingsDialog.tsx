/*
 * Shows the settings of the signed-in user: the navigation, the current page and, when a picture
 * needs it, a crop dialog. `Settings` keeps the current page along with the state of the forms,
 * devices, microphone test and ringtone, and passes that state to the pages, which are swapped in
 * and out. The page changes through the navigation or through a new request in the store of open
 * dialogs. The character page takes its own path, without the usual head and body.
 */
import { LogOut, RotateCw } from 'lucide-react';
import { type ReactNode, useState } from 'react';
import type { User } from '#contract/people/session.ts';
import { getScreen, useOpenDialogs } from '#core/navigation/screens.ts';
import { APP_VERSION } from '#core/platform/appVersion.ts';
import { useAuth } from '#core/session/auth.ts';
import { useSettings } from '#core/settings/settings.ts';
import ImageCropDialog from '#parts/pictures/ImageCropDialog.tsx';
import { ConfirmDialog } from '#ui/layers/ConfirmDialog.tsx';
import { Tag } from '#ui/marks/Tag.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { PageBody, PageHead } from '#ui/pages/PagesDialog.tsx';
import { RowItem } from '#ui/rows/RowItem.tsx';
import { ActivityPage } from './ActivityPage.tsx';
import { BlockedPeople } from './account/BlockedPeople.tsx';
import { EmailForm, useEmailForm } from './account/EmailForm.tsx';
import { MfaSettings } from './account/MfaSettings.tsx';
import { PasswordForm, usePasswordForm } from './account/PasswordForm.tsx';
import { AppearancePage } from './appearance/AppearancePage.tsx';
import { LayoutPage } from './appearance/LayoutPage.tsx';
import { useMediaDevices } from './devices/useMediaDevices.ts';
import { useMicTest } from './devices/useMicTest.ts';
import { VoicePage } from './devices/VoicePage.tsx';
import { KeybindsPage } from './keybinds/KeybindsPage.tsx';
import { SettingsNav } from './navigation/SettingsNav.tsx';
import { NotificationsPage } from './notifications/NotificationsPage.tsx';
import { useRingtonePick } from './notifications/Ringtone.tsx';
import { PerformancePage } from './performance/PerformancePage.tsx';
import { ProfilePage } from './profile/ProfilePage.tsx';
import { PROFILE_IMAGE_CROPS } from './profile/profileEdit.ts';
import { SaveBar } from './profile/SaveBar.tsx';
import { useProfileForm } from './profile/useProfileForm.ts';
import { restartApp } from './restartApp.ts';
import styles from './settings.module.css';
import { SETTINGS_TAB_HINTS, SETTINGS_TABS, type SettingsPage } from './settingsTabs.ts';
import { UpdatePanel } from './UpdatePanel.tsx';

type SettingsProps = {
  /** The page to start with. Without it, phones start with the list of pages. */
  page?: SettingsPage;
  onClose(): void;
};

/**
 * The check for a user has its own component because hooks can't be called conditionally. The
 * hooks in `Settings` can therefore count on a user.
 */
export default function SettingsDialog(props: SettingsProps) {
  const user = useAuth(state => state.user);
  return user && <Settings {...props} user={user} />;
}

function Settings({ page: opened, user, onClose }: SettingsProps & { user: User }) {
  // `opened` only matters for the first render, as later values of the prop don't change this
  // state. `appearance` stands in for a missing page, while `startsAtPage` still tells the
  // navigation that none was requested.
  const [page, setPage] = useState(opened ?? 'appearance');
  // Opening the settings while they are already open goes to the requested page.
  const request = useOpenDialogs(state => state.settings);
  // Starts with the current request, which `opened` already covers, so only later ones are acted
  // on.
  const [handledRequest, setHandledRequest] = useState(request);
  // Compares request objects, not their pages. If `layout` is requested, the user moves to
  // `performance`, and `layout` is requested again in a new object, the dialog returns to
  // `layout`. React repeats the render right away when state is set here, and storing the request
  // as handled is what stops this from looping.
  if (request && request !== handledRequest) {
    setHandledRequest(request);
    // A request without a page leaves the user where they are.
    if (request.page) setPage(request.page);
  }
  const isStored = useSettings(state => state.isStored);
  // Called here and not on the pages, so that unfinished changes are kept while the user looks at another page.
  const profile = useProfileForm(user);
  const email = useEmailForm();
  const password = usePasswordForm();
  const { devices, read } = useMediaDevices();
  const micTest = useMicTest(read);
  const ringtone = useRingtonePick();
  // The picture state also lives outside the profile page: its error is shown on the other pages,
  // and the crop dialog is rendered whichever page is open.
  const { images } = profile;

  const tab = SETTINGS_TABS.find(({ id }) => id === page);

  // The type excludes `character`, so the caller has to branch on that page first. A page without
  // a case would return undefined and leave the body empty below any errors.
  const getContent = (ordinary: Exclude<SettingsPage, 'character'>) => {
    switch (ordinary) {
      case 'profile':
        return <ProfilePage form={profile} />;
      case 'account':
        return (
          <>
            <EmailForm form={email} />
            <PasswordForm form={password} />
            <MfaSettings />
            <BlockedPeople />
          </>
        );
      case 'appearance':
        return <AppearancePage />;
      case 'layout':
        return <LayoutPage />;
      case 'voice':
        return <VoicePage devices={devices} test={micTest} />;
      case 'activity':
        return <ActivityPage />;
      case 'notifications':
        return <NotificationsPage ringtone={ringtone} />;
      case 'keybinds':
        return <KeybindsPage />;
      case 'performance':
        return <PerformancePage />;
      case 'updates':
        return <UpdatePanel />;
    }
  };
  // Built once for both layouts: the character page receives these as children, and the other
  // pages show them above their content.
  const errors = (
    <>
      {!isStored && (
        <OutcomeLine
          isError
          text="This device can't save your settings, perhaps because its storage is full. Changes will be lost when you close Quorvel."
        />
      )}
      {/* The profile page shows this error at the bottom, where it is always visible. */}
      {page !== 'profile' && images.error && <OutcomeLine isError text={images.error} />}
    </>
  );
  return (
    <>
      <SettingsNav
        className="settings-overlay"
        title="Your settings"
        subtitle="Make yourself at home"
        items={SETTINGS_TABS}
        page={page}
        onPage={setPage}
        onClose={onClose}
        startsAtPage={opened !== undefined}
        pageFoot={page === 'profile' && <SaveBar form={profile} />}
        foot={
          <>
            <RestartRow />
            <RowItem icon={<LogOut />} danger onClick={() => void useAuth.getState().logout()}>
              Log out
            </RowItem>
            <small>Quorvel v{APP_VERSION}</small>
          </>
        }
      >
        {page === 'character' ? (
          <CharacterPage>{errors}</CharacterPage>
        ) : (
          <>
            {tab && <PageHead title={tab.label} hint={SETTINGS_TAB_HINTS[page]} icon={<tab.Icon />} />}
            <PageBody>
              {errors}
              {getContent(page)}
            </PageBody>
          </>
        )}
      </SettingsNav>
      {images.toCrop && (
        <ImageCropDialog
          file={images.toCrop.file}
          {...PROFILE_IMAGE_CROPS[images.toCrop.kind]}
          onCancel={images.cancelCrop}
          onConfirm={images.crop}
        />
      )}
    </>
  );
}

function RestartRow() {
  const [isAsking, setIsAsking] = useState(false);
  return (
    <>
      <RowItem
        icon={<RotateCw />}
        data-tip="Fully relaunch the app if it gets stuck"
        end={<Tag>ALPHA</Tag>}
        onClick={() => setIsAsking(true)}
      >
        Restart app
      </RowItem>
      {isAsking && (
        <ConfirmDialog
          title="Restart Quorvel?"
          confirm="Restart"
          onClose={() => setIsAsking(false)}
          onConfirm={() => {
            // Comes first, so that the question closes even if `restartApp` throws.
            setIsAsking(false);
            restartApp();
          }}
        >
          This fully relaunches the app. Any ongoing call will end and unsaved changes may be lost.
        </ConfirmDialog>
      )}
    </>
  );
}

/**
 * The character editor, which fills the whole page and has its own header and footer. Its code loads when
 * the page is first opened.
 */
function CharacterPage({ children }: { children: ReactNode }) {
  // This has to be the same component on each render, because React would otherwise remount the
  // editor and drop its state. Nothing here tracks loading: the waiting text is rendered next to
  // the editor the whole time.
  const Editor = getScreen('characterEditor');
  return (
    <div className={styles.whole}>
      <div className={styles.troubles}>{children}</div>
      <Editor />
      <p className={styles.waiting} role="status">
        Loading character editor...
      </p>
    </div>
  );
}
