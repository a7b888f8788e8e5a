/*
 * Popover that shows a server's sounds, or in their place the form for adding one. The list comes
 * from `useLoaded`, and both adding and deleting fetch it again through `reload` instead of
 * editing it locally. The action that saves a new sound is created here and handed to `AddSound`,
 * so the header's button can be disabled while it runs and can clear its last error.
 */
import { Volume2 } from 'lucide-react';
import { useState } from 'react';
import type { SoundboardSound } from '#contract/chat/media.ts';
import { useAction } from '#core/actions/useAction.ts';
import { useLoaded } from '#core/loading/useLoaded.ts';
import { hasOwnKeyboard } from '#core/platform/hasOwnKeyboard.ts';
import { api } from '#core/requests/api.ts';
import { getRefusalText } from '#core/requests/failure.ts';
import { useSettings } from '#core/settings/settings.ts';
import { DeleteSharedButton } from '#parts/DeleteSharedButton.tsx';
import { createTextFilter } from '#rules/text/foldText.ts';
import { Button } from '#ui/controls/Button.tsx';
import { SearchField } from '#ui/controls/SearchField.tsx';
import { Slider } from '#ui/controls/Slider.tsx';
import { OpenerButton } from '#ui/layers/OpenerButton.tsx';
import { Popover } from '#ui/layers/Popover.tsx';
import { EmptyHint } from '#ui/notices/EmptyHint.tsx';
import { Loaded } from '#ui/notices/Loaded.tsx';
import { useVoice } from '../stores/voice.ts';
import { AddSound } from './AddSound.tsx';
import styles from './soundboard.module.css';

type Props = {
  /**
   * The element that the popover is placed at.
   */
  readonly at: Element;
  readonly serverId: string;
  /**
   * The user's own id, which decides which sounds they can delete.
   */
  readonly userId: string;
  onClose(): void;
};

/** The server's sounds. Pressing one plays it for everyone in the voice channel. */
export default function Soundboard({ at, serverId, userId, onClose }: Props) {
  const sounds = useLoaded(serverId, {
    load: () => api.listSounds(serverId),
    getErrorText: () => 'Could not load the sounds.',
  });
  const [isAdding, setIsAdding] = useState(false);
  const saving = useAction(getRefusalText);
  // Shared by the loading and the loaded view, so the search field and the volume button are
  // already there before the sounds arrive.
  const board = { userId, onChange: sounds.reload };

  return (
    <Popover
      at={at}
      label="Soundboard"
      focusFirst={hasOwnKeyboard() ? undefined : 'button'}
      placement={{ gap: 14, align: 'center', side: 'above' }}
      className={styles.board}
      onClose={onClose}
    >
      <header>
        <h2 className="heading grow">Soundboard</h2>
        <Button
          size="small"
          kind="quiet"
          disabled={saving.busy}
          onClick={() => {
            // `saving` outlives the form. Without this reset, an error from a cancelled attempt
            // would still be shown when the form is opened again.
            saving.setOutcome(null);
            setIsAdding(!isAdding);
          }}
        >
          {isAdding ? 'Cancel' : '+ Add'}
        </Button>
      </header>
      {isAdding ? (
        <AddSound
          serverId={serverId}
          saving={saving}
          onDone={() => {
            // The form closes without waiting for the new list, which is loaded in the background.
            setIsAdding(false);
            void sounds.reload();
          }}
        />
      ) : (
        <Loaded
          from={sounds}
          loading={<Sounds {...board} />}
          empty={<EmptyHint emoji="🥁" text="No sounds yet. Add a short clip (max 5s) to get started." />}
        >
          {loaded => <Sounds {...board} sounds={loaded} />}
        </Loaded>
      )}
    </Popover>
  );
}

type SoundsProps = {
  /** Undefined while loading. */
  readonly sounds?: readonly SoundboardSound[];
  /**
   * Compared with each sound's `createdById`; only matching sounds get a delete button.
   */
  readonly userId: string;
  onChange(): Promise<void>;
};

function Sounds({ sounds, userId, onChange }: SoundsProps) {
  const [query, setQuery] = useState('');
  const finds = createTextFilter(query);
  // Stays undefined while loading, so the text about no matches can't appear before there is a
  // list to search.
  const found = sounds?.filter(({ name }) => finds(name));
  // Reloads after a failure too, so the list shows what the server really has. The returned
  // promise settles only when the reload has finished, and still rejects if the deletion failed.
  const remove = (id: SoundboardSound['id']) => api.deleteSound(id).finally(onChange);
  return (
    <>
      <div className={styles.search}>
        <SearchField
          label="Find a sound"
          placeholder="Find the perfect sound"
          value={query}
          onChange={setQuery}
          className="grow"
        />
        <VolumeButton />
      </div>
      {found?.length === 0 && <p className={styles.none}>No sounds match “{query}”.</p>}
      <div className={`${styles.grid} scroll`}>
        {found?.map(sound => (
          <div key={sound.id} className={styles.sound}>
            <button
              type="button"
              data-tip={sound.name}
              onClick={() => useVoice.getState().playSound(sound.id)}
            >
              <span aria-hidden="true">{sound.emoji}</span>
              <b className="truncate">{sound.name}</b>
            </button>
            {sound.createdById === userId && (
              <DeleteSharedButton
                name={sound.name}
                className={styles.delete}
                onDelete={() => remove(sound.id)}
              />
            )}
          </div>
        ))}
      </div>
    </>
  );
}

/**
 * The slider writes straight to the settings that this component subscribes to, so the percentage
 * and the slider follow every change without any local state.
 */
function VolumeButton() {
  // Ranges from 0 to 1 in steps of 0.05. The text rounds the percentage because the product may
  // not be a whole number: 0.55 * 100 gives slightly more than 55.
  const volume = useSettings(state => state.soundboardVolume);
  return (
    <OpenerButton
      label="Soundboard volume"
      panel={(at, close) => (
        <Popover at={at} label="Soundboard volume" onClose={close}>
          <p className={styles.volume}>Soundboard Volume — {Math.round(volume * 100)}%</p>
          <Slider
            label="Soundboard volume"
            min={0}
            max={1}
            step={0.05}
            value={volume}
            onChange={soundboardVolume => useSettings.getState().update({ soundboardVolume })}
          />
        </Popover>
      )}
    >
      <Volume2 />
    </OpenerButton>
  );
}
