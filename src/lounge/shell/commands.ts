/*
 * Runs the line typed in the console. `runCommand` empties the row, hands the line to a `sudo`
 * prompt if one is open, and otherwise parses it and looks up its first word in a table: `ANYBODY`
 * for guests, with `MEMBERS` added after login. Handlers print through `lounge.append`, whose
 * second argument is the echo of the command. Those that ask the server do so inside
 * `lounge.perform`, together with the message for a failure.
 */
import { hasStatus } from '@/core/failure';
import { wait } from '@/core/time/wait';
import { type Lounge, readView, tell } from '../loungeStore';
import type { GUEST_WORDS, HiddenCommandResult, MEMBER_WORDS } from '../loungeTypes';
import { type Command, numbered, readLine } from './line';
import { answerPrompt, sudo } from './sudo';
import { findText, helpText, leaderboard, MELTDOWN, memberCard, WELCOME } from './texts';

/** Prints what the server's answer comes to. A failure prints nothing, not even the echo. */
const print = (lounge: Lounge, echo: string, fallback: string, output: () => Promise<string>) =>
  lounge.perform(async () => lounge.append(await output(), echo), fallback);

const notFound = (lounge: Lounge, word: string) => lounge.append(`-bash: ${word}: command not found`);

const login: Command = (lounge) =>
  lounge.get().loggedIn ? lounge.append('Already logged in.', 'login') : lounge.openLogin();

/**
 * Matches the lower-cased argument, so "README" works too, while the error for an unknown file
 * repeats the name as it was typed. The two dot files are read from the server on each call, and
 * the right to see them is checked before that.
 */
const cat: Command = (lounge, { typed, argument, lowered }) => {
  const { loggedIn, viewer } = lounge.get();
  const denied = () => lounge.append(`cat: ${lowered}: Permission denied`, `cat ${lowered}`);
  switch (lowered) {
    case '':
      return lounge.append('usage: cat file ...', 'cat');
    case 'readme':
      return lounge.append(WELCOME, 'cat readme');
    case '.key':
      if (!loggedIn || viewer?.rank !== 'root') return denied();
      return print(lounge, 'cat .key', 'Try again.', async () => {
        // An empty clue reads as a missing file, so root sees the same error as for a file that
        // does not exist.
        return (await readView('key')).clue || 'cat: .key: No such file or directory';
      });
    case '.drop':
      if (!loggedIn) return denied();
      return print(lounge, 'cat .drop', 'Try again.', async () => {
        const { clue, finders } = await readView('drop');
        return clue ? `${clue}\n\n${finders} found it so far.` : 'No drop this week. Yet.';
      });
    default:
      return lounge.append(`cat: ${argument}: No such file or directory`, typed);
  }
};

/** Only talk, and the shell stays usable meanwhile. */
async function meltdown({ append }: Lounge, typed: string) {
  // Runs outside `perform`. The five lines take 5 × 450 ms and the last pause 1000 ms, so the
  // punchline comes after about 3.25 seconds, and whatever is entered meanwhile prints in between.
  append('Removing everything…', typed);
  for (const line of MELTDOWN) {
    await wait(450);
    append(line);
  }
  await wait(1000);
  append('…kidding. Nothing was deleted. Respect the shell.');
}

/**
 * The key type demands an entry for every word in `GUEST_WORDS`: a word added there without a
 * handler here does not compile. `MEMBERS` is tied to `MEMBER_WORDS` in the same way.
 */
const ANYBODY: Record<(typeof GUEST_WORDS)[number], Command> = {
  help: (lounge) => lounge.append(helpText(lounge.get()), 'help'),
  ls(lounge, { typed, lowered }) {
    if (!['-a', '-la', '-al'].includes(lowered)) return lounge.append('readme', 'ls');
    lounge.append(lounge.get().loggedIn ? '.  ..  .drop  .key  readme' : '.  ..  .key  readme', typed);
  },
  cat,
  // Prints no echo, which would be the first entry of the console just emptied.
  clear: (lounge) => lounge.set({ entries: [] }),
  login,
  unlock: login,
  exit: (lounge) => lounge.exit(),
  sudo,
  matrix(lounge) {
    lounge.append('Wake up…', 'matrix');
    lounge.set({ matrixShown: true });
  },
};

/** The line comes back when its words could not be sent. */
const publish = (lounge: Lounge, typed: string, send: () => Promise<unknown>, said: string, echo: string) =>
  lounge.perform(async () => {
    // The failure is thrown on once the line is back in the row, so `perform` still learns of it
    // and the success text and the reread below are skipped.
    await send().catch((failure) => {
      lounge.set({ command: typed });
      throw failure;
    });
    lounge.append(said, echo);
    await lounge.reread();
  }, 'Could not publish.');

const post: Command = (lounge, { argument, typed }) => {
  // "--stake 5 hello" gives digits "5" and rest "hello". A plain "hello" does not match, so both
  // stay undefined, the whole argument becomes the body and the stake is 0. The `s` flag lets the
  // text run over several lines.
  const [, digits, rest] = /^--stake\s+(\d+)\s+(.+)$/s.exec(argument) ?? [];
  // Without this, a stake lacking its number or its text, such as "--stake 5", would be published
  // as the post itself.
  if (!digits && argument.startsWith('--stake'))
    return lounge.append('Usage: post --stake <n> <text>', 'post');
  const body = rest ?? argument;
  if (!body) return lounge.append('Usage: post [--stake n] <text>', 'post');
  const stake = Number(digits ?? 0);
  return publish(
    lounge,
    typed,
    () => lounge.sendPublish(body, undefined, stake),
    'Posted. 24h to earn +5 or it vanishes.',
    stake > 0 ? `post --stake ${stake}` : 'post',
  );
};

