import type { UploadResult } from '#contract/chat/media.ts';
import { API_BASE } from '../platform/origins.ts';
import { awake } from './connections.ts';
import { Failure, isRefused, UnreadableFile } from './failure.ts';
import { createNoAnswerFailure, readRestAnswer } from './restAnswer.ts';
import { renewToken } from './session/refresh.ts';
import { getAccessToken } from './session/tokens.ts';

/** Told the fraction sent so far. */
export type OnProgress = (fraction: number) => void;

/** However long a large file takes, an upload ends when nothing of it has moved for this long. */
const STALLED_AFTER_MS = 30_000;

const canBeRead = (file: File): Promise<boolean> =>
  file
    .slice(0, 1)
    .arrayBuffer()
    .then(
      () => true,
      () => false,
    );

/** Sends one file. Repairs an expired token once, like every other request. */
export async function uploadFile<Answer = UploadResult>(
  file: File,
  onProgress?: OnProgress,
  path = '/api/uploads',
): Promise<Answer> {
  await awake();
  const token = getAccessToken();
  const send = () => sendFile(file, onProgress, path) as Promise<Answer>;
  try {
    return await send();
  } catch (error) {
    const expired = error instanceof Failure && error.status === 401;
    if (expired && (await renewToken(token))) return send();
    // For the browser, that is a request without an answer.
    if (!isRefused(error) && !(await canBeRead(file))) throw new UnreadableFile();
    throw error;
  }
}

/** Only this older kind of request tells how much of a body has been sent. */
function sendFile(file: File, onProgress: OnProgress | undefined, path: string): Promise<unknown> {
  const request = new XMLHttpRequest();
  let stalled: ReturnType<typeof setTimeout>;
  const moved = () => {
    clearTimeout(stalled);
    stalled = setTimeout(() => request.abort(), STALLED_AFTER_MS);
  };

  const answer = new Promise<unknown>((resolve, reject) => {
    request.open('POST', API_BASE + path);
    const token = getAccessToken();
    if (token !== null) request.setRequestHeader('Authorization', `Bearer ${token}`);

    request.upload.onprogress = ({ lengthComputable, loaded, total }) => {
      moved();
      if (lengthComputable) onProgress?.(loaded / total);
    };
    request.onprogress = moved;
    const fail = () => reject(createNoAnswerFailure());
    request.onerror = fail;
    request.onabort = fail;
    request.onload = () => {
      const { status, responseText: body } = request;
      try {
        resolve(readRestAnswer({ status, body }));
      } catch (failure) {
        reject(failure);
      }
    };

    const form = new FormData();
    form.append('file', file);
    moved();
    request.send(form);
  });
  return answer.finally(() => clearTimeout(stalled));
}
