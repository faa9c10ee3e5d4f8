// npm run test:phone [file…]: the phone's own code under Jest, against the real server.
import { buildServer, commandOf, node } from './setup.mjs';

buildServer();
// Each look at the screen makes much that is soon thrown away: with more room for it, less time goes into clearing up.
const roomy = ['--min-semi-space-size=32', '--max-semi-space-size=64'];
node([...roomy, commandOf('jest'), '--config', 'tests/phone/jest/config.cjs', ...process.argv.slice(2)]);
