/** No mail leaves this server: letters stay in a small outbox that the console (and the tests) can read. */
export interface Letter {
  to: string;
  subject: string;
  /** The code or link that the letter is about. */
  secret: string;
}

export class Outbox {
  letters: Letter[] = [];

  constructor(private readonly print: (letter: Letter) => void = () => {}) {}

  send(letter: Letter) {
    this.letters = [...this.letters.slice(-99), letter];
    this.print(letter);
  }
}
