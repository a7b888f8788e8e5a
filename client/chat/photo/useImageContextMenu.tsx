import { Copy, Download, ExternalLink } from 'lucide-react';
import { type MouseEvent, useEffect, useEffectEvent, useState } from 'react';
import { copyImageToClipboard } from '#parts/pictures/copyImage.ts';
import { Menu, MenuItem } from '#ui/layers/Menu.tsx';
import type { Point } from '#ui/layers/placement.ts';
import { downloadMedia } from './downloadMedia.ts';

type Pressed = Point & { readonly url: string; readonly name: string };

export function useImageContextMenu() {
  const [pressed, setPressed] = useState<Pressed | null>(null);
  return {
    onContextMenu: (url: string, name: string) => (event: MouseEvent) => {
      event.preventDefault();
      // Don't open the menu of the message around the picture as well.
      event.stopPropagation();
      // On touch screens, a long press opens the actions for the message instead.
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
    // Closes the menu when its picture could move away from it.
    window.addEventListener('scroll', () => close(), options);
    window.addEventListener('resize', () => close(), options);
    return () => end.abort();
  }, []);

  const copy = async (event: MouseEvent) => {
    // Keeps the menu open until the picture is on the clipboard.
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
