// A server for each worker, which its files take in turn: to start one takes longer than many a test.
import type { Config } from '@jest/types';
import { Server } from '../../server';
import './workersEnd';

export const servers: Server[] = [];

export default async function startServers({ maxWorkers }: Config.GlobalConfig) {
  for (let left = maxWorkers; left > 0; left--) servers.push(new Server());
  await Promise.all(servers.map((server) => server.start()));
  process.env.SERVERS = JSON.stringify(servers.map(({ port, data }) => [port, data]));
}
