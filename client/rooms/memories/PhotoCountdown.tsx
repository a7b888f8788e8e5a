import { type ComponentProps, useEffect, useEffectEvent, useState } from 'react';
import { MemoriesPanel } from './MemoriesPanel.tsx';
import styles from './memories.module.css';

const NUMBER_MS = 900;
const CAMERA_MS = 350;

type PhotoCountdownProps = Omit<ComponentProps<typeof MemoriesPanel>, 'snapOnOpen'> & {
  /** Counts down before the panel opens with a new photo, so that everyone has time to smile. */
  readonly autoSnap: boolean;
};

/** Opens the memories panel, for a photo from the photo booth after a countdown. */
export default function PhotoCountdown({ autoSnap, ...panel }: PhotoCountdownProps) {
  const [isCounting, setCounting] = useState(autoSnap);
  if (isCounting) return <Count onOver={() => setCounting(false)} />;
  return <MemoriesPanel {...panel} snapOnOpen={autoSnap} />;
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
