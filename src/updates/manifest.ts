/*
 * Fetches and checks the description of a channel's newest package, and compares it with what the
 * native side reports. A fetched body passes first a check of its shape and then one of its
 * address before a caller gets it. Callers must tell null, for nothing published, from a
 * rejection, for no connection or a manifest that breaks the rules.
 */
import { neverSent, noWayThrough } from '@/core/failure';
import { ORIGIN } from '@/core/mediaUrls';
import { within } from '@/core/time/within';
import { send } from '@/platform/network/http';
import { ZembNative } from '@/platform/zembNative';
import { read } from '@/platform/zembNative/answers';
import type { AppUpdateInfo, UpdateChannel } from '@/platform/zembNative/updates/updateTypes';

export type { AppUpdateInfo, UpdateChannel };

export const UPDATE_MANIFEST_URL = `${ORIGIN}/downloads/android-release.json`;
export const BETA_UPDATE_MANIFEST_URL = `${ORIGIN}/downloads/android-beta-release.json`;

const PACKAGE_NAME = 'app.zemb.kdl';
const MEBIBYTE = 1024 * 1024;
const LARGEST_PACKAGE = 100 * MEBIBYTE;
/**
 * In milliseconds, for the request and the reading of its body together.
 */
const LONGEST_WAIT = 15_000;

/** The newest package of a channel. Further fields are kept. */
export interface UpdateManifest {
  schemaVersion: 1;
  packageName: typeof PACKAGE_NAME;
  /** The build number, which alone says what is newer. */
  versionCode: number;
  versionName: string;
  sha256: string;
  bytes: number;
  apkUrl: string;
}

/**
 * Lowercase only. Without the m flag, $ matches just the very end, so a digest followed by a line
 * break fails.
 */
const isDigest = (value: unknown) => typeof value === 'string' && /^[0-9a-f]{64}$/.test(value);
/**
 * Whole numbers from 1 up to the largest safe integer: 42 passes; 0, 1.5 and "42" do not.
 */
const isCount = (value: unknown): value is number => Number.isSafeInteger(value) && (value as number) >= 1;

function isManifest(value: unknown): value is UpdateManifest {
  if (typeof value !== 'object' || value === null || Array.isArray(value)) return false;
  const { schemaVersion, packageName, versionCode, versionName, sha256, bytes, apkUrl } = value as Record<
    string,
    unknown
  >;
  return (
    schemaVersion === 1 &&
    packageName === PACKAGE_NAME &&
    isCount(versionCode) &&
    typeof versionName === 'string' &&
    versionName.trim() !== '' &&
    versionName.length <= 80 &&
    isDigest(sha256) &&
    isCount(bytes) &&
    bytes <= LARGEST_PACKAGE &&
    typeof apkUrl === 'string'
  );
}

/**
 * Returns the same object, not a copy. The shape must be checked first, because the URL parser
 * needs a string.
 */
export function parseUpdateManifest(value: unknown): UpdateManifest {
  if (!isManifest(value)) throw new Error('The update information is invalid.');
  const { protocol, hostname, username, password, port, pathname } = new URL(value.apkUrl);
  // The host is compared whole, so a longer name that merely begins with it fails. An empty port
  // stands for the default one of https.
  const isTrusted =
    protocol === 'https:' &&
    hostname === new URL(ORIGIN).hostname &&
    !username &&
    !password &&
    ['', '443'].includes(port) &&
    pathname.startsWith('/downloads/');
  if (!isTrusted) throw new Error('The update address is not trusted.');
  return value;
}

/** Whether the package that waits is this channel's, and the one that the manifest names. */
export function matchesReadyUpdate(
  { readyVersionCode, readyChannel, readySha256 }: AppUpdateInfo,
  channel: UpdateChannel,
  manifest?: UpdateManifest | null,
): boolean {
  // Zero or less means that no package waits.
  if (readyVersionCode <= 0 || readyChannel !== channel || !isDigest(readySha256)) return false;
  // Without a manifest, the channel and a well-formed digest are enough; with one, build number
  // and digest must both agree.
  return !manifest || (readyVersionCode === manifest.versionCode && readySha256 === manifest.sha256);
}

/** A channel's checked manifest; null when none is published. */
export async function fetchManifest(channel: UpdateChannel): Promise<UpdateManifest | null> {
  const address = channel === 'beta' ? BETA_UPDATE_MANIFEST_URL : UPDATE_MANIFEST_URL;
  let published: unknown;
  try {
    published = await within(LONGEST_WAIT, async (signal) => {
      const answer = await send(address, { withoutCookies: true, cache: 'no-store', signal });
      return answer.ok ? JSON.parse(await answer.text()) : undefined;
    });
  } catch (failure) {
    // A body that is no JSON counts as nothing published. The check of the parsed value runs after
    // this block, so its errors reach the caller.
    if (failure instanceof SyntaxError) return null;
    throw neverSent(failure) ? noWayThrough() : failure;
  }
  return published === undefined ? null : parseUpdateManifest(published);
}

export const installedInfo = () => read(ZembNative.appUpdateInfo());

/**
 * Counts in units of 1024 * 1024 bytes: 1572864 gives "1.5 MB".
 */
export const megabytesOf = ({ bytes }: UpdateManifest) => `${(bytes / MEBIBYTE).toFixed(1)} MB`;
