import { type RefObject, useEffect, useState } from 'react';
import type { EmoteId } from '#contract/loungeHub.ts';
import { isReducedMotion } from '#core/settings/motion.ts';
import { readStored, writeStored } from '#core/storage/storage.ts';
import type { CharacterPose } from '../../body/characterBody.ts';
import { BACKDROPS } from '../../preview/backdrops.ts';
import type { CharacterPreview } from '../../preview/characterPreview.ts';
import { openPreview } from '../../preview/openPreview.ts';
import { LIGHT_MOODS } from '../../stage/lightMoods.ts';
import type { EditorStore } from '../editing/editorStore.ts';

/** A higher frame rate would only use more power. */
const MAX_FPS = 60;

/** Like `useState`, for a choice from a list that is saved on this device. */
function useDeviceChoice<Id extends string>(key: string, choices: readonly { readonly id: Id }[], usual: Id) {
  const [id, setId] = useState<Id>(() => {
    const stored = readStored(key);
    return choices.find(choice => choice.id === stored)?.id ?? usual;
  });
  useEffect(() => writeStored(key, id), [key, id]);
  return [id, setId] as const;
}

/**
 * Shows the edited appearance on the stage, or the choice that the user points at. Returns a function that unsubscribes.
 * Subscribes without React, so that changes don't re-render any component.
 */
function followAppearance(preview: CharacterPreview, { useEditorState }: EditorStore): () => void {
  const show = () => {
    const { tried, history } = useEditorState.getState();
    const appearance = tried ?? history?.appearance;
    if (appearance) preview.setAppearance(appearance);
  };
  show();
  return useEditorState.subscribe(show);
}

export function useStage(host: RefObject<HTMLElement | null>, store: EditorStore) {
  const [attempt, setAttempt] = useState(0);
  const [preview, setPreview] = useState<CharacterPreview | null>(null);
  const [error, setError] = useState('');
  const reopen = () => {
    setError('');
    setAttempt(last => last + 1);
  };
  const [pose, showPose] = useState<CharacterPose>('idle');
  const [isTurning, setTurning] = useState(() => !isReducedMotion());
  const [backdrop, setBackdrop] = useDeviceChoice('quorvel.characterBackdrop', BACKDROPS, 'cozy');
  const [lighting, setLighting] = useDeviceChoice('quorvel.characterLighting', LIGHT_MOODS, 'soft');

  // biome-ignore lint/correctness/useExhaustiveDependencies: each attempt starts again
  useEffect(() => {
    if (!host.current) return;
    const close = openPreview(host.current, {
      maxFps: MAX_FPS,
      onLost: reopen,
      onReady(opened) {
        setError('');
        setPreview(opened);
      },
      onFailure(failure) {
        // Error texts of browsers and 3D code wouldn't help the user.
        console.warn(failure);
        setError('Could not load character preview.');
      },
    });
    return () => {
      close();
      setPreview(null);
    };
  }, [host, attempt]);

  useEffect(() => preview?.setBackdrop(backdrop), [preview, backdrop]);
  useEffect(() => preview?.setLighting(lighting), [preview, lighting]);
  useEffect(() => preview?.setAutoRotate(isTurning), [preview, isTurning]);
  useEffect(() => (preview ? followAppearance(preview, store) : undefined), [preview, store]);
  useEffect(() => preview?.setPose(pose), [preview, pose]);

  return {
    preview,
    error,
    reopen,
    pose,
    showPose,
    playEmote: (id: EmoteId) => void preview?.emote(id),
    isTurning,
    setTurning,
    backdrop,
    setBackdrop,
    lighting,
    setLighting,
  };
}

export type Stage = ReturnType<typeof useStage>;
