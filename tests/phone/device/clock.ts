// The phone's timers keep the pace of the test: they never catch up on time that a busy machine lost, and they stand
// still while the server thinks. So a notice that shows for two seconds is seen however slow the machine is.
import { device } from './device';

const BEAT = 10;

const beat = setInterval(() => jest.advanceTimersByTime(device.openCalls > 0 ? 0 : BEAT), BEAT);
const stop = clearInterval;
// The app's timers end with it, and do not run on beside the next file.
afterAll(() => {
  stop(beat);
  device.isOver = true;
});

// The date stays that of the server.
jest.useFakeTimers({ doNotFake: ['Date', 'nextTick', 'queueMicrotask', 'setImmediate', 'clearImmediate'] });
