type Fields = Readonly<Record<string, unknown>>;

const getFields = (value: unknown): Fields =>
  typeof value === 'object' && value !== null ? { ...value } : {};

function readMessage(payload: string | undefined): Fields {
  try {
    return getFields(JSON.parse(payload ?? ''));
  } catch {
    return {};
  }
}

const getText = (value: unknown) => (typeof value === 'string' && value !== '' ? value : undefined);

/** Returns the notification for a push, even for an unreadable one: see `sw.ts`. */
export function pushNotification(payload: string | undefined) {
  const message = readMessage(payload);
  const data = getFields(message.data);
  const tag = getText(data.conversationId) ?? getText(data.channelId);
  return {
    title: getText(message.title) ?? 'Quorvel',
    options: {
      body: getText(message.body) ?? '',
      icon: './logo.png',
      badge: './logo.png',
      data,
      requireInteraction: message.urgent === true,
      // A newer push for the same conversation replaces the previous one, and plays the sound again.
      ...(tag && { tag, renotify: true }),
    },
  };
}
