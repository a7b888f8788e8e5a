/*
 * Renders the room's camera controls: the keyboard guide, the seated views and the first person
 * toggle. The seated buttons call setView on the scene, while first person is a flag in the room
 * view store that useRoomKeys also flips for the V key. The pressed states are read back from that
 * store, so the component keeps no state of its own.
 */
import { Eye, MapIcon, UserRound } from 'lucide-react';
import { Glass } from '#ui/glass/Glass.tsx';
import { useRoomView, useRoomViewStore } from '../roomView.ts';
import styles from './bar.module.css';
import { KeyGuide } from './KeyGuide.tsx';

/** Camera views for seated people. In a narrow room, their buttons only show the icons. */
const SEATED_VIEWS = [
  { view: 'follow', text: 'Focus', tip: 'Over your shoulder', Icon: UserRound },
  { view: 'overview', text: 'Overview', tip: 'The whole room', Icon: MapIcon },
] as const;

export function CameraViews() {
  const store = useRoomViewStore();
  const scene = useRoomView(view => view.scene);
  const cameraView = useRoomView(view => view.cameraView);
  const isFirstPerson = useRoomView(view => view.isFirstPerson);
  // While the TV has the focus, neither seated view is marked as pressed, whatever cameraView
  // holds.
  const isTvFocused = useRoomView(view => view.isTvFocused);
  const isSeated = useRoomView(view => view.isSeated);
  return (
    <div className={styles.views}>
      <Glass>
        <KeyGuide />
      </Glass>
      <Glass role="group" aria-label="Camera view">
        {isSeated &&
          SEATED_VIEWS.map(({ view, text, tip, Icon }) => (
            <button
              key={view}
              type="button"
              aria-label={text}
              data-tip={tip}
              aria-pressed={cameraView === view && !isTvFocused}
              onClick={() => scene?.setView(view)}
            >
              <Icon />
              <span>{text}</span>
            </button>
          ))}
        <button
          type="button"
          aria-label="First person"
          data-tip="First person view (V)"
          aria-pressed={isFirstPerson}
          onClick={() => {
            store.setState({ isFirstPerson: !isFirstPerson });
            // Takes the focus off the clicked button. Otherwise the next Space or Enter would
            // press it again.
            scene?.focus();
          }}
        >
          <Eye />
          <span>First person</span>
        </button>
      </Glass>
    </div>
  );
}
