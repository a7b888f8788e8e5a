/*
 * Lays out the 3D preview with its buttons, the poses and emotes below it, and the choices of
 * backdrop and lighting. The view state and the preview itself come from `stage`, and this
 * component sends clicks back to it and keeps no state. Controls that need the loaded preview are
 * disabled until it exists, while the turntable, backdrop and lighting can be set before that.
 * Backdrop and lighting are stored by id, so they are converted to a position for display and back
 * to an id when chosen.
 */
import { Camera, Minus, Plus, Rotate3d } from 'lucide-react';
import type { ReactNode, RefObject } from 'react';
import { EMOTES } from '#rules/appearance/emotes.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Glass, GlassButton } from '#ui/glass/Glass.tsx';
import { BACKDROPS } from '../../preview/backdrops.ts';
import { LIGHT_MOODS } from '../../stage/lightMoods.ts';
import { Choices } from '../choices/Choices.tsx';
import type { EditorStore } from '../editing/editorStore.ts';
import styles from './stage.module.css';
import type { Stage } from './useStage.ts';

/**
 * The pose that `stage` reports is shown as pressed. Emotes are listed beside these but have no
 * pressed state, as they are played and not held as a pose.
 */
const POSES = [
  ['idle', 'Idle'],
  ['walk', 'Walk'],
  ['sit', 'Sit'],
] as const;

type StageColumnProps = {
  /**
   * Refers to the element that holds the preview. That element is rendered while loading and after
   * an error too, so the ref doesn't depend on whether the models have arrived.
   */
  host: RefObject<HTMLDivElement | null>;
  /**
   * Supplies the preview, its error, and the current pose, turning, backdrop and lighting with
   * their setters.
   */
  stage: Stage;
  /**
   * Used here just to count changes; the appearance itself is not read or edited by this column.
   */
  store: EditorStore;
  /** Shown below the error if the preview could not load. */
  retry: ReactNode;
  /**
   * Receives the snapshot that the preview took at the moment of the click. Showing it is up to
   * the parent.
   */
  onPhoto(url: string): void;
};

/** The stage with the character, and controls for its view, motion, backdrop and lighting. */
export function StageColumn({ host, stage, store, retry, onPhoto }: StageColumnProps) {
  // These two give three situations. With an error, the message and `retry` are shown; with
  // neither, the loading text; with a preview alone, nothing covers the stage. The error is
  // checked first, so a failed load is not also reported as still loading.
  const { preview, error } = stage;
  // The number is used as the key of the sparkle, so going from 4 to 5 replaces the element with a
  // new one, which lets a CSS animation on it start from the beginning. At 0 no sparkle is
  // rendered, so opening the editor doesn't trigger one before a change has been counted.
  const changes = store.useEditorState(state => state.changes);
  return (
    <div className={styles.column}>
      <div className={styles.stage}>
        <div className={styles.picture}>
          <div ref={host} className={styles.host} role="img" aria-label="Rotating 3D character preview" />
          {changes > 0 && <i key={changes} className={styles.sparkle} />}
          {error && (
            <div className={styles.message}>
              <p role="alert">{error}</p>
              {retry}
            </div>
          )}
          {!error && !preview && (
            <p className={styles.message} role="status">
              Loading 3D models...
            </p>
          )}
          <GlassButton
            className={styles.photo}
            disabled={!preview}
            onClick={() => preview && onPhoto(preview.snapshot())}
          >
            <Camera className="icon-small" />
            Take photo
          </GlassButton>
          <Glass small className={styles.tools}>
            <IconButton
              label="Turntable"
              aria-pressed={stage.isTurning}
              onClick={() => stage.setTurning(!stage.isTurning)}
            >
              <Rotate3d className="icon-small" />
            </IconButton>
            <IconButton label="Zoom out" disabled={!preview} onClick={() => preview?.zoom(1.18)}>
              <Minus className="icon-small" />
            </IconButton>
            <IconButton label="Zoom in" disabled={!preview} onClick={() => preview?.zoom(0.85)}>
              <Plus className="icon-small" />
            </IconButton>
          </Glass>
        </div>
        <fieldset className={styles.motions} aria-label="Preview animation" disabled={!preview}>
          <span>
            {POSES.map(([pose, name]) => (
              <button
                key={pose}
                type="button"
                className={styles.motion}
                aria-pressed={pose === stage.pose}
                onClick={() => stage.showPose(pose)}
              >
                {name}
              </button>
            ))}
          </span>
          <span>
            {EMOTES.map(({ id, label }) => (
              <button key={id} type="button" className={styles.motion} onClick={() => stage.playEmote(id)}>
                {id === 'no' ? 'Shake' : label}
              </button>
            ))}
          </span>
        </fieldset>
      </div>
      <div className={styles.scenery}>
        <div>
          <span className={styles.name}>Backdrop</span>
          <Choices
            kind="places"
            label="Backdrop"
            choices={BACKDROPS.map(({ id, label, swatch }) => ({
              name: label,
              text: id === 'none' ? <i className={styles.clear} /> : <i style={{ background: swatch }} />,
            }))}
            chosen={BACKDROPS.findIndex(({ id }) => id === stage.backdrop)}
            onChoose={index => stage.setBackdrop(BACKDROPS[index]?.id ?? 'cozy')}
          />
        </div>
        <div>
          <span className={styles.name}>Lighting</span>
          <Choices
            label="Lighting"
            className={styles.lights}
            choices={LIGHT_MOODS.map(({ label }) => label)}
            chosen={LIGHT_MOODS.findIndex(({ id }) => id === stage.lighting)}
            onChoose={index => stage.setLighting(LIGHT_MOODS[index]?.id ?? 'soft')}
          />
        </div>
      </div>
    </div>
  );
}
