// One package at a time lies in the cache. It counts as ready only once its size and digest were found right.
import { serverOrigin } from '@/platform/network/origin';
import { files } from '@/platform/storage/files';
import { deleteItem, setItem } from '@/platform/storage/secureStore';
import { storedRecord } from '@/platform/storage/storedRecord';
import { onReturn } from '@/platform/system/appState';
import { appBuild, appVersion } from '@/platform/system/deviceInfo';
import { leaveFrom } from '@/platform/system/placeLeft';
import { type Json, json } from '../answers';
import { emit } from '../events';
import { packages } from './packages';
import type { AppUpdateInfo, UpdateChannel } from './updateTypes';

const FOLDER = `${files.cache}updates/`;
const PACKAGE = `${FOLDER}zemb-update.apk`;
const READY = 'zemb.update.ready';
/** A phone ends a piece after a minute of silence, and goes on with the next: a tunnel must not cost what has come. */
const LONGEST_STALL = 5 * 60_000;

const NOT_AS_PUBLISHED = 'The download is not the published update, so it was deleted. Please try again.';

interface Release {
  channel: UpdateChannel;
  versionCode: number;
  sha256: string;
  bytes: number;
  apkUrl: string;
}

async function discard() {
  await deleteItem(READY);
  files.remove(PACKAGE);
}

async function readyRelease(): Promise<Release | null> {
  // One that cannot be read is downloaded again.
  const release = await storedRecord<Release>(READY).catch(() => null);
  if (!release || (release.versionCode > appBuild && files.exists(PACKAGE))) return release;
  // It is installed by now, or the system has emptied the cache.
  await discard();
  return null;
}

async function verify(release: Release) {
  const { bytes, sha256 } = await packages.measure(PACKAGE);
  if (bytes === release.bytes && sha256 === release.sha256) return;
  await discard();
  throw new Error(NOT_AS_PUBLISHED);
}

export async function appUpdateInfo(): Promise<Json<AppUpdateInfo>> {
  const [ready, canInstall] = await Promise.all([readyRelease(), packages.canInstall()]);
  return json<AppUpdateInfo>({
    versionName: appVersion,
    versionCode: appBuild,
    readyVersionCode: ready?.versionCode ?? 0,
    readyChannel: ready?.channel ?? '',
    readySha256: ready?.sha256 ?? '',
    canInstall,
  });
}

async function fetchPackage({ apkUrl, bytes }: Release) {
  const cut = new AbortController();
  let stall: ReturnType<typeof setTimeout> | undefined;
  const waitOn = () => {
    clearTimeout(stall);
    stall = setTimeout(() => cut.abort(), LONGEST_STALL);
  };
  waitOn();
  // The system may have put the app to sleep, and the download with it.
  const stopListening = onReturn(waitOn);
  let arrived = 0;
  const onBytes = (count: number) => {
    arrived = count;
    waitOn();
    if (count > bytes) cut.abort();
    else emit('appUpdateProgress', { percent: Math.floor((count / bytes) * 100) });
  };
  // The address names the server's host. A server on one's own computer has no https there, so it is asked the way
  // that its manifest was.
  const { pathname, search } = new URL(apkUrl);
  try {
    await packages.download(new URL(serverOrigin).origin + pathname + search, PACKAGE, onBytes, cut.signal);
  } catch {
    throw new Error(arrived > bytes ? NOT_AS_PUBLISHED : 'The download failed. Please try again.');
  } finally {
    stopListening();
    clearTimeout(stall);
  }
}

async function download(release: Release): Promise<Json<AppUpdateInfo>> {
  await discard();
  try {
    // It would fail in the middle, after many megabytes that somebody may pay for.
    await packages.checkRoom(release.bytes);
    files.makeFolder(FOLDER);
    await fetchPackage(release);
    emit('appUpdateProgress', { percent: 100 });
    await verify(release);
    await setItem(READY, JSON.stringify(release));
  } catch (failure) {
    await discard();
    throw failure;
  }
  return appUpdateInfo();
}

/** A download outlives the screen that began it. */
let running: { manifest: string; result: Promise<Json<AppUpdateInfo>> } | undefined;

export async function downloadAppUpdate(manifest: string): Promise<Json<AppUpdateInfo>> {
  if (running && running.manifest !== manifest) throw new Error('Another update is still being downloaded.');
  const { channel, versionCode, sha256, bytes, apkUrl }: Release = JSON.parse(manifest);
  running ??= {
    manifest,
    result: download({ channel, versionCode, sha256, bytes, apkUrl }).finally(() => {
      running = undefined;
    }),
  };
  return running.result;
}

export async function installAppUpdate(
  channel: UpdateChannel,
  readySha256: string,
): Promise<'permission_required' | 'installer_opened'> {
  const ready = await readyRelease();
  if (ready?.channel !== channel || ready.sha256 !== readySha256) {
    throw new Error('This update is no longer ready. Please download it again.');
  }
  if (!(await packages.canInstall())) {
    // Since version 11 Android ends an app in the moment that it is allowed to install others.
    await leaveFrom(`/updates?channel=${channel}`);
    await packages.askToInstall();
    return 'permission_required';
  }
  // It may have lain in the cache for days.
  await verify(ready);
  await packages.install(PACKAGE);
  return 'installer_opened';
}
