/*
 * Collects chosen files with a preview URL for each, then uploads them one after another and sends
 * each through the conversation. The object URL doubles as the identity of an item: progress
 * updates and removal both find it by URL. A file leaves the list only once its message has been
 * sent, so after a failure the rest stay for another try.
 */
import { useEffect, useRef, useState } from 'react';
import type { Conversation, Message } from '#core/messages/conversation.ts';
import { mediaUrl } from '#core/origins.ts';
import { uploadFile } from '#core/requests/upload.ts';
import { copyKnownSize } from '../message/attachment/pictureSizes.ts';
import { sendErrorText } from '../sendErrorText.ts';
import { acceptFiles, attachmentKind, outgoing, type PendingAttachment } from './tray.ts';
import { useUnsent } from './unsent.ts';

/** The files that wait to be sent, and their sending. */
export function useTray(conversation: Conversation) {
  const [items, setItems] = useState<readonly PendingAttachment[]>([]);
  const [isBusy, setBusy] = useState(false);
  const [error, setError] = useState('');

  // Every preview URL that hasn't been revoked yet. A ref keeps the same set across renders, so
  // the cleanup on unmount also finds files added later.
  const urls = useRef(new Set<string>());
  useEffect(() => {
    const open = urls.current;
    return () => {
      for (const url of open) URL.revokeObjectURL(url);
    };
  }, []);

  function add(files: Iterable<File>): void {
    const { accepted, error: refusal } = acceptFiles([...files]);
    setError(refusal);
    const added = accepted.map(file => {
      const url = URL.createObjectURL(file);
      urls.current.add(url);
      return { file, url, kind: attachmentKind(file.type), progress: 0 };
    });
    setItems(before => [...before, ...added]);
  }

  function remove({ url }: PendingAttachment): void {
    URL.revokeObjectURL(url);
    urls.current.delete(url);
    setItems(before => before.filter(item => item.url !== url));
  }

  /** Sends every file as a message of its own, the first with the text. What arrives meanwhile waits for the next time. */
  async function send(text: string, replyTo: Message | null): Promise<void> {
    setBusy(true);
    setError('');
    let words = { text, replyTo };
    try {
      // Goes through the items of the render that created this function. If the second of three
      // files fails, the first is gone and the other two remain.
      for (const item of items) {
        const showProgress = (progress: number) =>
          setItems(before => before.map(other => (other.url === item.url ? { ...other, progress } : other)));
        const upload = await uploadFile(item.file, showProgress);
        // Has to run before remove() revokes the preview URL.
        copyKnownSize(item.url, mediaUrl(upload.url));
        await conversation.send(words.text, outgoing(item.file, upload), words.replyTo?.id);
        // From the second file on, the text and the reply are left out, so they aren't sent twice.
        words = { text: '', replyTo: null };
        remove(item);
      }
    } catch (failure) {
      const reason = sendErrorText(conversation, failure, 'Upload failed.');
      setError(reason);
      // Keeps the text only if no message has carried it yet.
      if (words.text) useUnsent.getState().keep(conversation.id, { ...words, error: reason });
    } finally {
      setBusy(false);
    }
  }

  return { items, isBusy, error, setError, add, remove, send };
}
