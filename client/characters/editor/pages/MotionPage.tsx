/*
 * Lets the user choose how the character walks, idles and sits, its signature emote, and which
 * emotes are offered in rooms. The first four are changes to the edited appearance and are shown
 * in the preview once chosen. The emote menu belongs to the device instead, so it bypasses the
 * appearance and goes through the props.
 */
import type { EmoteId } from '#contract/loungeHub.ts';
import { EMOTES } from '#rules/appearance/emotes.ts';
import { MOTION_STYLES } from '#rules/appearance/extras.ts';
import { Chip } from '#ui/controls/Chip.tsx';
import { WHEEL_SIZE } from '../../emoteWheel.ts';
import { AppearanceChoices } from '../choices/AppearanceChoices.tsx';
import styles from '../choices/choices.module.css';
import { useEditedAppearance, useEditor } from '../editing/editorContext.ts';
import { Section } from './rows.tsx';

/**
 * Each entry holds the pose to preview, which is also the key in `MOTION_STYLES`, then the visible
 * name, then the field of the appearance that stores the choice.
 */
const MOTIONS = [
  ['walk', 'Walk', 'walkStyle'],
  ['idle', 'Idle', 'idleStyle'],
  ['sit', 'Sit', 'sitStyle'],
] as const;

type MotionPageProps = {
  /** Emotes that rooms offer on this device. */
  emoteMenu: readonly EmoteId[];
  /**
   * Adds the emote if it is missing from the menu and removes it otherwise. A request to remove
   * the last one has no effect.
   */
  onToggleEmote(id: EmoteId): void;
};

/**
 * When the menu is full, chips outside it are disabled but chosen ones still work, so the user can
 * free a place. The check uses `>=`, so a menu that is somehow longer than `WHEEL_SIZE` can't grow
 * further either.
 */
export function MotionPage({ emoteMenu, onToggleEmote }: MotionPageProps) {
  const { showPose, playEmote } = useEditor();
  const appearance = useEditedAppearance();
  return (
    <>
      {MOTIONS.map(([pose, name, field]) => (
        <Section key={pose} title={name}>
          <AppearanceChoices
            label={name}
            choices={MOTION_STYLES[pose]}
            chosen={appearance[field]}
            changeTo={index => ({ [field]: index })}
            onChosen={() => showPose(pose)}
          />
        </Section>
      ))}
      <Section title="Signature emote">
        <AppearanceChoices
          label="Signature emote"
          className={styles.oneLine}
          choices={['None', ...EMOTES.map(({ emoji, label }) => ({ text: emoji, name: label }))]}
          chosen={appearance.signature}
          changeTo={index => ({ signature: index })}
          onChosen={index => {
            // 'None' is placed before the emotes, so stored numbers are one higher than positions
            // in `EMOTES`. Choice 1 plays `EMOTES[0]`, while choice 0 looks up position -1, finds
            // undefined and plays nothing.
            const emote = EMOTES[index - 1];
            if (emote) playEmote(emote.id);
          }}
        />
      </Section>
      <Section
        title={
          <>
            Emote menu in rooms{' '}
            <small>
              ({emoteMenu.length}/{WHEEL_SIZE}, this device)
            </small>
          </>
        }
      >
        <fieldset className={styles.chips} aria-label="Emote menu in rooms">
          {EMOTES.map(({ id, emoji, label }) => (
            <Chip
              key={id}
              aria-pressed={emoteMenu.includes(id)}
              disabled={emoteMenu.length >= WHEEL_SIZE && !emoteMenu.includes(id)}
              onClick={() => onToggleEmote(id)}
            >
              {emoji} {label}
            </Chip>
          ))}
        </fieldset>
      </Section>
    </>
  );
}
