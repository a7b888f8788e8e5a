import type { OutgoingAttachment } from '#contract/talk/messages.ts';
import { retry } from '#core/async.ts';
import type { Conversation } from '#core/messages/conversation.ts';
import { failureText, fateOf, UNREACHABLE } from '#core/requests/failure.ts';
import { learnWhatArrived, newestBefore } from './arrivals.ts';
import { changeDraft, unsentWords } from './drafts.ts';
import { changeFlight, isInFlight } from './sendDraft.ts';

const LOOK_AGAIN_MS = 1_000;

/**
 * Sends a GIF or sticker as a message of its own. What is being written stays. Nothing of it can come back to the field,
 * so it is on its way until the conversation has told whether it was posted: only then is there a reason to choose it
 * once more.
 */
export async function sendMedia(conversation: Conversation, media: OutgoingAttachment): Promise<void> {
  const { id, kind, state, send } = conversation;
  const showError = (error: string) => changeDraft(id, draft => ({ ...draft, error }));
  changeDraft(id, draft => ({ ...draft, chat: { kind, id }, error: '' }));
  const sent = { ...unsentWords(''), attachmentUrl: media.url, after: await newestBefore(conversation) };
  changeFlight(id, [], [sent]);
  try {
    await send('', media);
  } catch (failure) {
    console.error('Could not send media', failure);
    const isLost = fateOf(failure) === 'unknown';
    if (isLost) {
      showError(UNREACHABLE);
      await retry(LOOK_AGAIN_MS, async () => {
        const isKnown = state().connected && (await learnWhatArrived(id));
        return isKnown || !isInFlight(id, sent);
      });
    }
    if (!isInFlight(id, sent)) showError('');
    else if (kind === 'direct' || isLost) showError('Could not send the media. Please try again.');
    // What the server has said itself is shown already.
    else if (!state().refusal) showError(failureText(failure));
  }
  changeFlight(id, [sent], []);
}
