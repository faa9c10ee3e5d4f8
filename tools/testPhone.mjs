// npm run test:phone [file…]: the phone's own code under Jest, against the real server.
import { buildServer, commandOf, node } from './setup.mjs';

buildServer();
node([commandOf('jest'), '--config', 'tests/phone/jest/config.cjs', ...process.argv.slice(2)]);
