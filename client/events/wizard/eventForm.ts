import type {
  EventFrequency,
  EventLocationType,
  ServerEvent,
  ServerEventInput,
} from '#contract/places/events.ts';
import type { Channel } from '#contract/places/servers.ts';
import {
  defaultEventStart,
  formatTime12,
  getStartFields,
  HALF_HOUR_OPTIONS,
  isPast,
  toIsoDateTime,
} from '../eventTimes.ts';

export const EVENT_FREQUENCIES: readonly { readonly value: EventFrequency; readonly text: string }[] = [
  { value: 'DoesNotRepeat', text: 'Does not repeat' },
  { value: 'Weekly', text: 'Weekly' },
  { value: 'Biweekly', text: 'Every other week' },
  { value: 'Monthly', text: 'Monthly' },
];

export type VoiceChannel = Pick<Channel, 'id' | 'name'>;

export type EventForm = {
  readonly locationType: EventLocationType;
  /** Undefined until the user chooses a channel. Until then, the first one is selected. */
  readonly channelId: string | null | undefined;
  readonly externalLocation: string;
  readonly name: string;
  readonly date: string;
  readonly time: string;
  /** The exact start from which the date and time fields were filled in. */
  readonly exactStart: string;
  readonly frequency: EventFrequency;
  readonly description: string;
  readonly coverImageUrl: string | null;
};

export function toEventForm(existing: ServerEvent | undefined): EventForm {
  const exactStart = existing?.startTime ?? defaultEventStart();
  const start = { ...getStartFields(exactStart), exactStart };
  if (!existing) {
    return {
      locationType: 'Voice',
      channelId: undefined,
      externalLocation: '',
      name: '',
      ...start,
      frequency: 'DoesNotRepeat',
      description: '',
      coverImageUrl: null,
    };
  }
  const { locationType, channelId, externalLocation, name, frequency, description, coverImageUrl } = existing;
  return {
    locationType,
    // Undefined for an event that isn't in a voice channel, so that the first channel is preselected.
    channelId: locationType === 'Voice' ? channelId : undefined,
    externalLocation: externalLocation ?? '',
    name,
    ...start,
    frequency,
    description: description ?? '',
    coverImageUrl,
  };
}

/** Returns the chosen voice channel, or undefined if it was deleted. */
export const getChosenChannel = (
  { channelId }: EventForm,
  channels: readonly VoiceChannel[],
): VoiceChannel | undefined =>
  channelId === undefined ? channels[0] : channels.find(({ id }) => id === channelId);

/** Returns the times to choose from: every half hour, and the event's own time if it is between two of them. */
export function getTimeChoices(
  ownTime: string,
): readonly { readonly value: string; readonly text: string }[] {
  const choices = HALF_HOUR_OPTIONS();
  if (choices.some(({ value }) => value === ownTime)) return choices;
  const text = formatTime12(new Date(`2000-01-01T${ownTime}`));
  return [...choices, { value: ownTime, text }].sort((one, other) => one.value.localeCompare(other.value));
}

/**
 * Returns the start in the fields. An unchanged start stays exactly the same, because the fields have no seconds and can't
 * tell apart the two equal hours when summer time ends.
 */
export function getEventStart({ date, time, exactStart }: EventForm): string | null {
  const exact = getStartFields(exactStart);
  return exact.date === date && exact.time === time ? exactStart : toIsoDateTime(date, time);
}

type Plan = {
  readonly form: EventForm;
  readonly channels: readonly VoiceChannel[];
};

export type Problem = {
  /** The field that shows the problem, or `whole` if the review shows it. */
  readonly at: 'place' | 'name' | 'start' | 'cover' | 'whole';
  readonly text: string;
};

const NO_CHANNEL: Problem = { at: 'place', text: 'Select a voice channel for this event.' };
const NO_PLACE: Problem = { at: 'place', text: 'Enter a location, link or something.' };
const NO_NAME: Problem = { at: 'name', text: "What's your event?" };
const NO_START: Problem = { at: 'start', text: 'A start date and time is required.' };
const PAST_START: Problem = { at: 'whole', text: 'Cannot schedule event in the past.' };

/** Returns what is wrong with a step, or null. The steps are: where, what and when, review. */
export function findProblem(step: number, { form, channels }: Plan): Problem | null {
  const isVoice = form.locationType === 'Voice';
  if (step === 0) {
    if (isVoice) return getChosenChannel(form, channels) ? null : NO_CHANNEL;
    return form.externalLocation.trim() ? null : NO_PLACE;
  }
  const start = getEventStart(form);
  if (step === 1 && !form.name.trim()) return NO_NAME;
  if (step === 2 && isPast(start)) return PAST_START;
  return start ? null : NO_START;
}

/** Returns the event in the format of the server, or null if it has no start. */
export function toEventInput({ form, channels }: Plan): ServerEventInput | null {
  const startTime = getEventStart(form);
  if (!startTime) return null;
  const isVoice = form.locationType === 'Voice';
  return {
    name: form.name.trim(),
    description: form.description.trim() || null,
    locationType: form.locationType,
    channelId: isVoice ? (getChosenChannel(form, channels)?.id ?? null) : null,
    externalLocation: isVoice ? null : form.externalLocation.trim(),
    startTime,
    frequency: form.frequency,
    coverImageUrl: form.coverImageUrl,
  };
}
