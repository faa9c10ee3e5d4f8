// Runs outside the phone's world, once for each file of tests: fills its server anew, and takes away what Hermes lacks.
import { runInContext } from 'node:vm';
import { TestEnvironment } from 'jest-environment-node';
import { unpublish } from '../../lounge/releases';
import { Server } from '../../server';
import { connect } from './wire';

const NOT_ON_THE_PHONE = [
  'globalThis.crypto',
  'globalThis.BroadcastChannel',
  'globalThis.MessageChannel',
  'Array.prototype.toSorted',
  ...['RelativeTimeFormat', 'PluralRules', 'ListFormat', 'Segmenter', 'DisplayNames', 'Locale'].map(
    (name) => `Intl.${name}`,
  ),
];

const { SERVERS = '', JEST_WORKER_ID } = process.env;
// The one of this worker, which startServers.ts has started.
const server = new Server(...(JSON.parse(SERVERS)[Number(JEST_WORKER_ID) - 1] as [string, string]));

export default class Phone extends TestEnvironment {
  override customExportConditions = ['require', 'react-native'];

  override async setup() {
    await super.setup();
    unpublish(server);
    await server.demo();
    this.global.outside = { server, ...connect };
    for (const name of NOT_ON_THE_PHONE) runInContext(`delete ${name}`, this.getVmContext()!);
  }
}
