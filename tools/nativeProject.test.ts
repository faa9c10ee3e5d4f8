import { execFileSync } from 'node:child_process';
import { expect, test } from 'vitest';
import { commandOf } from './setup.mjs';

test('the Android project that is generated has its id, its link scheme and the permissions it asks for', () => {
  const output = execFileSync(
    process.execPath,
    [commandOf('expo'), 'config', '--type', 'introspect', '--json'],
    {
      encoding: 'utf8',
      env: { ...process.env, EXPO_OFFLINE: '1', EXPO_NO_TELEMETRY: '1' },
    },
  );
  const config = JSON.parse(output);
  const { manifest } = config._internal.modResults.android.manifest;
  const permissions = manifest['uses-permission']
    .filter(({ $ }: { $: Record<string, string> }) => $['tools:node'] !== 'remove')
    .map(({ $ }: { $: Record<string, string> }) => $['android:name'].replace('android.permission.', ''));

  expect(config.android.package).toBe('app.zemb.kdl');
  expect(JSON.stringify(manifest.application)).toContain('"android:scheme":"zemb"');
  expect(manifest.application[0].$['android:usesCleartextTraffic']).toBe('true');
  expect(JSON.stringify(manifest.application)).toContain('android.intent.action.SEND_MULTIPLE');
  expect(JSON.stringify(manifest.application)).toContain('"android:foregroundServiceType":"remoteMessaging"');
  expect(permissions.sort()).toEqual([
    'ACCESS_COARSE_LOCATION',
    'ACCESS_FINE_LOCATION',
    'ACCESS_NETWORK_STATE',
    'ACCESS_WIFI_STATE',
    'BLUETOOTH',
    'BLUETOOTH_ADMIN',
    'BLUETOOTH_ADVERTISE',
    'BLUETOOTH_CONNECT',
    'BLUETOOTH_SCAN',
    'CAMERA',
    'CHANGE_WIFI_STATE',
    'FOREGROUND_SERVICE',
    'FOREGROUND_SERVICE_REMOTE_MESSAGING',
    'INTERNET',
    'MODIFY_AUDIO_SETTINGS',
    'NEARBY_WIFI_DEVICES',
    'POST_NOTIFICATIONS',
    'READ_EXTERNAL_STORAGE',
    'RECORD_AUDIO',
    'REQUEST_INSTALL_PACKAGES',
    'VIBRATE',
    'WAKE_LOCK',
    'WRITE_EXTERNAL_STORAGE',
  ]);
});
