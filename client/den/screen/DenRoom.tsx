import { type KeyboardEvent, useEffect, useEffectEvent, useRef, useState } from 'react';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { useRoom } from '#core/navigation/room.ts';
import type { SlotProps } from '#core/navigation/screens.ts';
import { emitWindowEvent } from '#core/page/windowEvents.ts';
import { useIsRoomCovered } from '#rooms/overlay/useIsRoomCovered.ts';
import { Button } from '#ui/controls/Button.tsx';
import { joinClasses } from '#ui/joinClasses.ts';
import { Dialog } from '#ui/layers/Dialog.tsx';
import { keepTabInside } from '#ui/layers/focus/keepTabInside.ts';
import { isLayerOpen } from '#ui/layers/layerStack.ts';
import { Contained } from '#ui/notices/Contained.tsx';
import gate from '../entry/gate.module.css';
import { DenLoader } from './DenLoader.tsx';
import decorating from './decorating.module.css';
import styles from './den.module.css';
import { createDenSession, NOT_OPENED } from './session/denSession.ts';
import { useDenVoice } from './useDenVoice.ts';
import { useIsDenDrawn } from './useIsDenDrawn.ts';

/** Loaded separately, because the 3D code is large. */
const OpenDen = lazyComponent(() => import('./OpenDen.tsx'));

/**
 * How long a visitor's den stays open after the room has reported the end of the visit. If the owner asked the visitor to
 * leave, an event from another connection closes the den within this time.
 */
const REMOVAL_TIMEOUT_MS = 1_500;

/** A den, the user's own or a friend's, from loading to leaving. Use a new `key` for another den. */
export default function DenRoom({ ownerId, ownerName, userId, usersById, onClose }: SlotProps['denRoom']) {
  const isOwner = ownerId === userId;
  const name = isOwner ? 'My Room' : `${ownerName}'s den`;
  const [denSession] = useState(() => createDenSession(ownerId));
  useEffect(() => denSession.start(), [denSession]);
  useEffect(OpenDen.preload, []);
  const voice = useDenVoice(ownerId, name);
  const isLoaded = denSession.useDenSessionState(({ den }) => den !== null);
  const isDecorating = denSession.useDenSessionState(({ draft }) => draft !== null);
  const loadError = denSession.useDenSessionState(state => state.error);
  const isDrawn = useIsDenDrawn();
  const isBehind = useIsRoomCovered();

  const frame = useRef<HTMLDivElement>(null);
  const isLeaving = useRef(false);
  /** Leaves the den, but asks about unsaved changes first. */
  function leave() {
    if (isLeaving.current) return;
    const proceed = () => {
      isLeaving.current = true;
      onClose();
    };
    if (!denSession.useDenSessionState.getState().draft || emitWindowEvent('den:leave-request', { proceed }))
      proceed();
  }
  const [isOver, setOver] = useState(false);
  const end = useEffectEvent(leave);
  // Closes the den after the visit. If the owner stays to finish decorating, this runs again afterwards.
  // biome-ignore lint/correctness/useExhaustiveDependencies: see above
  useEffect(() => {
    if (!isOver) return;
    const timer = setTimeout(() => end(), isOwner ? 0 : REMOVAL_TIMEOUT_MS);
    return () => clearTimeout(timer);
  }, [isOver, isDecorating, isOwner]);
  /** Handles keys while the focus is outside the room. The room handles its own keys. */
  const handleKey = ({ nativeEvent: event }: KeyboardEvent) => {
    if (event.defaultPrevented || event.isComposing || isLayerOpen() || !frame.current) return;
    keepTabInside(event, frame.current);
    if (event.key !== 'Escape') return;
    event.preventDefault();
    leave();
  };

  const [isMissing, setMissing] = useState(false);
  const error = loadError || voice.error || (isMissing && NOT_OPENED);
  if (error) return <DenFailure name={name} error={error} onClose={leave} />;
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: key presses from the elements inside arrive here
    <div
      ref={frame}
      className={joinClasses(styles.den, isDecorating && decorating.den)}
      inert={isBehind}
      onKeyDown={handleKey}
    >
      {isLoaded && voice.isReady && (
        <Contained instead={<DenFailure name={name} error={NOT_OPENED} onClose={leave} />}>
          <OpenDen
            denSession={denSession}
            name={name}
            ownerId={ownerId}
            ownerName={ownerName}
            userId={userId}
            usersById={usersById}
            // If the user never entered the room, its code couldn't be loaded.
            onClose={() => (useRoom.getState().room ? leave() : setMissing(true))}
            onOver={() => setOver(true)}
          />
        </Contained>
      )}
      {!isDrawn && <DenLoader name={name} onCancel={leave} />}
    </div>
  );
}

type DenFailureProps = { readonly name: string; readonly error: string; onClose(): void };

const DenFailure = ({ name, error, onClose }: DenFailureProps) => (
  <div className={`stage lounge-overlay den-overlay den-loading ${gate.outside}`}>
    <Dialog
      title={name}
      onClose={onClose}
      actions={
        <Button kind="primary" onClick={onClose}>
          Close
        </Button>
      }
    >
      <p role="alert">{error}</p>
    </Dialog>
  </div>
);
