import { Phone, Video } from 'lucide-react';
import type { PublicUser } from '#contract/people/session.ts';
import { useSocial } from '#core/messages/social.ts';
import { useDirectCalls } from '#core/people/directCalls.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';

interface CallButtonsProps {
  /** A friend. */
  person: PublicUser;
  onCalled(): void;
}

export function CallButtons({ person, onCalled }: CallButtonsProps) {
  const { busy, start } = useDirectCalls();
  if (!start) return null;
  const call = async (video: boolean) => {
    const conversationId = await useSocial.getState().openDm(person.id);
    if (conversationId !== null) start({ conversationId, other: person, video });
    onCalled();
  };
  return (
    <>
      <IconButton label="Call" data-tip="Start voice call" disabled={busy} onClick={() => call(false)}>
        <Phone />
      </IconButton>
      <IconButton label="Video" data-tip="Start video call" disabled={busy} onClick={() => call(true)}>
        <Video />
      </IconButton>
    </>
  );
}
