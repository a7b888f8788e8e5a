import { type ComponentProps, useEffect, useEffectEvent, useState } from 'react';
import { MemoriesPanel } from './MemoriesPanel.tsx';
import styles from './memories.module.css';

const NUMBER_MS = 900;
const CAMERA_MS = 350;

type PhotoCountdownProps = Omit<ComponentProps<typeof MemoriesPanel>, 'photosDue'> & {
  /** Counts down for each of them, then opens the panel and takes the photo. */
  readonly photosAsked: number;
};

/** The memories of a den; from its photo booth, after everybody has had time to smile. */
export default function PhotoCountdown({ photosAsked, ...panel }: PhotoCountdownProps) {
  const [photosDue, setPhotosDue] = useState(0);
  // What is written there stays while one more photo is taken.
  const [isOpenAtOnce] = useState(photosAsked === 0);
  return (
    <>
      {(isOpenAtOnce || photosDue > 0) && <MemoriesPanel {...panel} photosDue={photosDue} />}
      {photosAsked > photosDue && <Count onOver={() => setPhotosDue(photosAsked)} />}
    </>
  );
}

function Count({ onOver }: { onOver(): void }) {
  const [count, setCount] = useState(3);
  // The room around it is drawn anew all the time, which must not hold up the count.
  const goOn = useEffectEvent(() => (count > 0 ? setCount(count - 1) : onOver()));
  useEffect(() => {
    const timer = setTimeout(() => goOn(), count > 0 ? NUMBER_MS : CAMERA_MS);
    return () => clearTimeout(timer);
  }, [count]);
  return (
    <div className={styles.countdown} role="status" aria-live="assertive" data-countdown="">
      {/* Each anew, so that it pops up again. */}
      <b key={count}>{count || '📷'}</b>
      <p>Smile! Taking a photo of the room</p>
    </div>
  );
}
