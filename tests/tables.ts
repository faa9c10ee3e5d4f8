// Tables for the tests of boards: the same deal every time, and no waiting for bots.
import type { Page } from '@playwright/test';
import type { Rehearsal } from '@/android/arcade/table/rehearsal';
import type { StagedTable, Staging } from '../server/arcade/staging';
import type { Table } from '../server/arcade/table';
import type { Server } from './server';

/** For the matches on this phone. Call it before the page is opened. */
export const rehearse = (page: Page, seed: number, botsPause = false) =>
  page.addInitScript((zembRehearsal: Rehearsal) => Object.assign(globalThis, { zembRehearsal }), {
    seed,
    botsPause,
  });

/** A table on the server, at `/arcade/table/${id}`. The answer's `match` holds every hand and role. */
export const stageTable = (server: Server, wanted: StagedTable) => server.door<Table>('table', wanted);

/** Takes a running table further, or lays fields over its match. To let a turn run out, move the clock instead. */
export const playOn = (server: Server, { id }: Table, how: Staging) => server.door<Table>(`table/${id}`, how);
