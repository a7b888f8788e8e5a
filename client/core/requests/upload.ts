import type { UploadResult } from '#contract/chat/media.ts';
import { API_BASE } from '../platform/origins.ts';
import { Failure, isRefused, UnreadableFile } from './failure.ts';
import { readRestAnswer } from './restAnswer.ts';
import { renewToken } from './session/refresh.ts';
import { getAccessToken } from './session/tokens.ts';

/** Called with the upload progress, from 0 to 1. */
export type OnProgress = (fraction: number) => void;

const canBeRead = (file: File): Promise<boolean> =>
  file
    .slice(0, 1)
    .arrayBuffer()
    .then(
      () => true,
      () => false,
    );

/** Uploads one file. Renews an expired token once, like every other request. */
export async function uploadFile<Answer = UploadResult>(
  file: File,
  onProgress?: OnProgress,
  path = '/api/uploads',
): Promise<Answer> {
  const token = getAccessToken();
  const send = () => sendFile(file, onProgress, path) as Promise<Answer>;
  try {
    return await send();
  } catch (error) {
    const expired = error instanceof Failure && error.status === 401;
    if (expired && (await renewToken(token))) return send();
    // Browsers report an unreadable file like a request without a response.
    if (!isRefused(error) && !(await canBeRead(file))) throw new UnreadableFile();
    throw error;
  }
}

/** Uses `XMLHttpRequest`, because `fetch` doesn't show how much of a body has been sent. */
function sendFile(file: File, onProgress: OnProgress | undefined, path: string): Promise<unknown> {
  return new Promise((resolve, reject) => {
    const request = new XMLHttpRequest();
    request.open('POST', API_BASE + path);
    const token = getAccessToken();
    if (token !== null) request.setRequestHeader('Authorization', `Bearer ${token}`);

    request.upload.onprogress = ({ lengthComputable, loaded, total }) => {
      if (lengthComputable) onProgress?.(loaded / total);
    };
    const fail = () => reject(new Failure('unknown', 'Upload failed.'));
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
    request.send(form);
  });
}
