/*
 * Lays out the large view of a call: one focused tile with the others in a row, or a grid of all
 * tiles, with the controls around them. The tiles, the focused one and the immersive flag belong
 * to the parent, and presses here ask it to change them. Local state covers the open menu, a short
 * hint and the times that tell a tap meant for a tile from one that only brought the controls
 * back. Those times are recorded in the capture phase, before the handlers of the tiles read them.
 */
import { Expand, MessageCircle, PanelBottomClose, PictureInPicture, Shrink } from 'lucide-react';
import { type PointerEvent, type ReactNode, type RefObject, useEffect, useRef, useState } from 'react';
import type { PublicUser } from '#contract/people/session.ts';
import { useMediaQuery } from '#core/page/widths.ts';
import { useTemporary } from '#core/time/useTemporary.ts';
import { getAvatarProps } from '#parts/avatarProps.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Glass } from '#ui/glass/Glass.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { useFocusHandover } from '#ui/layers/focus/focusNear.ts';
import { useCoveredText } from '#ui/layers/focus/useCoveredText.ts';
import { Avatar } from '#ui/people/Avatar.tsx';
import { SoundUnlockButton } from '../controls/SoundUnlockButton.tsx';
import { TalkControls } from '../controls/TalkControls.tsx';
import { useIdleHide } from '../controls/useIdleHide.ts';
import { useTalkKeys } from '../controls/useTalkKeys.ts';
import { toggleFullscreen, useHideStatusBar, useIsFullscreen } from '../fullscreen.ts';
import { StopWatchingButton } from '../stage/StopWatchingButton.tsx';
import { TileGrid } from '../stage/TileGrid.tsx';
import type { TalkTile } from '../stage/tiles.ts';
import { useCall } from '../stores/call.ts';
import { SHOWN_FOR_MS } from '../stores/shortNotice.ts';
import { UserMenu, type UserMenuTarget } from '../UserMenu.tsx';
import { AlsoHeard } from './AlsoHeard.tsx';
import { CallSignal } from './CallSignal.tsx';
import { CallTile } from './CallTile.tsx';
import styles from './callScreen.module.css';
import { useCallStatus } from './callStatus.ts';
import { OtherTiles } from './OtherTiles.tsx';

type CallStageProps = {
  /** The element to show in full screen. */
  frame: RefObject<HTMLElement | null>;
  other: PublicUser;
  isPhone: boolean;
  /** True if the call is shown inside the conversation, not over everything. */
  isDocked?: boolean;
  tiles: readonly TalkTile[];
  /**
   * Undefined means that the grid is shown.
   */
  focused: TalkTile | undefined;
  /**
   * Null gives up the picked tile, which leads back to the default of the parent, if it has one,
   * or to the grid.
   */
  pick(tile: TalkTile | null): void;
  /** True if only the focused tile is shown. */
  isImmersive: boolean;
  setIsImmersive(isImmersive: boolean): void;
};

/** The controls stay visible while the mouse is over one of them, or a menu is open. */
const IN_USE = '[aria-haspopup][aria-expanded="true"], .overlay [role="dialog"], .overlay [role="menu"]';
/**
 * `data-chrome` marks the header and the foot of the stage. This selector is used only if the
 * device can hover, because touch browsers may keep `:hover` on the last tapped element and the
 * controls would then never hide.
 */
const UNDER_MOUSE = '[data-chrome]:hover';

