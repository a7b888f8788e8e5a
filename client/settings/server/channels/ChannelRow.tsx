/*
 * Draws one channel as a row that can be edited in place, moved, given a room theme or type, and
 * deleted. The row keeps no state of its own beyond a reference to its edit button: the draft, the
 * busy state and the changes come from the shared organizer. Pressing the pencil hands a draft to
 * the organizer, which turns the name and topic into fields; saving or cancelling moves the focus
 * back to that button first. Only the channel type is changed elsewhere, in a separate dialog.
 */
import { Check, Hash, Pencil, Volume2 } from 'lucide-react';
import { useRef } from 'react';
import type { Channel, ChannelCategory } from '#contract/places/servers.ts';
import { openDialog } from '#core/navigation/screens.ts';
import { ROOM_THEMES } from '#parts/roomThemes.ts';
import { Button } from '#ui/controls/Button.tsx';
import { Field } from '#ui/controls/Field.tsx';
import { IconButton } from '#ui/controls/IconButton.tsx';
import { Select } from '#ui/controls/lists/Select.tsx';
import { isTypingOutside } from '#ui/layers/focus/isTypingOutside.ts';
import { createFieldKeyHandler } from '../fieldKeys.ts';
import { NAME_MAX_LENGTH } from '../OverviewPage.tsx';
import { Arrows } from './Arrows.tsx';
import styles from './channels.module.css';
import { DeleteButton } from './DeleteButton.tsx';
import type { Organizer } from './useOrganizer.ts';

const TOPIC_MAX_LENGTH = 200;

/**
 * Each `field` is both the key read from the draft and the key written back on typing, so it must
 * match a property of the draft. The name is the field that takes the focus when editing starts.
 */
const FIELDS = [
  { field: 'name', text: 'Channel name', maxLength: NAME_MAX_LENGTH },
  { field: 'topic', text: 'Channel topic (optional)', maxLength: TOPIC_MAX_LENGTH },
] as const;

/**
 * Puts the choice without a 3D room ahead of the themes. The chosen `value` is passed to the
 * organizer as it is.
 */
const VOICE_KINDS = [{ value: 'None', text: 'Flat voice' }, ...ROOM_THEMES] as const;

/** Value of the option "No category". */
const NO_CATEGORY = '';

type ChannelRowProps = {
  channel: Channel;
  /** Sorted by position. */
  categories: readonly ChannelCategory[];
  /**
   * Position among the channels of the same type in the same category, not in the whole list.
   */
  isFirst: boolean;
  isLast: boolean;
  organizer: Organizer;
};

export function ChannelRow({ channel, categories, isFirst, isLast, organizer }: ChannelRowProps) {
  const { id, name, type, topic, categoryId, roomTheme } = channel;
  const { isBusy, editedChannel, editChannel } = organizer;
  // Null unless the organizer's single draft belongs to this channel, so at most one row shows
  // fields. A channel without a topic enters its draft with an empty text, which keeps the field
  // controlled.
  const edited = editedChannel?.id === id ? editedChannel : null;
  const editButton = useRef<HTMLButtonElement>(null);

  // Moves the focus to the edit button before the fields disappear, as they would take it with
  // them. That button is present in both states, so keyboard users keep their place in the row.
  const close = (leave: () => void) => {
    editButton.current?.focus();
    leave();
  };
  // Ends editing at once, without waiting for the server.
  const save = () => close(organizer.saveChannel);
  // True only if the channel's own category is managed for bots, which hides the channel type
  // button. A channel without a category has null here, matches no category and keeps the button.
  const isBots = categories.some(category => category.id === categoryId && category.isBots);
  // The list shows the categories in the order they have on the page. A select needs a plain
  // value, so null is turned into `NO_CATEGORY` for display and back into null when the user picks
  // that option.
  const choices = [
    { value: NO_CATEGORY, text: 'No category' },
    ...categories.map(category => ({ value: category.id, text: category.name })),
  ];
  return (
    <li className={styles.channel}>
      {type === 'Voice' ? <Volume2 /> : <Hash />}
      {edited ? (
        <div className={styles.edit}>
          {FIELDS.map(({ field, text, maxLength }) => (
            <Field
              key={field}
              // Don't take the focus from someone who is typing elsewhere: if the server refuses a text, the fields
              // open again by themselves.
              autoFocus={field === 'name' && !isTypingOutside()}
              size="small"
              aria-label={text}
              placeholder={text}
              maxLength={maxLength}
              value={edited[field] ?? ''}
              onChange={event => editChannel({ ...edited, [field]: event.target.value })}
              onKeyDown={createFieldKeyHandler(save, () => close(() => editChannel(null)))}
            />
          ))}
        </div>
      ) : (
        <span className="grow">
          <b className="truncate" title={name}>
            {name}
          </b>
          {topic && (
            <small className="truncate" title={topic}>
              {topic}
            </small>
          )}
        </span>
      )}
      <div className={styles.controls}>
        {type === 'Voice' && (
          <Select
            size="small"
            aria-label={`3D room theme for ${name}`}
            tip="3D room theme"
            value={roomTheme}
            choices={VOICE_KINDS}
            disabled={isBusy}
            onChange={theme => void organizer.setRoomTheme(id, theme)}
          />
        )}
        {type === 'Text' && !isBots && (
          <Button
            size="small"
            aria-label={`Channel type for ${name}`}
            disabled={isBusy}
            onClick={() => openDialog('channelType', { channel })}
          >
            Channel type
          </Button>
        )}
        <Arrows
          up="Move up"
          down="Move down"
          isFirst={isFirst}
          isLast={isLast}
          isBusy={isBusy}
          onMove={step => organizer.moveChannel(channel, step)}
        />
        <Select
          size="small"
          aria-label="Move to category"
          tip="Move to category"
          value={categoryId ?? NO_CATEGORY}
          choices={choices}
          disabled={isBusy}
          onChange={chosen => organizer.moveToCategory(channel, chosen === NO_CATEGORY ? null : chosen)}
        />
        <IconButton
          ref={editButton}
          label={edited ? 'Save' : 'Edit channel'}
          onClick={() => (edited ? save() : editChannel({ id, name, topic: topic ?? '' }))}
        >
          {edited ? <Check /> : <Pencil />}
        </IconButton>
        <DeleteButton
          label="Delete channel"
          id={id}
          organizer={organizer}
          onDelete={organizer.deleteChannel}
        />
      </div>
    </li>
  );
}
