import { type ComponentProps, useEffect, useEffectEvent, useState } from 'react';
import { MemoriesPanel } from './MemoriesPanel.tsx';
import styles from './memories.module.css';

const NUMBER_MS = 900;
const CAMERA_MS = 350;

type PhotoCountdownProps = Omit<ComponentProps<typeof MemoriesPanel>, 'photosDue'> & {
  /** Increase this to take a photo: a countdown runs, then the panel opens with the photo. */
  readonly photosAsked: number;
};

/**
 * Adds a countdown to the memories panel. It runs before each photo from the photo booth, so that
 * everyone has time to smile.
 */
export default function PhotoCountdown({ photosAsked, ...panel }: PhotoCountdownProps) {
  const [photosDue, setPhotosDue] = useState(0);
  // An open panel stays open during the countdown for another photo, so that unsent text is kept.
  const [isOpenWithoutPhoto] = useState(photosAsked === 0);
  return (
    <>
      {(isOpenWithoutPhoto || photosDue > 0) && <MemoriesPanel {...panel} photosDue={photosDue} />}
      {photosAsked > photosDue && <Count onOver={() => setPhotosDue(photosAsked)} />}
    </>
  );
}

function Count({ onOver }: { onOver(): void }) {
  const [count, setCount] = useState(3);
  // The room re-renders all the time, which must not restart the timer.
  const countDown = useEffectEvent(() => (count > 0 ? setCount(count - 1) : onOver()));
  useEffect(() => {
    const timer = setTimeout(() => countDown(), count > 0 ? NUMBER_MS : CAMERA_MS);
    return () => clearTimeout(timer);
  }, [count]);
  return (
    <div className={styles.countdown} role="status" aria-live="assertive" data-countdown="">
      {/* The key makes each number a new element, so that its animation plays again. */}
      <b key={count}>{count || '📷'}</b>
      <p>Smile! Taking a photo of the room</p>
    </div>
  );
}
