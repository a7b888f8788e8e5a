import type { PushPlatform } from '#contract/people/account.ts';

type Letter = {
  readonly to: string;
  readonly subject: string;
  readonly text: string;
  readonly sentAt: string;
};

export type Push = {
  /** The user name. */
  readonly to: string;
  readonly platform: PushPlatform;
  readonly token: string;
  readonly title: string;
  readonly body: string;
  readonly urgent: boolean;
  /** What a tap on it opens. */
  readonly data: Readonly<Record<string, string>>;
};

/** E-mails and pushes are not sent but kept here. `/dev/outbox` lists them. */
export class Outbox {
  readonly letters: Letter[] = [];
  readonly pushes: Push[] = [];
  onLetter: ((letter: Letter) => void) | undefined;
  /** Told what the authenticator of somebody who needs a code shows, and from when on it works. */
  onAuthenticatorCode: ((userName: string, code: string, from: Date) => void) | undefined;

  mail(to: string, subject: string, text: string) {
    const letter = { to, subject, text, sentAt: new Date().toISOString() };
    this.letters.push(letter);
    this.onLetter?.(letter);
  }
}
