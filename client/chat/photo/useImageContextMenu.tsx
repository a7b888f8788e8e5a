import { Copy, Download, ExternalLink } from 'lucide-react';
import { type MouseEvent, useEffect, useEffectEvent, useState } from 'react';
import { copyImageToClipboard } from '#parts/pictures/copyImage.ts';
import { Menu, MenuItem } from '#ui/layers/Menu.tsx';
import type { Point } from '#ui/layers/placement.ts';
import { downloadMedia } from './downloadMedia.ts';

type Pressed = Point & { readonly url: string; readonly name: string };

/** What one can do with a picture in a conversation, at a press of the secondary button. */
export function useImageContextMenu() {
  const [pressed, setPressed] = useState<Pressed | null>(null);
  return {
    onContextMenu: (url: string, name: string) => (event: MouseEvent) => {
      event.preventDefault();
      // The message around it has a menu of its own.
      event.stopPropagation();
      // A finger that rests on a message is shown what can be done with the message.
      const { nativeEvent: press } = event;
      if (press instanceof PointerEvent && press.pointerType === 'touch') return;
      setPressed({ x: event.clientX, y: event.clientY, url, name });
    },
    menu: pressed && <ImageMenu {...pressed} onClose={() => setPressed(null)} />,
  };
}

function ImageMenu({ url, name, x, y, onClose }: Pressed & { onClose(): void }) {
  const [isCopying, setCopying] = useState(false);
  const open = () => window.open(url, '_blank', 'noopener');

  const close = useEffectEvent(onClose);
  useEffect(() => {
    const end = new AbortController();
    const options = { capture: true, signal: end.signal };
    // The picture would move away from under its menu.
    window.addEventListener('scroll', () => close(), options);
    window.addEventListener('resize', () => close(), options);
    return () => end.abort();
  }, []);

  const copy = async (event: MouseEvent) => {
    // The menu stays until the picture is in the clipboard.
    event.stopPropagation();
    setCopying(true);
    const isCopied = await copyImageToClipboard(url);
    if (!isCopied) open();
    onClose();
  };
  return (
    <Menu at={{ x, y }} label={name || 'Image'} onClose={onClose}>
      <MenuItem icon={<Copy />} disabled={isCopying} onClick={event => void copy(event)}>
        {isCopying ? 'Copying…' : 'Copy image'}
      </MenuItem>
      <MenuItem icon={<Download />} onClick={() => void downloadMedia(url, name)}>
        Download image
      </MenuItem>
      <MenuItem icon={<ExternalLink />} onClick={open}>
        Open in new tab
      </MenuItem>
    </Menu>
  );
}
