/*
 * Shows one server's settings as a set of pages and keeps the dialog in step with live data. The
 * outer component looks up the server and the user's permissions, and closes the dialog once the
 * server is gone from the store. The inner one holds the chosen page, the edited appearance, the
 * images and the save and delete actions, and draws the matching page beside the navigation. A
 * save closes the dialog only if its page is still in front, while a delete relies on the outer
 * component noticing the missing server.
 */
import { X } from 'lucide-react';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { Server } from '#contract/places/servers.ts';
import { useAction } from '#core/actions/useAction.ts';
import { showInviteCode, useInviting } from '#core/navigation/inviteCode.ts';
import type { ScreenProps } from '#core/navigation/screens.ts';
import { usePermissions } from '#core/servers/currentServer.ts';
import { SERVER_COLOR, useServers } from '#core/servers/servers.ts';
import { useEdit } from '#parts/forms/useEdit.ts';
import ImageCropDialog from '#parts/pictures/ImageCropDialog.tsx';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { StableFocus } from '#ui/layers/focus/StableFocus.tsx';
import { OutcomeLine } from '#ui/notices/OutcomeLine.tsx';
import { PageBody, PageHead } from '#ui/pages/PagesDialog.tsx';
import { SettingsNav } from '../navigation/SettingsNav.tsx';
import { ChannelBackgrounds } from './channels/ChannelBackgrounds.tsx';
import { ChannelOrganizer } from './channels/ChannelOrganizer.tsx';
import { InPlace } from './InPlace.tsx';
import { OverviewPage, type ServerAppearance } from './OverviewPage.tsx';
import { MembersPage } from './people/MembersPage.tsx';
import { ModerationPage } from './people/ModerationPage.tsx';
import { RolesPanel } from './roles/RolesPanel.tsx';
import styles from './server.module.css';
import {
  getOfferedPages,
  isPageAllowed,
  SERVER_PAGES,
  type ServerPage,
  type ServerPermissions,
} from './serverPages.ts';
import { SERVER_IMAGE_CROPS, useServerImages } from './useServerImages.ts';

type OpenProps = ScreenProps['serverSettings'];

/** Settings of a server. Closes when the server is deleted or the user leaves it. */
export default function ServerSettingsDialog({ serverId, onClose, ...opened }: OpenProps) {
  // Subscribes to the found server alone. The result becomes undefined as soon as the id leaves
  // the list, which is what triggers the closing below.
  const server = useServers(({ servers }) => servers.find(({ id }) => id === serverId));
  const permissions = usePermissions(serverId);
  const isMissing = !server;
  // Reads the latest `onClose` without making it a dependency, so a parent that passes a new
  // function on each render does not make the effect run again.
  const close = useEffectEvent(onClose);
  // This also runs after the first render, so a dialog opened for an id that is not in the list
  // closes at once.
  useEffect(() => {
    if (isMissing) close();
  }, [isMissing]);
  // Nothing is drawn until both the server and the permissions exist. The key remounts the inner
  // component for another server, so edits, the chosen page and a pending delete question never
  // carry over to it.
  return (
    server &&
    permissions && (
      <ServerSettings
        key={serverId}
        {...opened}
        server={server}
        permissions={permissions}
        onClose={onClose}
      />
    )
  );
}

type ServerSettingsProps = Omit<OpenProps, 'serverId'> & {
  server: Server;
  permissions: ServerPermissions;
};

