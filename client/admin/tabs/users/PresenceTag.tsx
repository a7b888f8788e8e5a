/*
 * Shows an account's state as one tag. Disabled outranks online, so a disabled account that is
 * still connected reads `Disabled`.
 */
import { Tag } from '#ui/marks/Tag.tsx';

type PresenceTagProps = { readonly disabled: boolean; readonly online: boolean };

export const PresenceTag = ({ disabled, online }: PresenceTagProps) => (
  <Tag size="large" kind={disabled ? 'bad' : online ? 'ok' : undefined}>
    {disabled ? 'Disabled' : online ? 'Online' : 'Offline'}
  </Tag>
);
