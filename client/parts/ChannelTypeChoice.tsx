/*
 * Lets the user choose between a text and a voice channel with two chips; the parent holds the
 * choice and passes it back as `type`.
 */
import type { ChannelType } from '#contract/places/servers.ts';
import { Chip } from '#ui/controls/Chip.tsx';

type ChannelTypeChoiceProps = {
  type: ChannelType;
  onChange(type: ChannelType): void;
};

export const ChannelTypeChoice = ({ type, onChange }: ChannelTypeChoiceProps) => (
  <div className="row">
    <Chip aria-pressed={type === 'Text'} onClick={() => onChange('Text')}>
      # Text
    </Chip>
    <Chip aria-pressed={type === 'Voice'} onClick={() => onChange('Voice')}>
      🔊 Voice
    </Chip>
  </div>
);
