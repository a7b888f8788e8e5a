/*
 * Derives the title bar's content from the open dialogs, the home view, the active conversation
 * and the current server, and writes it to the header store. An effect repeats this whenever one
 * of those values changes, and the store is reset when the component unmounts. It renders nothing
 * itself.
 */
import { useEffect } from 'react';
import { useSocial } from '#core/messages/social.ts';
import { waitingAtHome } from '#core/messages/waiting.ts';
import { useHeader } from '#core/navigation/header.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import { isBuilt, openDialog, useOpenDialogs } from '#core/navigation/screens.ts';
import { useCurrentServer } from '#core/servers/currentServer.ts';
import { SECTION_TITLES } from '#home/sections.ts';

/**
 * Clears the selected conversation as well as the home view, without waiting for `selectConvo` to
 * finish.
 */
function leaveHome(): void {
  useNavigation.setState({ homeView: false });
  void useSocial.getState().selectConvo(null);
}

/** Keeps the title bar told of what is on screen. A view of its own, so that nothing else renders for it. */
export function HeaderWriter() {
  const homeView = useNavigation(state => state.homeView);
  const serverName = useCurrentServer()?.name ?? 'Quorvel';
  // Selects just the name, so other changes to the conversations don't render this again. It is
  // undefined if no conversation is active, and the home title then takes its place.
  const personName = useSocial(
    ({ conversations, activeConvoId }) =>
      conversations.find(({ id }) => id === activeConvoId)?.user.displayName,
  );
  const isInSettings = useOpenDialogs(({ settings }) => settings !== undefined);
  const isInConsole = useOpenDialogs(({ admin }) => admin !== undefined);
  const section = useNavigation(state => state.section);
  const homeTitle = section === 'friends' ? 'Friends & Direct Messages' : SECTION_TITLES[section];
  const homeNotif = useSocial(waitingAtHome);

  useEffect(() => {
    // Settings come before the console, the console before home, and the server is what remains.
    // The back action follows the same order: with settings open over home it is null, because
    // home isn't the view in the title.
    useHeader.getState().set({
      view: isInSettings
        ? { kind: 'settings', title: 'Settings' }
        : isInConsole
          ? { kind: 'admin', title: 'Admin console' }
          : homeView
            ? { kind: 'home', title: personName ?? homeTitle }
            : { kind: 'server', title: serverName },
      onBack: homeView && !isInSettings && !isInConsole ? leaveHome : null,
      onWhatsNew: isBuilt('whatsNew') ? () => openDialog('whatsNew') : null,
      homeNotif,
    });
  }, [isInSettings, isInConsole, homeView, personName, homeTitle, serverName, homeNotif]);
  // The effect returns `reset` itself as its cleanup, so mounting only looks the function up and
  // React calls it on unmount.
  useEffect(() => useHeader.getState().reset, []);
  return null;
}
