import { expect, test, vi } from 'vitest';
import { askForLocation } from '../sensors/location.web';
import { askForNotifications } from '../system/notifications.web';
import { askForMicrophone, createRecorder } from './recorder.web';

vi.mock('../media/containers.web', () => ({}));

class Device {
  state = 'inactive';
  ondataavailable = (_event: { data: Blob }) => {};
  start() {
    this.state = 'recording';
  }
  stop() {
    this.state = 'inactive';
    // The data comes 20 ms after the state has changed, so the second stop finds nothing recording
    // and has to share the promise of the first.
    setTimeout(() => this.ondataavailable({ data: new Blob(['Hello']) }), 20);
  }
}

test('a recording that is stopped just as it ends at its limit is there, and the next one is another', async () => {
  vi.stubGlobal('MediaRecorder', Device);
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia: async () => ({ getTracks: () => [] }) } });
  const recorder = createRecorder({ onFinished: () => {}, onFailed: () => {} });
  const record = async () => {
    await recorder.prepare();
    recorder.record(30);
    // Its limit, and the button.
    return Promise.all([recorder.stop(), recorder.stop()]);
  };
  const [ended, stopped] = await record();
  expect(stopped).toMatch('blob:');
  expect(stopped).toBe(ended);
  expect((await record())[1]).not.toBe(stopped);
  // Preparing forgets the last take, so a stop without a recording gives null and not the earlier
  // address.
  await recorder.prepare();
  expect(await recorder.stop()).toBe(null);
});

test('a microphone that is missing, or in use by another program, is named as what lacks', async () => {
  // The name of the exception decides: NotAllowedError would give false instead of throwing.
  const getUserMedia = () => Promise.reject(new DOMException('Not found', 'NotFoundError'));
  vi.stubGlobal('navigator', { mediaDevices: { getUserMedia } });
  await expect(askForMicrophone()).rejects.toThrow(/^No microphone is free/);
});

test('on plain http nobody is sent to settings that cannot help', async () => {
  vi.stubGlobal('isSecureContext', false);
  vi.stubGlobal('navigator', {});
  for (const ask of [askForMicrophone, askForLocation, askForNotifications])
    await expect(ask()).rejects.toThrow(/https/);
});
