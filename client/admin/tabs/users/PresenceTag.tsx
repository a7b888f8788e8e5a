import { Tag } from '#ui/marks/Tag.tsx';

type PresenceTagProps = { readonly disabled: boolean; readonly online: boolean };

/** Whether an account is disabled, online or offline. */
export const PresenceTag = ({ disabled, online }: PresenceTagProps) => (
  <Tag size="large" kind={disabled ? 'bad' : online ? 'ok' : undefined}>
    {disabled ? 'Disabled' : online ? 'Online' : 'Offline'}
  </Tag>
);
