/*
 * Shows the direct call in the form that the call store asks for: a small window, a stage placed
 * into the conversation through a portal, or a layer over everything with the chat beside it.
 * `CallScreen` decides whether there is something to show, and `ActiveCall` decides where.
 * `ActiveCall` also owns the tiles, the choice of tile and the immersive flag, and passes them to
 * whichever `CallStage` is mounted.
 */
import { useEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import type { PublicUser } from '#contract/people/session.ts';
import { openConversation } from '#core/navigation/goTo.ts';
import { isRoomCovering, useRoom } from '#core/navigation/room.ts';
import { getScreen } from '#core/navigation/screens.ts';
import { PHONE, useMediaQuery } from '#core/page/widths.ts';
import { usePreferredTalk } from '../callFocus.ts';
import { usePickedTile, useTalkTiles } from '../stage/useTalkTiles.ts';
import { isCallSmall, useCall } from '../stores/call.ts';
import TalkNotice from '../TalkNotice.tsx';
import { CallStage } from './CallStage.tsx';
import styles from './callScreen.module.css';
import { MiniCall } from './MiniCall.tsx';

/** The direct call: over everything, in its conversation or in a small window. */
export default function CallScreen() {
  // Null unless the call is active. The notice is read separately, so it can still be shown once
  // the call itself is gone.
  const other = useCall(state => (state.status === 'active' ? state.other : null));
  const notice = useCall(state => state.endNotice);
  return (
    <>
      {other && <ActiveCall other={other} />}
      {notice && <TalkNotice text={notice} />}
    </>
  );
}

function ActiveCall({ other }: { other: PublicUser }) {
  const isPhone = useMediaQuery(PHONE);
  const isSmall = useCall(isCallSmall);
  const isDocked = useCall(state => state.docked);
  // The element that the docked stage is rendered into. While it is missing, a docked call has no
  // stage on the page.
  const dockSlot = useCall(state => state.dockSlot);
  const isInRoom = useRoom(isRoomCovering);
  const tiles = useTalkTiles('direct');
  // On a phone, the other person's video fills the call by default, because there is no room for two.
  const [focused, pick] = usePickedTile(
    'direct',
    tiles,
    isPhone ? tiles.find(({ connectionId, kind }) => connectionId !== null && kind === 'camera') : undefined,
  );
  // Kept here and not in `CallStage`, because docking or popping out mounts a different
  // `CallStage`, which would start with fresh state.
  const [isImmersive, setIsImmersive] = useState(false);
  usePreferredTalk('direct');

  const conversationId = useCall(state => (state.showChat ? state.conversationId : null));
  // Attached to the expanded layer only, which includes the chat, so full screen shows both. It is
  // null while the call is docked or small.
  const frame = useRef<HTMLDivElement>(null);
  const stage = { frame, other, isPhone, tiles, focused, pick, isImmersive, setIsImmersive };
  return (
    <>
      {/* In a 3D room, a docked call would be hidden behind the room. */}
      {(isSmall || (isDocked && isInRoom)) && <MiniCall other={other} tiles={tiles} />}
      {!isSmall && isDocked && dockSlot && createPortal(<CallStage {...stage} isDocked />, dockSlot)}
      {!isSmall && !isDocked && (
        <div ref={frame} className={styles.expanded}>
          <CallStage {...stage} />
          {conversationId && <CallChat conversationId={conversationId} other={other} />}
        </div>
      )}
    </>
  );
}

type CallChatProps = {
  conversationId: string;
  other: PublicUser;
};

function CallChat({ conversationId, other }: CallChatProps) {
  // The result of `openConversation` goes to React as the effect's own result, so it has to be
  // nothing or a clean-up function.
  useEffect(() => openConversation(conversationId), [conversationId]);
  const DirectChat = getScreen('directChat');
  return (
    <aside className={`sheet ${styles.chat}`} aria-label="Call chat">
      <DirectChat
        key={conversationId}
        conversationId={conversationId}
        other={other}
        onClose={useCall.getState().toggleChat}
      />
    </aside>
  );
}