/** Large view of everyone in the call. */
export function CallStage(props: CallStageProps) {
  const {
    frame,
    other,
    isPhone,
    isDocked = false,
    tiles,
    focused,
    pick,
    isImmersive,
    setIsImmersive,
  } = props;
  const stage = useRef<HTMLElement>(null);
  useCoveredText(stage, !isDocked);
  useFocusHandover(stage, true);
  const [menu, setMenu] = useState<UserMenuTarget | null>(null);
  const [hint, showHint] = useTemporary<string | null>(SHOWN_FOR_MS);
  // Read once without subscribing, since the stage needs the actions and not the changing state
  // beside them.
  const { setDocked, endCall } = useCall.getState();

  const hasMouse = useMediaQuery('(hover: hover)');
  // Without any picture there is nothing for the controls to cover, so they don't hide.
  const hasPicture = tiles.some(({ stream }) => stream !== null);
  const otherLeft = useCall(state => state.otherLeft);
  // Once the other person has left, the user needs the controls and the status text again. The
  // immersive view ends here, and the condition below stops the controls from hiding.
  useEffect(() => {
    if (otherLeft) setIsImmersive(false);
  }, [otherLeft, setIsImmersive]);
  const isIdle = useIdleHide(
    hasPicture && !isImmersive && !otherLeft && !(isDocked && isPhone),
    hasMouse ? `${UNDER_MOUSE}, ${IN_USE}` : IN_USE,
  );
  // Hides the status bar of a phone together with the controls, but not for a docked call, where
  // the conversation is still around it.
  useHideStatusBar(isPhone && !isDocked && (isIdle || isImmersive));
  // Escape is taken over only in the immersive view. Otherwise no extra key is passed.
  useTalkKeys('direct', isImmersive ? { Escape: () => setIsImmersive(false) } : undefined);

  // A tap that brings the controls back does nothing else. Clicks always work, because moving the mouse has already brought
  // the controls back. Keys always work, too.
  const touchedAt = useRef(Number.POSITIVE_INFINITY);
  // `performance.now()` counts from the same origin as the `timeStamp` of an event, so the two
  // times can be compared.
  const shownAt = useRef(0);
  useEffect(() => {
    if (!isIdle) shownAt.current = performance.now();
  }, [isIdle]);
  // Example: a finger touches at 5000 while the controls are hidden, and they appear at 5020. 5020
  // >= 5000, so this tap is used up. The next touch at 7000 is later than 5020 and counts. For a
  // mouse or a key, `touchedAt` is infinite and the result is false.
  const onlyShowedControls = () => shownAt.current >= touchedAt.current;
  const pressFocused = () => {
    if (onlyShowedControls()) return;
    // On a phone, a press switches between the tile alone and the tile with controls. Elsewhere it
    // goes back from the focused tile.
    if (isPhone) setIsImmersive(!isImmersive);
    else pick(null);
  };
  const pickFromRow = (tile: TalkTile) => {
    if (!onlyShowedControls()) pick(tile);
  };
  const pickFromGrid = (tile: TalkTile) => {
    if (onlyShowedControls()) return;
    pick(tile);
    // A tile picked from the grid starts with its controls visible, even if the grid was
    // immersive.
    setIsImmersive(false);
    // The docked stage on a phone is small, so picking a tile there also opens the call over
    // everything.
    if (isPhone && isDocked) setDocked(false);
  };

  // Props that are the same for each tile. `hasStream` is true as soon as the call has any screen
  // stream, whichever tile it is passed to.
  const shared = {
    other,
    hasStream: useCall(({ screenStreams }) => Object.keys(screenStreams).length > 0),
  };
  // Compares by identity, so `focused` must be an object from this very `tiles` array. A copy
  // would appear both large and in the row.
  const others = tiles.filter(tile => tile !== focused);
  const showLargest = () => {
    // A truthy result means that real full screen has taken care of the press. Otherwise the steps
    // below fill the window with a single tile instead.
    if (toggleFullscreen(frame.current)) return;
    // The immersive view needs a tile to show. The first one with a connection is chosen, and
    // without such a tile the grid stays.
    if (!focused) pick(tiles.find(({ connectionId }) => connectionId !== null) ?? null);
    setIsImmersive(!isImmersive);
  };
  return (
    <section
      ref={stage}
      className={joinClasses('stage', styles.call, isDocked && styles.docked)}
      data-idle={isIdle || undefined}
      data-immersive={isImmersive || undefined}
      data-phone={isPhone || undefined}
      data-focus={focused ? true : undefined}
      aria-label={`Call with ${other.displayName}`}
      onPointerDownCapture={({ pointerType, timeStamp }: PointerEvent) => {
        // Set on the way down to the pressed element, so the time is known before its click
        // handler runs. A pen counts like a mouse here.
        touchedAt.current = pointerType === 'touch' ? timeStamp : Number.POSITIVE_INFINITY;
      }}
      onKeyDownCapture={() => {
        // Enter on a tile also causes a click. Without this reset, the time of an earlier tap that
        // showed the controls would still be there, and the click would be ignored.
        touchedAt.current = Number.POSITIVE_INFINITY;
      }}
    >
      {focused ? (
        <CallTile
          {...shared}
          key={focused.id}
          tile={focused}
          isFull
          onPress={pressFocused}
          onMenu={setMenu}
        />
      ) : (
        <TileGrid count={tiles.length}>
          {tiles.map(tile => (
            <CallTile
              {...shared}
              key={tile.id}
              tile={tile}
              onPress={() => pickFromGrid(tile)}
              // On a phone, a shared screen is too small to read in the grid.
              onWatch={isPhone ? () => pick(tile) : undefined}
              onMenu={setMenu}
            />
          ))}
        </TileGrid>
      )}
      <header className={styles.top} data-chrome>
        <Glass className={styles.who}>
          {!isDocked && (
            <>
              <Avatar {...getAvatarProps(other)} size={28} />
              <b className="heading truncate">{other.displayName}</b>
            </>
          )}
          <WhenOtherJoined>
            <CallSignal />
          </WhenOtherJoined>
        </Glass>
        <span className="grow" />
        <CornerActions isDocked={isDocked} onFullscreen={showLargest} />
      </header>
      <div className={styles.over}>
        <CallStatus name={other.displayName} />
        {hint && (
          <Glass small role="status">
            {hint}
          </Glass>
        )}
        <WhenOtherJoined>
          <SoundUnlockButton />
        </WhenOtherJoined>
        {/* This notice is at the edge, so that its button doesn't move when other texts appear or disappear. */}
        <AlsoHeard className={`glass small ${styles.also}`} />
      </div>
      {focused && others.length > 0 && (
        <OtherTiles count={others.length} isPhone={isPhone} onShowAll={() => pick(null)}>
          {others.map(tile => (
            <CallTile
              {...shared}
              key={tile.id}
              tile={tile}
              covering
              onPress={() => pickFromRow(tile)}
              // A shared screen is too small to read in this row.
              onWatch={() => pick(tile)}
              onMenu={setMenu}
            />
          ))}
        </OtherTiles>
      )}
      <div className={styles.foot} data-chrome>
        <TalkControls
          talkKind="direct"
          label="Call controls"
          isPhone={isPhone}
          after={
            <>
              {!isDocked && <ChatButton />}
              <StopWatchingButton talkKind="direct" focused={focused} onUnfocus={() => pick(null)} />
            </>
          }
          leaveLabel="Leave call"
          onLeave={endCall}
          onReason={showHint}
        />
      </div>
      {menu && <UserMenu talkKind="direct" target={menu} onClose={() => setMenu(null)} />}
    </section>
  );
}

