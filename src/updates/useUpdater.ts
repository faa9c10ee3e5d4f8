/*
 * Drives the update screen: it keeps the chosen channel, the installed build, the last manifest
 * and the progress, and derives from them what can be offered or installed. Check fills in the
 * manifest, download hands it to the native side and takes back fresh info, and install passes on
 * the digest found there. All three go through one helper, which clears the old message and shows
 * the result or the error.
 */
import { useEffect, useState } from 'react';
import { useAction } from '@/core/action';
import { endingAll } from '@/platform/event';
import { onActiveChange } from '@/platform/system/appState';
import { ZembNative } from '@/platform/zembNative';
import { read } from '@/platform/zembNative/answers';
import {
  type AppUpdateInfo,
  fetchManifest,
  installedInfo,
  matchesReadyUpdate,
  type UpdateChannel,
  type UpdateManifest,
} from './manifest';

const OUTCOMES = {
  stable: {
    none: 'Update information isn’t available yet. Please try again later.',
    newer: 'A new version of Zemb is available.',
    same: 'You’re using the latest published version.',
  },
  beta: {
    none: 'No beta build is published right now.',
    newer: 'A new Zemb Beta build is available.',
    same: 'You’re already on the latest beta build.',
  },
};

/** Check, download, install: one step at a time, each ending in one message. */
export function useUpdater(firstChannel: UpdateChannel) {
  const { busy, run } = useAction();
  const [channel, setChannel] = useState(firstChannel);
  const [info, setInfo] = useState<AppUpdateInfo | null>(null);
  const [manifest, setManifest] = useState<UpdateManifest | null>(null);
  // Null while no download runs; a number from 0 on while one does.
  const [progress, setProgress] = useState<number | null>(null);
  const [message, setMessage] = useState('');

  useEffect(() => {
    installedInfo().then(setInfo, () =>
      setMessage('Could not read the installed version. Please try again.'),
    );
    // An event that comes after the download has ended finds null and is dropped, so it cannot
    // bring the progress back.
    const progressing = ZembNative.addListener('appUpdateProgress', ({ percent }) =>
      setProgress((shown) => (shown === null ? null : percent)),
    );
    return endingAll(
      () => progressing.remove(),
      // The right to install is given in the system's settings, away from here.
      onActiveChange((active) => active && installedInfo().then(setInfo, () => {})),
    );
  }, []);

  // The text that the work returns becomes the message; an error goes to the same place through
  // onError.
  const step = (fallback: string, work: () => Promise<string>) =>
    run(
      async () => {
        setMessage('');
        setMessage(await work());
      },
      { fallback, onError: setMessage, quiet: true },
    );

  const check = () =>
    step('Could not check for updates.', async () => {
      // Cleared before anything is awaited, so a check that fails leaves no earlier offer
      // standing.
      setManifest(null);
      const installed = await installedInfo();
      setInfo(installed);
      const published = await fetchManifest(channel);
      setManifest(published);
      const { none, newer, same } = OUTCOMES[channel];
      return !published ? none : published.versionCode > installed.versionCode ? newer : same;
    });

  // Does nothing until a check has found a manifest.
  const download = () =>
    manifest &&
    step('The download failed. Please try again.', async () => {
      // Must come before the native call, since the listener ignores events while the progress is
      // null.
      setProgress(0);
      try {
        setInfo(await read(ZembNative.downloadAppUpdate(JSON.stringify({ ...manifest, channel }))));
        return 'The update is verified and ready to install.';
      } finally {
        setProgress(null);
      }
    });

  // Needs the digest of a waiting package, and does nothing without one.
  const install = () =>
    info?.readySha256 &&
    step('Could not open the installer.', async () => {
      try {
        return (await ZembNative.installAppUpdate(channel, info.readySha256)) === 'permission_required'
          ? 'Allow Zemb to install updates, then return here and tap Install update.'
          : 'Confirm the update in Android’s installer. You can cancel there.';
      } finally {
        // After a failure too: the package may be gone.
        setInfo(await installedInfo());
      }
    });

  // The manifest belongs to the former channel. If it stayed, download would send it under the new
  // channel's name.
  function chooseChannel(chosen: UpdateChannel) {
    setChannel(chosen);
    setManifest(null);
    setMessage('');
  }

  // With build 41 installed and 42 waiting, this is true when no manifest is loaded or it names
  // that same package. A manifest for 43 makes it false, and 43 is offered instead.
  const ready =
    !!info && info.readyVersionCode > info.versionCode && matchesReadyUpdate(info, channel, manifest);
  // Never set together with ready, so the screen has either a download or an install to show.
  const offer = info && manifest && manifest.versionCode > info.versionCode && !ready ? manifest : null;
  return { channel, info, offer, ready, busy, progress, message, chooseChannel, check, download, install };
}
