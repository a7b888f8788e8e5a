import { api } from '#core/requests/api.ts';
import { SUGGESTION_MAX_IMAGES } from '#rules/suggestionLimits.ts';
import { isAccepted } from '#ui/controls/files/acceptedFiles.ts';

const SUGGESTION_IMAGE_MAX_BYTES = 10 * 1024 * 1024;
const ENDINGS = '.jpg,.jpeg,.png,.webp';

/** What the file dialog offers. */
export const SUGGESTION_IMAGE_TYPES = `${ENDINGS},image/jpeg,image/png,image/webp`;

type Attaching = {
  /** How many the idea has already. */
  readonly attached: number;
  onAttached(path: string): void;
  /** Told which files stay out, and why. */
  onRefused(text: string): void;
};

/** Uploads the chosen pictures that fit, one after the other. Fails with the first that cannot be uploaded. */
export async function attachSuggestionImages(
  files: readonly File[],
  { attached, onAttached, onRefused }: Attaching,
): Promise<void> {
  const room = SUGGESTION_MAX_IMAGES - attached;
  if (files.length > room) onRefused(`You can add up to ${SUGGESTION_MAX_IMAGES} images.`);
  for (const file of files.slice(0, room)) {
    if (isAccepted(file, ENDINGS) && file.size <= SUGGESTION_IMAGE_MAX_BYTES)
      onAttached((await api.uploadSuggestionImage(file)).url);
    else onRefused(`${file.name}: choose a JPEG, PNG or WebP image up to 10 MB.`);
  }
}
