type Fields = Readonly<Record<string, unknown>>;

const fieldsOf = (value: unknown): Fields =>
  typeof value === 'object' && value !== null ? { ...value } : {};

function readMessage(payload: string | undefined): Fields {
  try {
    return fieldsOf(JSON.parse(payload ?? ''));
  } catch {
    return {};
  }
}

const textIn = (value: unknown) => (typeof value === 'string' && value !== '' ? value : undefined);

/** Returns the notification for a push, even for an unreadable one: see `sw.ts`. */
export function pushNotification(payload: string | undefined) {
  const message = readMessage(payload);
  const data = fieldsOf(message.data);
  const tag = textIn(data.conversationId) ?? textIn(data.channelId);
  return {
    title: textIn(message.title) ?? 'Quorvel',
    options: {
      body: textIn(message.body) ?? '',
      icon: './logo.png',
      badge: './logo.png',
      data,
      requireInteraction: message.urgent === true,
      // A newer push for the same conversation replaces the previous one, and plays the sound again.
      ...(tag && { tag, renotify: true }),
    },
  };
}
