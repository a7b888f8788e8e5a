import { type UploadResult, uploadEndpoints } from '#contract/talk/media.ts';
import { API_BASE } from '../origins.ts';
import { ApiError, refusal } from './apiError.ts';
import { renewToken } from './refresh.ts';
import { getAccessToken } from './tokens.ts';

/** Sends one file, telling the fraction sent so far. Repairs an expired token once, like every other request. */
export async function uploadFile(
  file: File,
  onProgress?: (fraction: number) => void,
  path: string = uploadEndpoints.upload.path,
): Promise<UploadResult> {
  const token = getAccessToken();
  try {
    return await sendFile(file, onProgress, path, token);
  } catch (error) {
    const expired = error instanceof ApiError && error.status === 401;
    if (expired && (await renewToken(token))) return sendFile(file, onProgress, path, getAccessToken());
    throw error;
  }
}

/** Only this older kind of request tells how much of a body has been sent. */
function sendFile(
  file: File,
  onProgress: ((fraction: number) => void) | undefined,
  path: string,
  token: string | null,
) {
  return new Promise<UploadResult>((resolve, reject) => {
    const request = new XMLHttpRequest();
    request.open('POST', API_BASE + path);
    if (token !== null) request.setRequestHeader('Authorization', `Bearer ${token}`);

    request.upload.onprogress = ({ lengthComputable, loaded, total }) => {
      if (lengthComputable) onProgress?.(loaded / total);
    };
    request.onerror = () => reject(new ApiError(0, 'Upload failed.'));
    request.onload = () => {
      const { status, statusText, responseText } = request;
      if (status < 200 || status > 299) return reject(refusal(status, statusText, responseText));
      try {
        resolve(JSON.parse(responseText));
      } catch {
        reject(new ApiError(status, 'Upload failed.'));
      }
    };

    const form = new FormData();
    form.append('file', file);
    request.send(form);
  });
}
