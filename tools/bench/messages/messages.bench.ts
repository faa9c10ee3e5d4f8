/*
 * Sets the server's conversation list beside the message engine's work in Hermes: opening
 * messages, making the PIN's key, and sealing and receiving a photo. The list comes first and its
 * server is stopped before Hermes starts, so neither slows the other. For work done in slices the
 * longest one matters most, since nothing else can run during it.
 */
import { fileURLToPath } from 'node:url';
import type { ConversationList } from '@/messages/state/records';
import { createPerson } from '../../../server/demo/people';
import { writeConversation } from '../../../server/messages/demo/write';
import { startServer } from '../../../server/testing';
import { answerRow } from '../answers';
import { runInHermes } from '../hermes';
import type { BenchRow } from '../run';
import type { MessageTimes } from './messageWork';

const FRIENDS = 200;
const MESSAGES_EACH = 100;

/** The list of somebody who has a conversation with every friend. */
async function listRow(): Promise<BenchRow> {
  const server = await startServer();
  const { house } = server.app;
  const viewer = await server.person('bench_viewer');
  // One transaction holds all 200 friends and their 20,000 messages; the row's text spells that
  // product out, so it has to follow the constants.
  await house.store.transaction(async () => {
    for (let index = 0; index < FRIENDS; index++) {
      const by = `person_${index}`;
      await server.befriend(viewer.id, await createPerson(house, { username: by }));
      const lines = Array.from({ length: MESSAGES_EACH }, () => ({
        by,
        body: 'About as long as people write.',
      }));
      await writeConversation(house, {
        members: [by, 'bench_viewer'],
        lines,
        unread: { bench_viewer: index % 20 },
      });
    }
  });
  // Only an answer with all 200 conversations passes the check.
  const row = await answerRow<ConversationList>(
    `conversations, ${FRIENDS} friends and 20,000 messages`,
    viewer,
    () => 'messages',
    ({ threads }) => threads.length === FRIENDS,
  );
  await server.stop();
  return row;
}

export default async function measure(): Promise<BenchRow[]> {
  const list = await listRow();
  // One run of the script yields all the phone's figures, each in milliseconds; only the key's
  // total is turned into seconds, so 4321 reads "4.3 s".
  const phone = await runInHermes<MessageTimes>(fileURLToPath(new URL('messageWork.ts', import.meta.url)));
  return [
    list,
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
    {
      what: 'Sealing a photo of 500 kB in Hermes',
      figure: `longest slice ${phone.sealingSlice} ms, ${phone.sealing} ms in all`,
      aim: 'slices under 50 ms',
    },
    {
      what: 'Receiving it in Hermes',
      figure: `longest slice ${phone.receivingSlice} ms, ${phone.receiving} ms in all`,
      aim: 'slices under 50 ms',
    },
  ];
}
