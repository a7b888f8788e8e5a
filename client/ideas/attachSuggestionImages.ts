import { api } from '#core/requests/api.ts';
import { SUGGESTION_MAX_IMAGES } from '#rules/suggestionLimits.ts';
import { isAccepted } from '#ui/controls/files/acceptedFiles.ts';

const SUGGESTION_IMAGE_MAX_BYTES = 10 * 1024 * 1024;
const EXTENSIONS = '.jpg,.jpeg,.png,.webp';

export const SUGGESTION_IMAGE_TYPES = `${EXTENSIONS},image/jpeg,image/png,image/webp`;

type Attaching = {
  /** Number of images that the idea already has. */
  readonly attached: number;
  onAttached(path: string): void;
  /** Called with the reason for each file that can't be attached. */
  onRefused(text: string): void;
};

/** Uploads the chosen images one after the other, as many as fit. If an upload fails, rejects and skips the rest. */
export async function attachSuggestionImages(
  files: readonly File[],
  { attached, onAttached, onRefused }: Attaching,
): Promise<void> {
  const room = SUGGESTION_MAX_IMAGES - attached;
  if (files.length > room) onRefused(`You can add up to ${SUGGESTION_MAX_IMAGES} images.`);
  for (const file of files.slice(0, room)) {
    if (isAccepted(file, EXTENSIONS) && file.size <= SUGGESTION_IMAGE_MAX_BYTES)
      onAttached((await api.uploadSuggestionImage(file)).url);
    else onRefused(`${file.name}: choose a JPEG, PNG or WebP image up to 10 MB.`);
  }
}
