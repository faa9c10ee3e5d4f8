import { buildServer, buildWeb } from '../tools/setup.mjs';

/** Runs before the first test: they drive the app and the server as their sources are now. */
export default function build() {
  buildServer();
  buildWeb();
}