function ServerSettings({ page: opened, server, permissions, onClose }: ServerSettingsProps) {
  // Keeps the user's choice even while the permissions forbid it. The page shown is worked out
  // again on each render, so the chosen page comes back by itself if the permission returns.
  const [chosenPage, setChosenPage] = useState<ServerPage>(opened ?? 'overview');
  // If the user loses the permission for a page, the overview explains who has it.
  const page = isPageAllowed(chosenPage, permissions) ? chosenPage : 'overview';
  // A server without its own colour starts with the default one, so the form has a colour to show
  // and a save sends that default.
  const appearance = useEdit<ServerAppearance>({
    name: server.name,
    iconColor: server.iconColor || SERVER_COLOR,
  });
  const [isAsking, setIsAsking] = useState(false);
  const images = useServerImages(server.id);
  const saving = useAction();
  // Kept apart from `saving`, so a running save does not mark the delete button as busy and each
  // error appears with its own action. Both live here rather than in a page, so their state
  // survives a change of page.
  const deleting = useAction();
  // Passes null while an image is being cropped. A save that finishes then finds its page covered
  // and leaves the dialog, and the crop in progress, open.
  const closeIfHere = useCloseIfHere(images.toCrop ? null : page, onClose);

  /**
   * Closes the dialog after saving, if the same page is still in front. If saving fails, the dialog
   * stays open and shows why.
   */
  const save = () =>
    saving.run({ errorText: 'Could not save the server.' }, () =>
      appearance
        .save(() => {
          // A name of only spaces is not sent: "  " is trimmed to nothing and the server's current
          // name is used, while " Club " is saved as "Club".
          const { name, iconColor } = appearance.fields;
          return useServers.getState().update(server.id, { name: name.trim() || server.name, iconColor });
        })
        .then(closeIfHere),
    );
  // Has no closing step of its own. When the server leaves the store, the effect in the outer
  // component closes the dialog, and on failure the outcome line on the delete page shows the
  // error.
  const remove = () =>
    deleting.run({ errorText: 'Could not delete the server.' }, () =>
      useServers.getState().remove(server.id),
    );

  const content = () => {
    switch (page) {
      case 'overview':
        // The overview is also the fallback for forbidden pages, so users who cannot manage the
        // server do get here. They see this explanation instead of the form.
        if (!permissions.canManage)
          return (
            <p className="hint">
              Only the owner or admins can change these settings. You can see everyone in the Members panel on
              the right.
            </p>
          );
        return (
          <OverviewPage
            server={server}
            appearance={appearance.fields}
            onChange={appearance.edit}
            images={images}
            saving={saving}
            onSave={save}
          />
        );
      case 'organize':
        return <ChannelOrganizer serverId={server.id} />;
      case 'channels':
        return <ChannelBackgrounds serverId={server.id} />;
      case 'roles':
        return <RolesPanel serverId={server.id} />;
      case 'members':
        return <MembersPage serverId={server.id} />;
      case 'moderation':
        return <ModerationPage serverId={server.id} />;
      case 'invites':
        return <InvitesPage serverId={server.id} />;
      case 'delete':
        // Deleting takes two presses: the first swaps the button for the question, the second
        // sends the request. Cancel is disabled while the request runs, since it could no longer
        // stop it.
        return (
          <section>
            <h3 className="heading">Danger zone</h3>
            <InPlace
              isAsking={isAsking}
              onCancel={() => setIsAsking(false)}
              question={
                <>
                  <p className={styles.question}>
                    Delete “{server.name}” and all its channels & messages? This cannot be undone.
                  </p>
                  <div className="row">
                    <Button
                      data-cancel
                      kind="quiet"
                      disabled={deleting.busy}
                      onClick={() => setIsAsking(false)}
                    >
                      Cancel
                    </Button>
                    <Button kind="danger" busy={deleting.busy && 'Delete server'} onClick={remove}>
                      Delete server
                    </Button>
                  </div>
                </>
              }
            >
              <Button kind="danger" onClick={() => setIsAsking(true)}>
                Delete server
              </Button>
            </InPlace>
            {deleting.outcome && <OutcomeLine {...deleting.outcome} />}
          </section>
        );
    }
  };
  // Taken from the page really shown, not from the chosen one, so the heading matches the content
  // after a fallback to the overview.
  const { label, hint, Icon } = SERVER_PAGES[page];
  const closeButton = (className?: string) => (
    <IconButton label="Close" className={className} onClick={onClose}>
      <X />
    </IconButton>
  );
  return (
    <>
      <SettingsNav
        className="srv-overlay"
        title="Server settings"
        subtitle={server.name}
        items={getOfferedPages(server.name, permissions)}
        page={page}
        onPage={setChosenPage}
        onClose={onClose}
        startsAtPage={opened !== undefined}
        barEnd={closeButton()}
      >
        <PageHead
          className={page === 'delete' ? styles.danger : undefined}
          title={label}
          hint={`${hint} · ${server.name} · You are ${server.role}`}
          icon={<Icon />}
        >
          {closeButton(styles.close)}
        </PageHead>
        <PageBody>
          <StableFocus>{content()}</StableFocus>
        </PageBody>
      </SettingsNav>
      {images.toCrop && (
        <ImageCropDialog
          file={images.toCrop.file}
          {...SERVER_IMAGE_CROPS[images.toCrop.kind]}
          onCancel={images.cancelCrop}
          onConfirm={images.crop}
        />
      )}
    </>
  );
}

/**
 * Returns a function that closes the dialog after a delayed response. It does nothing if the user has gone to another page,
 * or has closed the dialog and opened it again. `page` is null while another dialog covers it.
 */
function useCloseIfHere(page: ServerPage | null, onClose: () => void) {
  // Holds the page in front right now, shared by the functions returned from earlier renders. The
  // effect's cleanup resets it to null, so after unmounting it no longer matches the page of a
  // pending save.
  const visiblePage = useRef<ServerPage | null>(null);
  useEffect(() => {
    visiblePage.current = page;
    return () => {
      visiblePage.current = null;
    };
  }, [page]);
  return () => {
    // `page` is the value from the render that created this function, the ref the current one. A
    // save started on "overview" compares "overview" with "roles" if the user has moved there, and
    // does nothing.
    if (visiblePage.current === page) onClose();
  };
}

function InvitesPage({ serverId }: { serverId: string }) {
  // True while the invite store holds any server's id, not just this one's, so the button also
  // shows as busy during an invite for another server.
  const isInviting = useInviting(state => state.serverId !== null);
  return (
    <section>
      <h3 className="visually-hidden">Invites</h3>
      <p className={styles.question}>Generate a code so others can join this server.</p>
      <Button
        kind="primary"
        busy={isInviting && 'Create invite code'}
        onClick={() => showInviteCode(serverId)}
      >
        Create invite code
      </Button>
    </section>
  );
}
