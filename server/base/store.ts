import { AsyncLocalStorage } from 'node:async_hooks';
import { randomBytes } from 'node:crypto';
import { setTimeout as wait } from 'node:timers/promises';
import { clock } from './clock';
import type { Database, OpenTransaction, Result, Statement } from './database';
import type { Sql } from './sql';

let lastStamp = 0;

/**
 * Ids travel in addresses, file names and keys of the phone: letters, digits, "-" and "_" alone. They begin with
 * the time, so that what belongs to one page of the timeline lies together in the database.
 */
export function newId(): string {
  // Two of one millisecond keep their order as well.
  lastStamp = Math.max(clock.real(), lastStamp + 1);
  return lastStamp.toString(36) + randomBytes(9).toString('base64url');
}

/** In milliseconds. */
const READERS_PATIENCE = 100;

type FollowUp = () => unknown;

interface Running {
  /** Gone once the work has ended: a timer that was set inside it then runs on its own. */
  open?: OpenTransaction;
  followUps: FollowUp[];
}

const WRITES = /^\s*(WITH\b[\s\S]*\b)?(INSERT|UPDATE|DELETE|REPLACE|CREATE|ALTER|DROP)\b/i;

async function followUp(work: FollowUp) {
  try {
    await work();
  } catch (error) {
    // What was committed stands; the caller must not be told that it failed.
    console.error('After a commit', error);
  }
}

/** The one database of the server. All writes wait in one queue; reads wait for nobody. */
export class Store {
  private readonly running = new AsyncLocalStorage<Running>();
  private queue: Promise<unknown> = Promise.resolve();

  constructor(private readonly database: Database) {}

  async all<Row>(query: Sql): Promise<Row[]> {
    return (await this.execute(query)).rows as Row[];
  }

  async get<Row>(query: Sql): Promise<Row | undefined> {
    return (await this.execute(query)).rows[0] as Row | undefined;
  }

  /** Runs a statement and tells how many rows it changed. */
  async run(query: Sql): Promise<number> {
    return (await this.execute(query)).rowsAffected;
  }

  /**
   * What a reading leaves behind, such as who has seen a post, and how many rows that changed so far. People can read on
   * a full disk, and while another program writes.
   */
  async note(query: Sql): Promise<number> {
    const open = this.running.getStore()?.open;
    // It need not outlive a power cut.
    const noting = open ? open.execute(query) : this.inTurn(() => this.database.write(query));
    const noted = noting.then(
      ({ rowsAffected }) => rowsAffected,
      (error) => {
        console.error('Not noted:', error.message);
        return 0;
      },
    );
    return Promise.race([noted, wait(READERS_PATIENCE, 0, { ref: false })]);
  }

  /** All or nothing. */
  async batch(queries: Sql[]): Promise<void> {
    if (queries.length === 0) return;
    await this.transaction(async () => {
      for (const query of queries) await this.execute(query);
    });
  }

  /**
   * Reads, decides and writes with nobody in between; whatever `work` throws undoes all of it. Every call of the
   * store made from `work`, however deep, is part of it, a further `transaction` included. All other writers wait
   * meanwhile, so uploads, hashing and the network stay outside.
   */
  async transaction<Answer>(work: () => Promise<Answer>): Promise<Answer> {
    if (this.running.getStore()?.open) return work();
    const running: Running = { followUps: [] };
    const answer = await this.write(async () => {
      const open = await this.database.begin();
      running.open = open;
      try {
        const answer = await this.running.run(running, work);
        running.open = undefined;
        await open.commit();
        return answer;
      } catch (error) {
        running.open = undefined;
        await open.rollback();
        throw error;
      }
    });
    for (const each of running.followUps) await followUp(each);
    return answer;
  }

  /** For what cannot be taken back: notifications, signals, mail. Outside a transaction it is done at once. */
  afterCommit(work: FollowUp): void {
    const running = this.running.getStore();
    if (running?.open) running.followUps.push(work);
    else void followUp(work);
  }

  /** For the sign-in library, which writes its own SQL. */
  execute(statement: Statement): Promise<Result> {
    const open = this.running.getStore()?.open;
    if (open) return open.execute(statement);
    if (WRITES.test(statement.text)) return this.write(() => this.database.write(statement));
    return this.database.read(statement);
  }

  migrate(statements: string[]): Promise<unknown> {
    return this.inTurn(() => this.database.migrate(statements));
  }

  close(): Promise<void> {
    return this.inTurn(async () => {
      await this.database.settled();
      this.database.close();
    });
  }

  /** Answers once it outlives a power cut. The next writer does not wait for that. */
  private async write<Answer>(work: () => Promise<Answer>): Promise<Answer> {
    const answer = await this.inTurn(work);
    await this.database.settled();
    return answer;
  }

  private inTurn<Answer>(write: () => Promise<Answer>): Promise<Answer> {
    const turn = this.queue.then(write);
    this.queue = turn.catch(() => {});
    return turn;
  }
}