const reply: Command = (lounge, { argument, typed }) => {
  // For "#2 thanks" the token is "#2" and the body "thanks". Without a text nothing matches and
  // the token falls back to an empty string, which names no post. So a `parent` that is found
  // implies a body.
  const [, token = '', body] = /^(\S+)\s+(.+)$/s.exec(argument) ?? [];
  const parent = numbered(lounge.get().posts, token);
  if (!parent) return lounge.append('Usage: reply <#> <text>', 'reply');
  return publish(lounge, typed, () => lounge.sendPublish(body, parent.id), 'Replied.', `reply ${token}`);
};

/** A command whose argument is the number of a post. */
const onPost =
  (run: (lounge: Lounge, post: { id: string; number: number }, typed: string) => unknown): Command =>
  (lounge, { word, argument, typed }) => {
    // The number counts the top-level posts as they stand in the lounge now, so the same number
    // can mean another post after a reread. The handler gets the id, which stays with the post.
    const named = numbered(lounge.get().posts, argument);
    return named ? run(lounge, named, typed) : lounge.append(`Usage: ${word} <#>`, word);
  };

/**
 * The confirmation is returned after `castVote` has resolved, and `print` appends it then; a
 * rejected vote leaves no "Voted" line.
 */
const vote = (value: 1 | -1) =>
  onPost((lounge, { id, number }, typed) =>
    print(lounge, typed, 'Could not vote.', async () => {
      await lounge.castVote(id, value);
      return `Voted ${value > 0 ? '+1' : '-1'} on #${number}.`;
    }),
  );

const pin = (pinned: boolean) =>
  onPost((lounge, { id, number }, typed) =>
    print(lounge, typed, 'Could not pin.', async () => {
      await lounge.setPinned(id, pinned);
      return pinned ? `Pinned #${number}.` : 'Unpinned.';
    }),
  );

const MEMBERS: Record<(typeof MEMBER_WORDS)[number], Command> = {
  feed: (lounge) => lounge.set({ terminalShown: false }),
  whoami: (lounge) =>
    print(lounge, 'whoami', 'Could not read your profile.', async () => memberCard(await readView('me'))),
  uptime: (lounge) =>
    print(lounge, 'uptime', 'Try again.', async () => {
      const { streak } = await readView('me');
      return streak === 1 ? 'up 1 day' : `up ${streak} days`;
    }),
  top: (lounge) =>
    print(lounge, 'top', 'Could not load the leaderboard.', async () =>
      leaderboard((await readView('top')).leaders),
    ),
  post,
  reply,
  open: onPost((lounge, { id }) =>
    lounge.perform(async () => {
      // Awaited before the terminal is hidden, so if the thread can't be read the person is still
      // in the console.
      await lounge.readFeed(id);
      lounge.set({ terminalShown: false });
    }, 'Could not open that thread.'),
  ),
  '+1': vote(1),
  '-1': vote(-1),
  pin: pin(true),
  unpin: pin(false),
};

/** A single word that the shell does not know may be one that the server does. */
const hiddenCommand = (lounge: Lounge, command: string) =>
  lounge.perform(async () => {
    try {
      lounge.append(findText(await tell<HiddenCommandResult>({ action: 'run', command })), command);
    } catch (failure) {
      // A 404 is the server's way of not knowing the word, and reads like any other unknown
      // command. Other failures go on to `perform`.
      if (!hasStatus(failure, 404)) throw failure;
      notFound(lounge, command);
    }
  }, 'Try again.');

/** Handles the line that stands in the command row. */
export async function runCommand(lounge: Lounge): Promise<unknown> {
  // A submit during a busy step is dropped before the row is emptied, so the line stays where it
  // is.
  if (lounge.step().busy) return;
  const { command, fieldPrompt, loggedIn } = lounge.get();
  lounge.set({ command: '' });
  // Comes before parsing: while a prompt is open, "help" is an answer and not a command.
  if (fieldPrompt) return answerPrompt(lounge, fieldPrompt, command.trim());

  const line = readLine(command.trim());
  const { word, argument, lowered, typed } = line;
  // Words that did not get out may have stood here. What is posted after another command is something new.
  if (word !== 'post' && word !== 'reply') lounge.typeCommand('');
  if (!word) return;
  const commands: Record<string, Command> = loggedIn ? { ...ANYBODY, ...MEMBERS } : ANYBODY;
  // Looks at own keys alone. With a plain lookup, "constructor" would find the function that every
  // object inherits and call it as a command.
  if (Object.hasOwn(commands, word)) return commands[word](lounge, line);
  if (word === 'rm' && lowered.startsWith('-rf')) return meltdown(lounge, typed);
  // The server is asked about a single word from a member. A guest's word, or one followed by an
  // argument, is refused on the spot.
  return loggedIn && !argument ? hiddenCommand(lounge, word) : notFound(lounge, word);
}
