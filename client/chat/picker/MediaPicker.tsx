import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { OutgoingAttachment } from '#contract/chat/messages.ts';
import { useCurrentServer } from '#core/servers/currentServer.ts';
import { EmojiSearch } from '#parts/EmojiSearch.tsx';
import { Tabs } from '#ui/controls/Tabs.tsx';
import { Overlay } from '#ui/layers/Overlay.tsx';
import { useLayer } from '#ui/layers/useLayer.ts';
import type { ComposerDialogProps } from '../composerProps.ts';
import { useConversation, useConversationAppearance } from '../conversationContext.ts';
import { GifPane } from './GifPane.tsx';
import styles from './picker.module.css';
import { getPickerPosition } from './pickerPosition.ts';
import { StickerPane } from './StickerPane.tsx';

type Tab = 'emoji' | 'gifs' | 'stickers';

/** The picker opens above the whole bar, because the text field may be above the button and must stay visible. */
const findBar = (button: Element) => button.closest('.bar') ?? button;

const getBoxAbove = (button: Element) =>
  getPickerPosition(
    { width: window.innerWidth, height: window.innerHeight },
    { top: findBar(button).getBoundingClientRect().top, right: button.getBoundingClientRect().right },
  );

type MediaPickerProps = ComposerDialogProps & {
  /** The picker opens above this button. */
  readonly anchor: Element;
  /** Adds an emoji to the end of the text. The picker stays open after a click. */
  onEmoji(emoji: string): void;
  /** Sends a GIF or sticker immediately. */
  onMedia(media: OutgoingAttachment): void;
};

/** A picker for emoji, GIFs and, in channels, the server's stickers. */
export default function MediaPicker({ anchor, onEmoji, onMedia, onClose }: MediaPickerProps) {
  const panel = useRef<HTMLDivElement>(null);
  const { kind } = useConversation();
  const { writing } = useConversationAppearance();
  const server = useCurrentServer();
  const serverId = kind === 'channel' ? server?.id : undefined;
  const [tab, setTab] = useState<Tab>('emoji');
  const [box, setBox] = useState(() => getBoxAbove(anchor));
  const isNewest = useLayer(panel, { onClose, focusFirst: '[role="tab"]' });

  const closeOnPressOutside = useEffectEvent(({ target }: PointerEvent) => {
    const isInside = target instanceof Node && (panel.current?.contains(target) || anchor.contains(target));
    // Keep the picker open while a dialog is above it, such as the one for cropping a sticker.
    if (!isInside && isNewest()) onClose();
  });
  useEffect(() => {
    const updateBox = () => setBox(getBoxAbove(anchor));
    // Window resize events aren't enough: the text field can grow, and a phone's keyboard can resize only the page.
    const sizes = new ResizeObserver(updateBox);
    sizes.observe(document.documentElement);
    sizes.observe(findBar(anchor));
    document.addEventListener('pointerdown', closeOnPressOutside);
    return () => {
      sizes.disconnect();
      document.removeEventListener('pointerdown', closeOnPressOutside);
    };
  }, [anchor]);

  return (
    <Overlay>
      <div
        ref={panel}
        className={`float ${styles.picker}`}
        style={{ ...box }}
        role="dialog"
        aria-label={writing.mediaLabel}
        tabIndex={-1}
      >
        <Tabs
          label="Media type"
          value={tab}
          onChange={setTab}
          tabs={[
            ['emoji', 'Emoji'],
            ['gifs', 'GIFs'],
            ...(serverId ? [['stickers', 'Stickers'] as const] : []),
          ]}
        />
        {tab === 'emoji' && (
          <EmojiSearch onPick={onEmoji} onEnter={onClose} noneText={typed => `No emoji match “${typed}”.`} />
        )}
        {tab === 'gifs' && (
          <GifPane
            onPick={({ url, title, mimeType }) => onMedia({ url, name: title, type: mimeType, size: 0 })}
          />
        )}
        {tab === 'stickers' && serverId && (
          <StickerPane
            serverId={serverId}
            onPick={({ url, name, type }) => onMedia({ url, name, type, size: 0 })}
          />
        )}
      </div>
    </Overlay>
  );
}
