/*
 * Offers a voice and a video call to one person, both through the same handler. `start` serves
 * here only as a sign that calling is possible, because the call itself goes through `callPerson`.
 */
import { Phone, Video } from 'lucide-react';
import type { PublicUser } from '#contract/people/session.ts';
import { callPerson } from '#core/navigation/goTo.ts';
import { useDirectCalls } from '#core/people/directCalls.ts';
import { IconButton } from '#ui/controls/IconButton.tsx';

type CallButtonsProps = {
  /** Must be a friend. */
  person: PublicUser;
  onCalled(): void;
};

export function CallButtons({ person, onCalled }: CallButtonsProps) {
  const { busy, start } = useDirectCalls();
  if (!start) return null;
  const call = (video: boolean) => {
    // Not awaited, so `onCalled` runs at once and doesn't wait for an answer.
    void callPerson(person, { video });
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
