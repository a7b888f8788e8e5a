export type Letter = {
  readonly to: string;
  readonly subject: string;
  readonly text: string;
  readonly sentAt: string;
};

/** E-mails are not sent but kept here, listed at `/dev/outbox`, and shown by whoever listens. */
export class Outbox {
  readonly letters: Letter[] = [];
  onLetter: ((letter: Letter) => void) | undefined;

  send(to: string, subject: string, text: string) {
    const letter = { to, subject, text, sentAt: new Date().toISOString() };
    this.letters.push(letter);
    this.onLetter?.(letter);
  }
}
