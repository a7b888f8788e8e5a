import { Glass } from '#ui/glass/Glass.tsx';
import type { CameraView } from '../../scene/loungeScene.ts';
import { useRoomView, useRoomViewStore } from '../roomView.ts';
import styles from './bar.module.css';
import { KeyGuide } from './KeyGuide.tsx';

const SEATED_VIEWS: readonly (readonly [CameraView, string])[] = [
  ['follow', 'Focus'],
  ['overview', 'Overview'],
];

/** From where one sees the room. */
export function CameraViews() {
  const store = useRoomViewStore();
  const scene = useRoomView(view => view.scene);
  const cameraView = useRoomView(view => view.cameraView);
  const isFirstPerson = useRoomView(view => view.isFirstPerson);
  const isTvFocused = useRoomView(view => view.isTvFocused);
  const isSeated = useRoomView(view => view.isSeated);
  return (
    <div className={styles.views}>
      <Glass>
        <KeyGuide />
      </Glass>
      <Glass role="group" aria-label="Camera view">
        {isSeated &&
          SEATED_VIEWS.map(([name, text]) => (
            <button
              key={name}
              type="button"
              aria-pressed={cameraView === name && !isTvFocused}
              onClick={() => scene?.setView(name)}
            >
              {text}
            </button>
          ))}
        <button
          type="button"
          data-tip="First person view (V)"
          aria-pressed={isFirstPerson}
          onClick={() => {
            store.setState({ isFirstPerson: !isFirstPerson });
            scene?.focus();
          }}
        >
          First person
        </button>
      </Glass>
    </div>
  );
}
