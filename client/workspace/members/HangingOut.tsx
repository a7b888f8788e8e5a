/*
 * Draws the people who are online as a small scene that folds into a one-line bar. `HangingOut`
 * cuts the list to the first few, and `Stage` turns them into an empty-state message, 3D
 * characters or plain faces. A click on a person leads to `showProfile` in either form. The fold
 * is stored on the device, while the 3D stage is held at module level, so it can outlive the
 * components.
 */
import { ArrowUpRight, ChevronsDownUp, House } from 'lucide-react';
import { useState } from 'react';
import type { ServerMember } from '#contract/places/servers.ts';
import { lazyComponent } from '#core/lazy/lazyComponent.ts';
import { useChat } from '#core/messages/chat.ts';
import { canVisitDens, visitOwnDen } from '#core/navigation/denVisit.ts';
import { useNavigation } from '#core/navigation/navigation.ts';
import { openDialog, useOpenDialogs } from '#core/navigation/screens.ts';
import { has3d } from '#core/platform/has3d.ts';
import { useSettings } from '#core/settings/settings.ts';
import { readStored, writeStored } from '#core/storage/storage.ts';
import { getAvatarProps } from '#parts/avatarProps.ts';
import { HomeFace } from '#parts/HomeFace.tsx';
import { Button } from '#ui/controls/Button.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { LiveDot } from '#ui/marks/LiveSigns.tsx';
import { Faces } from '#ui/people/Faces.tsx';
import styles from './hangingOut.module.css';
import { PersonOnStage } from './PersonOnStage.tsx';
import { reuseStage } from './reuseStage.ts';

const CharacterStage = lazyComponent(() => import('./CharacterStage.tsx'));

/** The storage key. Its value is "1" while the stage is hidden on this device. */
const COLLAPSED_KEY = 'quorvel.loungeStageCollapsed';
const ON_STAGE = 3;
/**
 * One shared array, so that the `people` prop keeps its identity across renders while it is
 * unknown who is online.
 */
const NOBODY: readonly ServerMember[] = [];

/**
 * Wrapped once at module level, because `reuseStage` holds the kept stage in its closure: a
 * wrapper made during a render would lose it. The import runs only when a new stage has to be
 * built.
 */
const createStage = reuseStage(async (container, onError) => {
  const { createSidebarStage } = await import('#characters/stage/sidebarStage.ts');
  return createSidebarStage(container, onError);
});
const loadSidebarStage = async () => (has3d() ? createStage : null);

const showProfile = (person: ServerMember) => openDialog('profileCard', { person });

type HangingOutProps = {
  /** Undefined until it is known who is online. */
  online: readonly ServerMember[] | undefined;
};

/** A small scene with the first few people who are online. */
export function HangingOut({ online }: HangingOutProps) {
  // Anything but "1" starts open, including a device with nothing stored.
  const [isCollapsed, setCollapsed] = useState(() => readStored(COLLAPSED_KEY) === '1');
  const collapse = (next: boolean) => {
    writeStored(COLLAPSED_KEY, next ? '1' : '0');
    setCollapsed(next);
  };
  const first = online?.slice(0, ON_STAGE);
  // With 5 people online this is 2, with 2 it is -1, and while the list is unknown it is -3. The
  // footer shows it only above zero.
  const more = (online?.length ?? 0) - ON_STAGE;
  // Stays undefined while the list is unknown, so no number appears. An empty list still gives "0
  // online".
  const count = online && `${online.length} online`;
  if (isCollapsed) {
    return (
      <button type="button" aria-expanded={false} className={styles.bar} onClick={() => collapse(false)}>
        {first && <Faces people={first.map(one => ({ id: one.id, ...getAvatarProps(one) }))} size={24} />}
        <b>Hanging out</b>
        <small>{count}</small>
      </button>
    );
  }
  return (
    <section aria-label="Hanging out" className={styles.hangingOut}>
      <header>
        <LiveDot />
        <b>Hanging out</b>
        <small className="grow">{count}</small>
        <IconButton label="Hide the stage" aria-expanded={true} onClick={() => collapse(true)}>
          <ChevronsDownUp className="icon-small" />
        </IconButton>
      </header>
      <Stage people={first} />
      <footer>
        <small className={`grow ${styles.more}`}>
          {more > 0 && (
            <>
              +{more} more <span>in the member list</span>
            </>
          )}
        </small>
        {canVisitDens() && (
          <Button
            size="small"
            kind="quiet"
            onClick={() => {
              // The members panel may itself be lying over the chat, so the drawers are closed
              // before the visit starts.
              useNavigation.getState().closeDrawers();
              visitOwnDen();
            }}
          >
            <House className="icon-small" /> Open My Room <ArrowUpRight className="icon-tiny" />
          </Button>
        )}
      </footer>
    </section>
  );
}

function Stage({ people }: { people: readonly ServerMember[] | undefined }) {
  const wantsCharacters = useSettings(state => state.show3dCharacters);
  // Reduced to a boolean: a second dialog on top of the first changes nothing here.
  const isUnderDialog = useOpenDialogs(open => Object.keys(open).length > 0);
  // Load the messages first. The 3D models are large, and would delay them on a slow connection.
  const areMessagesLoaded = useChat(({ activeId: id, messages }) => !id || messages[id] !== undefined);
  // An unknown list is undefined and does not match, so the quiet message waits until it is
  // certain that nobody is online. The return must stay below the hooks, which React needs in the
  // same order on every render.
  if (people?.length === 0) {
    return (
      <div className={styles.stage}>
        <p>
          <span aria-hidden="true">☾</span>
          <b>A quiet moment</b>
          Your crew appears here when online.
        </p>
      </div>
    );
  }
  // Used in two places: handed to `CharacterStage` for when 3D is unavailable, and drawn directly
  // when the user has turned the characters off. Undefined while the list is unknown.
  const faces = people && <AvatarsAtDusk people={people} />;
  return (
    <div className={styles.stage}>
      <i className={styles.moon} />
      {wantsCharacters ? (
        <CharacterStage
          load={loadSidebarStage}
          faces={faces}
          people={people ?? NOBODY}
          active={areMessagesLoaded && !isUnderDialog}
          onPerson={showProfile}
        />
      ) : (
        faces
      )}
    </div>
  );
}

/** Shown instead of the characters if the user has turned them off or 3D is unavailable. */
const AvatarsAtDusk = ({ people }: { people: readonly ServerMember[] }) => (
  <>
    <i className={styles.rug} />
    <ul>
      {people.map(person => (
        <li key={person.id}>
          <PersonOnStage person={person} onClick={() => showProfile(person)}>
            <HomeFace person={person} />
          </PersonOnStage>
        </li>
      ))}
    </ul>
  </>
);
