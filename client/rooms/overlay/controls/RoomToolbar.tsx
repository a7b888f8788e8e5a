/*
 * Renders the main bar of the room: the tablet, leaving, the talk buttons, the TV, memories,
 * sounds and emotes. Buttons for the 3D view call the scene, the talk buttons use the voice store,
 * and leaving or disconnecting is left to the parent's callbacks. SoundsButton keeps its setting
 * in a store outside the component, so it outlives the toolbar and is applied to each new scene.
 */
import {
  AudioLines,
  DoorOpen,
  HeadphoneOff,
  Headphones,
  Images,
  MonitorUp,
  PhoneOff,
  Tablet,
  Tv,
  Video,
} from 'lucide-react';
import { type RefObject, useEffect } from 'react';
import { create } from 'zustand';
import { useRoom } from '#core/navigation/room.ts';
import { screenShareSupport } from '#core/platform/platform.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { GlassBar } from '#ui/glass/Glass.tsx';
import { Count } from '#ui/marks/Count.tsx';
import { useBusy } from '#voice/controls/useBusy.ts';
import { useVoice } from '#voice/stores/voice.ts';
import { useRoomView } from '../roomView.ts';
import styles from './bar.module.css';
import { EmoteButton } from './EmoteButton.tsx';
import { MicrophoneButton } from './MicrophoneButton.tsx';
import { useTabletBadgeCount } from './useTabletBadgeCount.ts';

type RoomToolbarProps = {
  /** The tablet button. It gets the focus when the tablet is closed. */
  readonly tablet: RefObject<HTMLButtonElement | null>;
  /**
   * Leaves the 3D room, while the voice connection stays.
   */
  onClose(): void;
  /**
   * Ends the voice connection, unlike onClose.
   */
  onDisconnect(): void;
  /** Undefined outside dens. */
  readonly memories?: { readonly isOpen: boolean; toggle(): void };
};

export function RoomToolbar({ tablet, onClose, onDisconnect, memories }: RoomToolbarProps) {
  // Null while there is no 3D scene. The TV button then stays visible, but a click has no effect.
  const scene = useRoomView(view => view.scene);
  // The TV button asks the scene for the opposite of this value and doesn't set it. It looks
  // pressed only once the store has changed.
  const isTvFocused = useRoomView(view => view.isTvFocused);
  // Used for the mark on the button and for its tooltip. With 3 waiting, the tooltip ends in '(3
  // notifications)', and with 0 that part is left out.
  const waiting = useTabletBadgeCount();
  const openTablet = 'Open personal tablet (Q): servers, messages and settings';
  return (
    <GlassBar label="Room controls" className={styles.bar}>
      <IconButton
        ref={tablet}
        label="Open personal tablet"
        data-tip={waiting > 0 ? `${openTablet} (${waiting} notifications)` : openTablet}
        onClick={useRoom.getState().openTablet}
      >
        <Tablet />
        <Count n={waiting} />
      </IconButton>
      <IconButton label="Leave 3D room" data-tip="Leave the 3D room (stay in voice)" onClick={onClose}>
        <DoorOpen />
      </IconButton>
      <hr />
      <TalkButtons />
      <hr />
      <IconButton
        label="Focus room TV"
        className={styles.mode}
        aria-pressed={isTvFocused}
        onClick={() => scene?.setScreenFocus(!isTvFocused)}
      >
        <Tv />
      </IconButton>
      {memories && (
        <IconButton
          label="Photo memories"
          data-tip="Photo memories and guestbook"
          aria-expanded={memories.isOpen}
          onClick={memories.toggle}
        >
          <Images />
        </IconButton>
      )}
      <SoundsButton />
      <EmoteButton />
      <IconButton label="Disconnect from voice" kind="end" onClick={onDisconnect}>
        <PhoneOff />
      </IconButton>
    </GlassBar>
  );
}

/** The same buttons as in a voice channel, with labels that fit a room. */
function TalkButtons() {
  // Actions are taken with getState, because they only need to be called. The flags below use
  // selectors instead, so the buttons render again when one of them changes.
  const { toggleDeafen, toggleCamera, toggleScreen } = useVoice.getState();
  const isDeafened = useVoice(state => state.deafened);
  const isCameraOn = useVoice(state => state.cameraOn);
  const isScreenOn = useVoice(state => state.screenOn);
  // The camera and the screen each have their own busy state, so while one is switching, the other
  // button isn't marked as busy. The wrapper is there to pass 'button' to toggleCamera.
  const [isCameraBusy, switchCamera] = useBusy(() => toggleCamera('button'));
  const [isScreenBusy, switchScreen] = useBusy(toggleScreen);
  return (
    <>
      <MicrophoneButton />
      <IconButton
        data-talk-button
        label={isDeafened ? 'Undeafen' : 'Deafen'}
        kind={isDeafened ? 'off' : undefined}
        onClick={toggleDeafen}
      >
        {isDeafened ? <HeadphoneOff /> : <Headphones />}
      </IconButton>
      <IconButton
        data-talk-button
        label={isCameraOn ? 'Turn camera off' : 'Turn camera on (shown above your avatar)'}
        aria-pressed={isCameraOn}
        aria-busy={isCameraBusy}
        onClick={switchCamera}
      >
        <Video />
      </IconButton>
      {screenShareSupport().ok && (
        <IconButton
          data-talk-button
          label={isScreenOn ? 'Stop sharing screen' : 'Share your screen'}
          aria-pressed={isScreenOn}
          aria-busy={isScreenBusy}
          onClick={switchScreen}
        >
          <MonitorUp />
        </IconButton>
      )}
    </>
  );
}

/** The user's choice applies to every room until the page is closed. */
const useRoomSounds = create<{ readonly isOn: boolean }>()(() => ({ isOn: true }));

/** Mutes the sounds of the room on this device, such as steps and the crackling fire. */
function SoundsButton() {
  const scene = useRoomView(view => view.scene);
  // Read without a selector, because isOn is the store's only field.
  const { isOn } = useRoomSounds();
  // Runs when the scene or the choice changes. A scene that appears after this button, or replaces
  // another, has to be told the current choice. Without scene in the list, it would keep its own
  // default after the user had muted the sounds.
  useEffect(() => scene?.setSoundsEnabled(isOn), [scene, isOn]);
  return (
    <IconButton
      label="Toggle ambient room sounds"
      className={styles.mode}
      data-tip={isOn ? 'Mute ambient room sounds' : 'Unmute ambient room sounds'}
      aria-pressed={isOn}
      onClick={() => useRoomSounds.setState({ isOn: !isOn })}
    >
      <AudioLines />
    </IconButton>
  );
}
