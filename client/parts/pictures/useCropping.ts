import { useState } from 'react';

/** Takes a picked picture through the crop dialog and on to `upload`. */
export function useCropping<Kind extends string>(upload: (kind: Kind, picture: File) => Promise<void>) {
  const [toCrop, setToCrop] = useState<{ readonly kind: Kind; readonly file: File } | null>(null);
  return {
    toCrop,
    /** A moving picture would stand still once it is cropped, so it stays as it is. */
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
