/*
 * Works out which screen is in front and writes its title, back action and waiting count to the
 * header store. The values come from the navigation, dialog, room, den and conversation stores,
 * and one effect rewrites the header whenever one of them changes. The component draws nothing,
 * and restores the store's initial state when it unmounts.
 */
import { useEffect } from 'react';
import { useConversation } from '#core/messages/conversations.ts';
import { useSocial } from '#core/messages/social.ts';
import { useWaitingAtHome } from '#core/messages/waitingCounts.ts';
import { useDenVisit } from '#core/navigation/denVisit.ts';
import { type HeaderView, useHeader } from '#core/navigation/header.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import { isRoomCovering, useRoom } from '#core/navigation/room.ts';
import { openDialog, useOpenDialogs } from '#core/navigation/screens.ts';
import { useCurrentServer } from '#core/servers/currentServer.ts';
import { SECTION_TITLES } from '#home/sections.ts';
import { stepBackInLayer } from '#ui/layers/layerStack.ts';

const goBack = () => {
  // Going back first closes a step inside an open layer. Home is left only if there was none to
  // take.
  if (!stepBackInLayer()) leaveHome();
};

function leaveHome(): void {
  useNavigation.setState({ homeView: false });
  void useSocial.getState().selectConvo(null);
}

/**
 * Keeps the title bar up to date with what is open. A separate component, so that nothing else renders
 * again when the title changes.
 */
export function HeaderUpdater() {
  const homeView = useNavigation(state => state.homeView);
  const serverName = useCurrentServer()?.name ?? 'Quorvel';
  // Undefined without a matching conversation, in which case the home view shows its section
  // title.
  const personName = useConversation(useSocial(state => state.activeId))?.user.displayName;
  const isInSettings = useOpenDialogs(({ settings }) => settings !== undefined);
  const isInConsole = useOpenDialogs(({ admin }) => admin !== undefined);
  const section = useNavigation(state => state.section);
  const homeTitle = section === 'friends' ? 'Friends & Direct Messages' : SECTION_TITLES[section];
  const homeNotif = useWaitingAtHome();

  // Undefined unless the room covers the screen, so a room that is open but not covering leaves
  // the title alone.
  const roomName = useRoom(state => (isRoomCovering(state) ? state.room?.name : undefined));
  const isInDen = useDenVisit(({ open }) => open !== null);

  useEffect(() => {
    // The order is the priority, since the first entry that isn't false wins. With settings open
    // over a room, the title is "Settings"; after closing them it is the room's name.
    const views: readonly (HeaderView | false | undefined)[] = [
      isInSettings && { kind: 'settings', title: 'Settings' },
      isInConsole && { kind: 'admin', title: 'Admin console' },
      roomName !== undefined && { kind: isInDen ? 'den' : 'room', title: roomName },
      homeView && { kind: 'home', title: personName ?? homeTitle },
    ];
    const view = views.find(Boolean) || { kind: 'server', title: serverName };
    useHeader.setState({
      view,
      onBack: view.kind === 'home' ? goBack : null,
      onWhatsNew: () => openDialog('whatsNew'),
      homeNotif,
    });
  }, [isInSettings, isInConsole, roomName, isInDen, homeView, personName, homeTitle, serverName, homeNotif]);
  // Kept apart from the effect above, whose cleanup would run at each change and reset the header
  // in between.
  useEffect(() => () => useHeader.setState(useHeader.getInitialState()), []);
  return null;
}
