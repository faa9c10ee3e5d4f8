// Runs outside the phone's world, once for each file of tests: starts its server, and takes away what Hermes lacks.
import { runInContext } from 'node:vm';
import { TestEnvironment } from 'jest-environment-node';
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

export default class Phone extends TestEnvironment {
  override customExportConditions = ['require', 'react-native'];
  private server?: Server;

  override async setup() {
    await super.setup();
    this.server = new Server();
    await this.server.start();
    await this.server.demo();
    this.global.outside = { server: this.server, ...connect };
    for (const name of NOT_ON_THE_PHONE) runInContext(`delete ${name}`, this.getVmContext()!);
  }

  override async teardown() {
    await super.teardown();
    await this.server?.close();
  }
}
