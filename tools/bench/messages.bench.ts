/*
 * Times the conversation list on a server filled with 200 chats, then has Hermes run the message
 * engine's heavy work, and puts both into rows beside their aims. The server part ends before the
 * script engine starts, so the two do not compete for the processor.
 */
import { fileURLToPath } from 'node:url';
import type { ConversationList } from '@/messages/state/records';
import { createPerson } from '../../server/demo/people';
import { writeConversation } from '../../server/messages/demo/write';
import { startServer } from '../../server/testing';
import { runInHermes } from './hermes';
import type { MessageTimes } from './messageWork';
import { percentile } from './percentile';
import type { BenchRow } from './run';

const FRIENDS = 200;
const MESSAGES_EACH = 100;
const REQUESTS = 400;

/** The list of somebody who has a conversation with every friend. */
async function listTimes(): Promise<number[]> {
  const server = await startServer();
  const { house } = server.app;
  const viewer = await server.person('bench_viewer');
  await house.store.transaction(async () => {
    for (let index = 0; index < FRIENDS; index++) {
      const by = `person_${index}`;
      await server.befriend(viewer.id, await createPerson(house, { username: by }));
      const lines = Array.from({ length: MESSAGES_EACH }, () => ({
        by,
        body: 'About as long as people write.',
      }));
      // Unread counts run from 0 to 19 and start again, so ten friends share each count and
      // friends 0, 20, 40 and so on have nothing unread.
      await writeConversation(house, {
        members: [by, 'bench_viewer'],
        lines,
        unread: { bench_viewer: index % 20 },
      });
    }
  });
  const times: number[] = [];
  for (let index = 0; index < REQUESTS; index++) {
    const started = performance.now();
    const { body } = await viewer.call('GET /api/mobile/messages');
    // The first 20 requests only warm the server up, which leaves 380 of the 400 times for the
    // percentiles.
    if (index >= 20) times.push(performance.now() - started);
    // An answer that lacks conversations ends the bench, as its time would say nothing about the
    // full list.
    if ((body as ConversationList).threads.length !== FRIENDS) throw new Error('Conversations are missing.');
  }
  await server.stop();
  return times;
}

export default async function measure(): Promise<BenchRow[]> {
  const list = await listTimes();
  const phone = await runInHermes<MessageTimes>(fileURLToPath(new URL('messageWork.ts', import.meta.url)));
  return [
    {
      what: `GET conversations, ${FRIENDS} friends and 20,000 messages`,
      figure: `p50 ${percentile(list, 0.5)}, p95 ${percentile(list, 0.95)}`,
      aim: 'p95 25 ms',
    },
    {
      what: 'Opening 50 messages in Hermes',
      figure: `${phone.opening} ms, and ${phone.agreeing} ms once for each sender`,
      aim: '100 ms',
    },
    {
      what: 'The Message PIN’s key in Hermes',
      figure: `longest slice ${phone.longestSlice} ms, ${(phone.stretching / 1000).toFixed(1)} s in all`,
      aim: 'slices under 50 ms',
    },
  ];
}
