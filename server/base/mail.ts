import { createTransport } from 'nodemailer';

export interface Letter {
  to: string;
  subject: string;
  /** The code, link or answer that the letter is about. */
  secret: string;
  /** What to do if somebody else asked for it. */
  advice: string;
}

export type Deliver = (letter: Letter) => unknown;

/** Hands letters on, and keeps the latest for tests to read. */
export class Outbox {
  letters: Letter[] = [];
  /** Whether the last letter found no way out. One that a mail server refused by its address does not count. */
  isFailing = false;

  constructor(private readonly deliver: Deliver = () => {}) {}

  /** Nobody waits for the delivery: its time or its failure would tell who has an account. */
  send(letter: Letter) {
    this.letters = [...this.letters.slice(-99), letter];
    Promise.resolve(this.deliver(letter)).then(
      () => {
        this.isFailing = false;
      },
      (error: Error & { code?: string }) => {
        this.isFailing = error.code !== 'EENVELOPE';
        console.error(`A letter could not be sent: ${error.message}`);
      },
    );
  }
}

export const toConsole: Deliver = ({ to, subject, secret }) => console.log(`✉  ${to}: ${subject}: ${secret}`);

export function bySmtp(url: string, from: string): Deliver {
  const transport = createTransport(url);
  return ({ to, subject, secret, advice }) =>
    transport.sendMail({
      from,
      to,
      subject,
      text: `${subject}:\n\n${secret}\n\n${advice}\n\nZemb\n`,
    });
}
