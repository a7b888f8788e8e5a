import { useState } from 'react';

/** Opens the crop dialog for a chosen picture, then passes the result to `upload`. */
export function useCropping<Kind extends string>(upload: (kind: Kind, picture: File) => Promise<void>) {
  const [toCrop, setToCrop] = useState<{ readonly kind: Kind; readonly file: File } | null>(null);
  return {
    toCrop,
    /** Cropping would stop the animation of a GIF, so it is uploaded as it is. */
    pick(kind: Kind, file: File) {
      if (file.type === 'image/gif') void upload(kind, file);
      else setToCrop({ kind, file });
    },
    crop(picture: File) {
      if (toCrop) void upload(toCrop.kind, picture);
      setToCrop(null);
    },
    cancelCrop: () => setToCrop(null),
  };
}
