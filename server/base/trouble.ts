/** Why the server does not start, in words for whoever looks after it. */
export class CannotStart extends Error {}

export const wrongProxies = ({ message }: Error) =>
  new CannotStart(`TRUSTED_PROXIES must list addresses or networks, such as 172.16.0.0/12 (${message}).`);

const codeOf = (error: unknown) => (error as { code?: string }).code ?? '';

const isFull = (error: unknown) => ['ENOSPC', 'SQLITE_FULL'].includes(codeOf(error));

/** What no other version of the server could read either. */
export const isUnreadable = (error: unknown) => /^SQLITE_(CORRUPT|NOTADB|IOERR)/.test(codeOf(error));

/** The database has no code for it. */
const isForbidden = (error: unknown) =>
  ['EACCES', 'EPERM'].includes(codeOf(error)) || /Unable to open/.test((error as Error).message);

/** An error for the console. It needs no trace where the code is not to blame. */
export const told = (error: unknown) => (isFull(error) ? 'The disk is full.' : error);

/** What to do about an error that ended the start. */
export function remedyFor(error: unknown, { dataDir, port }: { dataDir: string; port: string }): unknown {
  if (error instanceof CannotStart) return error.message;
  if (codeOf(error) === 'EADDRINUSE')
    return `Port ${port} is in use. Stop the program that has it, or name another one in PORT.`;
  if ((error as { syscall?: string }).syscall === 'listen')
    return `${(error as Error).message}. HOST must be an address of this computer, and PORT a free number above 1023.`;
  if (isForbidden(error))
    return `The server cannot open its data in ${dataDir}. Does all of it belong to the user who starts the server?`;
  if (isFull(error)) return `The disk that holds ${dataDir} is full. Make room on it first.`;
  if (codeOf(error).startsWith('SQLITE_IOERR'))
    return `The disk that holds ${dataDir} is full, or does not work.`;
  if (isUnreadable(error))
    return `The database in ${dataDir} is damaged. Bring back a copy that "npm run backup" has made.`;
  return error;
}
