import { type ReactNode, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react';
import type { CreateSidebarStage, SidebarStage } from '#characters/stage/sidebarStage.ts';
import { getVisibleWidth } from '#characters/stage/stageLayout.ts';
import type { ServerMember } from '#contract/places/servers.ts';
import { useIsVisible } from '#core/page/useIsVisible.ts';
import { normalizeAppearance } from '#rules/appearance/normalize.ts';
import { Button } from '#ui/controls/Button.tsx';
import styles from './hangingOut.module.css';
import { PersonOnStage } from './PersonOnStage.tsx';

const WAVE_EVERY_MS = 28_000;

type CharacterStageProps = {
  /** Returns null if 3D is unavailable. Then `faces` is shown. */
  load: () => Promise<CreateSidebarStage | null>;
  faces: ReactNode;
  people: readonly ServerMember[];
  /** False while the stage must not load or draw, for example because a dialog covers it. */
  active: boolean;
  onPerson(member: ServerMember): void;
};

/** Shows these people as 3D characters. Loads and draws nothing while the stage is hidden. */
export default function CharacterStage(props: CharacterStageProps) {
  const [attempt, setAttempt] = useState(0);
  return <Attempt key={attempt} {...props} onRetry={() => setAttempt(attempt + 1)} />;
}

function Attempt({
  load,
  faces,
  people,
  active,
  onPerson,
  onRetry,
}: CharacterStageProps & { onRetry(): void }) {
  const box = useRef<HTMLDivElement>(null);
  const isSeen = useIsVisible(box) && active;
  const [wasVisible, setWasVisible] = useState(isSeen);
  if (isSeen && !wasVisible) setWasVisible(true);
  const [stage, setStage] = useState<SidebarStage>();
  const [isUnavailable, setIsUnavailable] = useState(false);
  const [error, setError] = useState('');

  const fail = useEffectEvent((failure: unknown) => {
    console.warn('[people] No character scene.', failure);
    setError('Could not load character scene.');
  });
  const create = useEffectEvent(async (container: HTMLElement) => {
    const createStage = await load();
    if (!createStage) setIsUnavailable(true);
    return createStage?.(container, setError);
  });
  useEffect(() => {
    if (!wasVisible || !box.current) return;
    let isOpen = true;
    let made: SidebarStage | undefined;
    create(box.current).then(
      created => {
        if (!isOpen) {
          created?.dispose();
          return;
        }
        made = created;
        setStage(created);
      },
      failure => isOpen && fail(failure),
    );
    return () => {
      isOpen = false;
      made?.dispose();
    };
  }, [wasVisible]);

  const figures = people.map(({ id, characterAppearance }) => ({
    id,
    appearance: normalizeAppearance(characterAppearance),
  }));
  // Update the people before anyone can press their names. The list is a new array on every
  // render, so compare its contents.
  const content = JSON.stringify(figures);
  const setPeople = useEffectEvent(() => {
    stage?.setPeople(figures).catch(fail);
  });
  // biome-ignore lint/correctness/useExhaustiveDependencies: see above
  useLayoutEffect(setPeople, [stage, content]);
  useLayoutEffect(() => {
    stage?.setPaused(!isSeen);
  }, [stage, isSeen]);
  const [firstId] = people.map(({ id }) => id);
  useEffect(() => {
    if (!stage || !isSeen) return;
    const timer = setInterval(() => stage.wave(firstId), WAVE_EVERY_MS);
    return () => clearInterval(timer);
  }, [stage, isSeen, firstId]);

  if (isUnavailable) return faces;
  return (
    <div className={styles.figures} onPointerEnter={() => stage?.wave()}>
      {/* Hidden after an error, because browsers show a white area if the graphics context is lost. */}
      <div ref={box} className={styles.scene} aria-hidden="true" hidden={error !== ''} />
      {error ? (
        <p role="alert">
          Character scene unavailable
          <Button size="small" title={error} onClick={onRetry}>
            Try again
          </Button>
        </p>
      ) : stage ? (
        <ul aria-label="Online members">
          {people.map((person, place) => (
            // As wide as the character's space, so that the name is below it.
            <li
              key={person.id}
              style={{ '--width': getVisibleWidth(people.length, Boolean(figures[place]?.appearance.pet)) }}
            >
              <PersonOnStage
                person={person}
                onFocus={() => stage.wave(person.id)}
                onClick={() => {
                  stage.wave(person.id);
                  onPerson(person);
                }}
              />
            </li>
          ))}
        </ul>
      ) : (
        <p role="status">Getting comfy...</p>
      )}
    </div>
  );
}
