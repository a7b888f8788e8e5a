import type { PushPlatform } from '#contract/people/account.ts';

type Letter = {
  readonly to: string;
  readonly subject: string;
  readonly text: string;
  readonly sentAt: string;
};

export type Push = {
  /** User name of the recipient. */
  readonly to: string;
  readonly platform: PushPlatform;
  readonly token: string;
  readonly title: string;
  readonly body: string;
  readonly urgent: boolean;
  /** The conversation or channel to open when the user taps the notification. */
  readonly data: Readonly<Record<string, string>>;
};

/** Keeps e-mails and push notifications instead of sending them. `/dev/outbox` lists them. */
export class Outbox {
  readonly letters: Letter[] = [];
  readonly pushes: Push[] = [];
  onLetter: ((letter: Letter) => void) | undefined;
  /**
   * Called when someone needs a code from their authenticator app. Passes the next code that works, and the
   * time from which it works.
   */
  onAuthenticatorCode: ((userName: string, code: string, from: Date) => void) | undefined;

  mail(to: string, subject: string, text: string) {
    const letter = { to, subject, text, sentAt: new Date().toISOString() };
    this.letters.push(letter);
    this.onLetter?.(letter);
  }
}