/**
 * Left out of a docked call, because `CallScreen` renders the chat panel only beside the expanded
 * stage.
 */
function ChatButton() {
  const isOpen = useCall(state => state.showChat);
  return (
    <IconButton label="Toggle chat" aria-pressed={isOpen} onClick={useCall.getState().toggleChat}>
      <MessageCircle />
    </IconButton>
  );
}

/**
 * Mounts its children with the first peer and unmounts them with the last, so they don't have to
 * handle a call in which nobody has joined yet.
 */
const WhenOtherJoined = ({ children }: { children: ReactNode }) =>
  useCall(({ peers }) => Object.keys(peers).length > 0) && children;

/**
 * A component of its own, so that a change of the text renders this line again and not the whole
 * stage.
 */
function CallStatus({ name }: { name: string }) {
  const text = useCallStatus(name);
  return (
    text && (
      <Glass small role="status">
        {text}
      </Glass>
    )
  );
}

type CornerActionsProps = {
  isDocked: boolean;
  onFullscreen(): void;
};

/**
 * A docked call can only be popped out. Docking is not offered in full screen, where the same
 * button that entered it is shown for leaving.
 */
function CornerActions({ isDocked, onFullscreen }: CornerActionsProps) {
  const isFullscreen = useIsFullscreen();
  // If the window already fills the screen, the full screen button would gain nothing and is
  // hidden. In real full screen it stays, because it is the way out.
  const isWindowFull = useIsWindowFull();
  const { setDocked } = useCall.getState();
  if (isDocked) {
    return (
      <Glass className={styles.corner}>
        <IconButton label="Pop out (full window)" onClick={() => setDocked(false)}>
          <PictureInPicture />
        </IconButton>
      </Glass>
    );
  }
  return (
    <Glass className={styles.corner}>
      {!isFullscreen && (
        <IconButton label="Dock to conversation" onClick={() => setDocked(true)}>
          <PanelBottomClose />
        </IconButton>
      )}
      {(isFullscreen || !isWindowFull) && (
        <IconButton label={isFullscreen ? 'Exit full screen' : 'Full screen'} onClick={onFullscreen}>
          {isFullscreen ? <Shrink /> : <Expand />}
        </IconButton>
      )}
    </Glass>
  );
}

/**
 * Allows one pixel of difference for sizes that are rounded when the page is scaled. On a screen
 * of 1920 by 1080, a window of 1919 by 1079 counts as full, and one of 1918 by 1080 doesn't.
 */
const coversScreen = () =>
  window.matchMedia('(display-mode: fullscreen)').matches ||
  (window.innerWidth >= screen.width - 1 && window.innerHeight >= screen.height - 1);

/** True if the window already fills the whole screen. */
function useIsWindowFull(): boolean {
  // The function itself is passed, so React calls it for the first render only. Later values come
  // from the resize listener.
  const [isFull, setIsFull] = useState(coversScreen);
  useEffect(() => {
    const update = () => setIsFull(coversScreen());
    window.addEventListener('resize', update);
    return () => window.removeEventListener('resize', update);
  }, []);
  return isFull;
}
