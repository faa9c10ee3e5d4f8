// npm run test:phone [file…]: the phone's own code under Jest, against the real server.
import { commandOf, gatherTexts, node } from './setup.mjs';

gatherTexts();
node([commandOf('jest'), '--config', 'tests/phone/jest/config.cjs', ...process.argv.slice(2)]);
