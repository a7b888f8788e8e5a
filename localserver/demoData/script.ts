import type { MessageEmbed } from '#contract/chat/messages.ts';

/**
 * Format of the conversations:
 *
 *   -- 3 days ago, 18:20            (or: -- 4 minutes ago)
 *   maya: The shelf is up.
 *     + 💡 ines sam                 reactions
 *     re The lamp stays on          a reply to the message that starts like this
 *     pin
 *     picture lamp.webp | A lamp     or a clip. `| spoiler` at the end hides it
 *     voice anchor.m4a               a voice message
 *     poll 2880 | Tea: sam ines | Coffee: theo       minutes until it closes, then options with votes
 *     call 24                                        a call of this many minutes
 *     card game | Title | Description | Free until=Thursday; Price=1 € | tag, tag
 *     seller Who | picture.webp | Button=https://… | Last line     more of the card above
 *
 * Any other line continues the text above it.
 */
export type ScriptLine = {
  readonly at: number;
  readonly who: string;
  text: string;
  readonly reactions: Map<string, readonly string[]>;
  answers?: string;
  isPinned?: boolean;
  file?: { readonly file: string; readonly name: string; readonly alt?: string; readonly spoiler?: boolean };
  poll?: {
    readonly minutes: number;
    readonly options: readonly { readonly text: string; readonly voters: readonly string[] }[];
  };
  card?: MessageEmbed;
  /** Duration in minutes. */
  call?: number;
};

const BETWEEN_MESSAGES_MS = 75_000;

/** Returns the time that a heading such as `2 days ago, 19:02` or `4 minutes ago` stands for. */
function parseMoment(heading: string, now: number): number {
  const [, count, unit, hours, minutes] = /^(\d+) (day|minute)s? ago(?:, (\d+):(\d+))?$/.exec(heading) ?? [];
  if (!count) throw new Error(`The heading "${heading}" cannot be read.`);
  if (unit === 'minute') return now - Number(count) * 60_000;
  const day = new Date(now);
  day.setDate(day.getDate() - Number(count));
  return day.setHours(Number(hours), Number(minutes), 0, 0);
}

function readPoll([minutes = '', ...options]: readonly string[]): ScriptLine['poll'] {
  return {
    minutes: Number(minutes),
    options: options.map(option => {
      const colon = option.lastIndexOf(':');
      return { text: option.slice(0, colon), voters: option.slice(colon + 2).split(' ') };
    }),
  };
}

function readCard([category, title, description, fields = '', tags = '']: readonly string[]): MessageEmbed {
  return {
    category: category as MessageEmbed['category'],
    title,
    description,
    fields: fields.split('; ').map(field => {
      const [name = '', value = ''] = field.split('=');
      return { name, value, inline: true };
    }),
    tags: tags.split(', '),
  };
}

const readSeller = ([authorName, imageUrl, button = '', footerText]: readonly string[]): MessageEmbed => {
  const [ctaText, ctaUrl] = button.split('=');
  return { authorName, imageUrl, ctaText, ctaUrl, url: ctaUrl, footerText };
};

function readDetail(line: ScriptLine, detail: string) {
  const [kind = '', ...words] = detail.split(' ');
  const rest = words.join(' ');
  const parts = rest.split(' | ');
  if (kind === '+') line.reactions.set(words[0] ?? '', words.slice(1));
  else if (kind === 're') line.answers = rest;
  else if (kind === 'pin') line.isPinned = true;
  else if (kind === 'picture') {
    const [file = '', alt = '', mark] = parts;
    line.file = { file, name: file, alt, spoiler: mark === 'spoiler' };
  } else if (kind === 'voice') line.file = { file: rest, name: 'Voice message' };
  else if (kind === 'poll') line.poll = readPoll(parts);
  else if (kind === 'seller') line.card = { ...line.card, ...readSeller(parts) };
  else if (kind === 'call') line.call = Number(rest);
  else if (kind === 'card') line.card = readCard(parts);
  else throw new Error(`The line "${detail}" cannot be read.`);
}

export function readScript(script: string, now: number): readonly ScriptLine[] {
  const lines: ScriptLine[] = [];
  let at = now;
  for (const row of script.split('\n')) {
    const last = lines.at(-1);
    const [, who, text = ''] = /^([\w-]+):(?: (.+))?$/.exec(row) ?? [];
    if (row.startsWith('-- ')) {
      at = parseMoment(row.slice(3), now);
    } else if (who) {
      lines.push({ at, who, text, reactions: new Map() });
      at += BETWEEN_MESSAGES_MS;
    } else if (last && row.startsWith('  ')) {
      readDetail(last, row.trim());
    } else if (last && row) {
      last.text += `\n${row}`;
    }
  }
  return lines;
}
