/*
 * Decides whether a received value is a usable publication and answers questions about one: which
 * surface applies, which campaign is running and whether it suits a client version. Checks run in
 * a fixed order, from the general fields and the appearance through the common part of each
 * surface to what the app surfaces alone may hold, and stop at the first message. A value that
 * passes is returned as the same object under its type, with unknown fields still in it. The
 * functions that read a publication rely on that and do not check it again.
 */
import { isRecord, type JsonRecord } from '@/core/isRecord';
import { serverNow } from '@/core/time/serverNow';
import {
  isAppLink,
  isFilledText,
  isOneOf,
  isSafeHttpsUrl,
  isText,
  isWithin,
  startsBeforeItEnds,
  validDate,
  validSlug,
} from './checks';
import { type MetricPack, validateElementPack, validateScreenPacks, validateTimelinePack } from './packs';
import { type RemotePage, validateRemotePages } from './pages';
import { type ScreenLayouts, validateScreenLayouts } from './settingsLayout';

/**
 * The number must match exactly, so raising it makes this code refuse publications written for the
 * former one.
 */
export const REMOTE_CONFIG_SCHEMA_VERSION = 1;
/** The name under which publications are filed by the tools that edit them. */
export const REMOTE_CONFIG_KEY = 'client.remote.v1';
export const REMOTE_ICON_KEYS = ['primary', 'light', 'midnight', 'seasonal'] as const;
export const REMOTE_SCREEN_IDS = ['timeline', 'profile', 'watchDesk', 'messages', 'settings'] as const;
/**
 * Keys of copy and assets must start with one of these and a dot, so a new screen id also opens a
 * new group of keys.
 */
export const REMOTE_COPY_KEY_PREFIXES = ['app', ...REMOTE_SCREEN_IDS] as const;

export type RemoteScreenId = (typeof REMOTE_SCREEN_IDS)[number];
export type RemoteIconKey = (typeof REMOTE_ICON_KEYS)[number];

/**
 * Serves both as the rule for validateSections and as the source of the built-in sections. The
 * satisfies clause makes a screen id without a list a type error while keeping the literal names.
 */
export const SECTION_ALLOWLIST = {
  timeline: ['cover', 'search', 'clock', 'feed'],
  profile: ['cover', 'stats', 'actions', 'posts'],
  watchDesk: ['tabs', 'continue', 'content'],
  messages: ['inbox', 'composer'],
  settings: ['identity', 'preferences', 'account', 'information'],
} as const satisfies Record<RemoteScreenId, readonly string[]>;

export interface RemoteLook {
  slug: string;
  label: string;
  description: string | null;
  tokens: Record<string, string>;
}

/**
 * The start belongs to the campaign and the end does not, so one campaign can begin at the instant
 * another ends.
 */
export interface ForcedCampaign {
  lookSlug: string;
  iconKey: RemoteIconKey;
  startsAt: string;
  endsAt: string;
}

/**
 * Alt texts may be empty, but the other optional texts must be filled when present. The id follows
 * the same rule as a slug.
 */
export interface RemoteAnnouncement {
  id: string;
  title: string;
  titleAr?: string;
  body: string;
  bodyAr?: string;
  imageUrl?: string;
  imageAlt?: string;
  imageAltAr?: string;
  actionLabel?: string;
  actionLabelAr?: string;
  actionLink?: string;
  startsAt?: string;
  endsAt?: string;
}

export interface RemoteSurface {
  /** The sections that a screen shows; a screen that is missing shows all of its own. */
  screenSections: { [Screen in RemoteScreenId]?: string[] };
  copy: Record<string, string>;
  assets: Record<string, { url: string; alt?: string }>;
  /**
   * This field and those after it are checked on ios and android only. A web surface may carry
   * them in any form, so their types say nothing reliable there.
   */
  pages?: RemotePage[];
  supportLink?: string | null;
  announcement?: RemoteAnnouncement | null;
  timelinePack?: MetricPack;
  elementPack?: MetricPack;
  screenPacks?: Record<string, MetricPack>;
  screenLayouts?: ScreenLayouts;
}

export interface RemotePublication {
  schemaVersion: typeof REMOTE_CONFIG_SCHEMA_VERSION;
  revision: number;
  publishedAt: string | null;
  minimumClientVersion: string | null;
  maximumClientVersion: string | null;
  appearance: {
    defaultLookSlug: string | null;
    iconKey: RemoteIconKey;
    looks: RemoteLook[];
    forcedCampaign: ForcedCampaign | null;
  };
  ios: RemoteSurface;
  web: RemoteSurface;
  /**
   * When this is missing, surfaceConfig gives android the ios surface.
   */
  android?: RemoteSurface;
}

/**
 * Each list is copied, so the surfaces of the built-in publication share no array with the
 * allowlist or with each other.
 */
const everySection = (): RemoteSurface['screenSections'] =>
  Object.fromEntries(Object.entries(SECTION_ALLOWLIST).map(([screen, sections]) => [screen, [...sections]]));

/**
 * Stands in for a refused publication and is handed out by reference, so changing it would change
 * the fallback for everyone who holds it. It has no android surface, which leaves android with the
 * one for ios.
 */
export const DEFAULT_REMOTE_CONFIG: RemotePublication = {
  schemaVersion: REMOTE_CONFIG_SCHEMA_VERSION,
  revision: 0,
  publishedAt: null,
  minimumClientVersion: null,
  maximumClientVersion: null,
  appearance: { defaultLookSlug: null, forcedCampaign: null, iconKey: 'primary', looks: [] },
  ios: { screenSections: everySection(), copy: {}, assets: {} },
  web: { screenSections: everySection(), copy: {}, assets: {} },
};

/**
 * Undefined fails both tests, so a field under this rule has to be present even when it holds
 * nothing.
 */
const isTextOrNull = (value: unknown) => value === null || isText(value);
const isHttpsUrl = (value: unknown) => isText(value) && isSafeHttpsUrl(value);

/**
 * Both ends are anchored, so nothing may precede or follow the colour, and a form such as url(x)
 * is refused. Capitals are accepted.
 */
const COLOUR =
  /^(#[0-9a-f]{3,8}|rgba?\([0-9., %]+\)|hsla?\([0-9., %]+\)|color-mix\(in srgb, #[0-9a-f]{3,8} [0-9.]+%, transparent\))$/i;

/**
 * A colour is trimmed for the test only and keeps its blanks in the publication. The value of
 * colorScheme is compared as it stands, so "Dark" is refused.
 */
const isToken = ([name, value]: [string, unknown]) =>
  isText(value, 120) &&
  (name === 'colorScheme' ? isOneOf(['light', 'dark'], value) : COLOUR.test(value.trim()));

function validateAppearance(appearance: unknown): string | null {
  if (!isRecord(appearance)) return 'appearance is missing.';
  const { defaultLookSlug, iconKey, looks, forcedCampaign: campaign } = appearance;
  // The slug only has to be well formed. It may name a look that is not in looks, and so may the
  // lookSlug of a campaign.
  if (defaultLookSlug !== null && !validSlug(defaultLookSlug)) return 'defaultLookSlug is malformed.';
  if (!isOneOf(REMOTE_ICON_KEYS, iconKey)) return 'iconKey is unsupported.';
  if (!Array.isArray(looks)) return 'appearance.looks is malformed.';
  for (const look of looks) {
    const sound =
      isRecord(look) &&
      validSlug(look.slug) &&
      isText(look.label, 80) &&
      isTextOrNull(look.description) &&
      isRecord(look.tokens);
    if (!sound) return 'appearance.looks contains a malformed look.';
    if (!Object.entries(look.tokens as JsonRecord).every(isToken)) {
      return 'appearance.looks contains an invalid token.';
    }
  }
  // Null is the one way to say that there is no campaign. A missing field goes on to the next test
  // and is refused as malformed.
  if (campaign === null) return null;
  if (
    !isRecord(campaign) ||
    !validSlug(campaign.lookSlug) ||
    !isOneOf(REMOTE_ICON_KEYS, campaign.iconKey) ||
    !isText(campaign.startsAt) ||
    !isText(campaign.endsAt)
  ) {
    return 'forcedCampaign is malformed.';
  }
  const { startsAt, endsAt } = campaign;
  return validDate(startsAt) && validDate(endsAt) && startsBeforeItEnds(startsAt, endsAt)
    ? null
    : 'forcedCampaign dates are invalid.';
}

/**
 * A key has 2 to 96 characters. The dot after the prefix matters: "app.title" passes and
 * "apple.title" does not.
 */
const isPresentationKey = (key: string) =>
  /^[A-Za-z][A-Za-z0-9_.-]{1,95}$/.test(key) &&
  REMOTE_COPY_KEY_PREFIXES.some((prefix) => key.startsWith(`${prefix}.`));

function validateSections(screenSections: JsonRecord, name: string): string | null {
  for (const [screen, sections] of Object.entries(screenSections)) {
    // This has to come before the allowlist is indexed by screen, because an unknown name would
    // find no list there.
    if (!isOneOf(REMOTE_SCREEN_IDS, screen)) return `${name} contains an unsupported screen: ${screen}.`;
    if (!Array.isArray(sections) || !sections.every((section) => isText(section))) {
      return `${name}.${screen} sections are malformed.`;
    }
    // An empty list passes and is not the same as a missing screen, which shows its full set.
    const seen = new Set<string>();
    for (const section of sections) {
      if (!isOneOf<string>(SECTION_ALLOWLIST[screen], section)) {
        return `${name}.${screen} contains an unsupported section: ${section}.`;
      }
      if (seen.has(section)) return `${name}.${screen} contains a duplicate section: ${section}.`;
      seen.add(section);
    }
  }
  return null;
}

/** Whether the app has a text under this key. The caller brings it: the catalogue is large and seldom needed. */
export type KeyCheck = (key: string) => boolean;

const anyKey: KeyCheck = () => true;

/** What every surface must hold; the message of the first failure. */
export function validateSurface(surface: unknown, name: string, isCatalogKey = anyKey): string | null {
  if (!isRecord(surface)) return `${name} configuration is malformed.`;
  const { screenSections, copy, assets } = surface;
  if (!isRecord(screenSections)) return `${name}.screenSections is missing.`;
  const failure = validateSections(screenSections, name);
  if (failure) return failure;
  if (
    !isRecord(copy) ||
    !Object.entries(copy).every(([key, text]) => isPresentationKey(key) && isText(text, 1000))
  ) {
    return `${name}.copy is malformed.`;
  }
  // Only keys under "app.t." are looked up in the catalogue; one such as "profile.title" needs
  // just the right form. The web surface is exempt, so it may hold "app.t." keys that the app does
  // not know.
  if (name !== 'web') {
    const unused = Object.keys(copy).find((key) => key.startsWith('app.t.') && !isCatalogKey(key));
    if (unused !== undefined) return `${name}.copy has a key the app does not use: ${unused}.`;
  }
  if (!isRecord(assets)) return `${name}.assets is malformed.`;
  for (const [key, asset] of Object.entries(assets)) {
    if (!isPresentationKey(key) || !isRecord(asset) || !isHttpsUrl(asset.url)) {
      return `${name}.assets contains an unsafe asset.`;
    }
    if (asset.alt !== undefined && !isText(asset.alt, 240)) return `${name}.assets.${key}.alt is malformed.`;
  }
  return null;
}

function isAnnouncement(value: unknown): boolean {
  if (!isRecord(value)) return false;
  const { startsAt, endsAt } = value;
  // Only undefined counts as absent; a null reaches the rule like any other value.
  const optional = (name: string, rule: (given: unknown) => boolean) =>
    value[name] === undefined || rule(value[name]);
  const filled = (limit: number) => (given: unknown) => isFilledText(given, limit);
  const alt = (given: unknown) => isText(given, 240);
  // The comparison of dates stands last because it treats both as text. The && chain reaches it
  // only after each date that is present has passed validDate.
  return (
    validSlug(value.id) &&
    isFilledText(value.title, 120) &&
    isFilledText(value.body, 5000) &&
    optional('titleAr', filled(120)) &&
    optional('bodyAr', filled(5000)) &&
    optional('imageUrl', isHttpsUrl) &&
    optional('imageAlt', alt) &&
    optional('imageAltAr', alt) &&
    optional('actionLabel', filled(60)) &&
    optional('actionLabelAr', filled(60)) &&
    optional('actionLink', (link) => isText(link, 500) && isAppLink(link)) &&
    optional('startsAt', validDate) &&
    optional('endsAt', validDate) &&
    (startsAt === undefined ||
      endsAt === undefined ||
      startsBeforeItEnds(startsAt as string, endsAt as string))
  );
}

/** What only the surfaces of the apps may hold beyond the common rules. */
function validateAppSurface(surface: JsonRecord, name: string): string | null {
  const { supportLink, announcement } = surface;
  // Null is not absence here: pages or packs set to null go to their validator and are refused.
  // The support link and the announcement do accept null, so they are tested without this helper.
  const optional = (value: unknown, validate: (value: unknown) => string | null) =>
    value === undefined ? null : validate(value);
  const pages = optional(surface.pages, validateRemotePages);
  if (pages) return pages;
  if (supportLink !== undefined && supportLink !== null && !isHttpsUrl(supportLink)) {
    return `${name}.supportLink must be an https URL or null.`;
  }
  if (announcement !== undefined && announcement !== null && !isAnnouncement(announcement)) {
    return `${name}.announcement is malformed.`;
  }
  // A null from one check means that it passed, so ?? moves on to the next and stops at the first
  // message.
  return (
    optional(surface.timelinePack, validateTimelinePack) ??
    optional(surface.elementPack, validateElementPack) ??
    optional(surface.screenPacks, validateScreenPacks) ??
    optional(surface.screenLayouts, validateScreenLayouts)
  );
}

function firstFailure(value: unknown, isCatalogKey: KeyCheck): string | null {
  if (!isRecord(value) || value.schemaVersion !== REMOTE_CONFIG_SCHEMA_VERSION) {
    return 'Unsupported remote configuration schema.';
  }
  // Whole numbers above Number.MAX_SAFE_INTEGER are refused because neighbouring revisions could
  // no longer be told apart.
  if (!Number.isSafeInteger(value.revision) || (value.revision as number) < 0) {
    return 'Revision must be a non-negative integer.';
  }
  // The form of the versions is not examined. compareVersions copes with odd ones by reading a
  // part that is not a number as 0.
  for (const name of ['publishedAt', 'minimumClientVersion', 'maximumClientVersion']) {
    if (!isTextOrNull(value[name])) return `${name} is malformed.`;
  }
  // Only a missing android surface is skipped; null counts as present and is refused as malformed.
  const android = value.android !== undefined;
  // The order is more than a choice of message. validateAppSurface takes its surface as a record
  // by a cast, which holds only because validateSurface has already accepted it.
  return (
    validateAppearance(value.appearance) ??
    validateSurface(value.ios, 'ios', isCatalogKey) ??
    validateSurface(value.web, 'web') ??
    (android ? validateSurface(value.android, 'android', isCatalogKey) : null) ??
    validateAppSurface(value.ios as JsonRecord, 'ios') ??
    (android ? validateAppSurface(value.android as JsonRecord, 'android') : null)
  );
}

export type ValidatedConfig = { ok: true; value: RemotePublication } | { ok: false; error: string };

/** A publication is taken whole or not at all: the first failed rule refuses it. */
export function validateRemoteConfig(value: unknown, isCatalogKey = anyKey): ValidatedConfig {
  // The cast rests on the checks alone, and the caller gets its own object back, so changing that
  // object later also changes the accepted publication.
  const error = firstFailure(value, isCatalogKey);
  return error === null ? { ok: true, value: value as RemotePublication } : { ok: false, error };
}

/**
 * No catalogue check is made here, so a publication with an "app.t." key unknown to the app is
 * kept.
 */
export function normalizeRemoteConfig(value: unknown): RemotePublication {
  const result = validateRemoteConfig(value);
  return result.ok ? result.value : DEFAULT_REMOTE_CONFIG;
}

export function currentRemoteCampaign(
  { appearance: { forcedCampaign } }: RemotePublication,
  now = serverNow(),
): ForcedCampaign | null {
  // A publication without a campaign gives null at once. One outside its dates gives null too, so
  // a caller cannot tell the two apart.
  return forcedCampaign && isWithin(forcedCampaign, now) ? forcedCampaign : null;
}

/**
 * The fallback can only matter for android, since validation demands the ios and web surfaces.
 */
export const surfaceConfig = (
  publication: RemotePublication,
  surface: 'ios' | 'web' | 'android',
): RemoteSurface => publication[surface] ?? publication.ios;

/** Below 0 when the first version is the older one. Only three numbers count: "2.0" is "2.0.0". */
export function compareVersions(first: string, second: string): number {
  const numbers = (version: string) => {
    const parts = version.split('.');
    // The digits are tested before the conversion because Number("3-beta") is NaN, which differs
    // from 0 and would be returned as the result. A missing part is read as empty text and becomes
    // 0, so "1.2" gives 1, 2, 0.
    return [0, 1, 2].map((index) => (/^\d+$/.test(parts[index] ?? '') ? Number(parts[index]) : 0));
  };
  const others = numbers(second);
  // The first part that differs decides. "1.10.0" against "1.9.9" gives the differences 0, 1 and
  // -9, so the result is 1; when the parts agree, find yields undefined and the result is 0.
  return (
    numbers(first)
      .map((number, index) => number - others[index])
      .find((difference) => difference !== 0) ?? 0
  );
}

export function isForVersion(publication: RemotePublication, version: string): boolean {
  const { minimumClientVersion: lowest, maximumClientVersion: highest } = publication;
  // A bound that is null or empty is skipped, and a version equal to a bound is inside. With a
  // minimum of "1.5", version "1.5.0" compares as 0 and passes.
  return (
    !(lowest && compareVersions(version, lowest) < 0) && !(highest && compareVersions(version, highest) > 0)
  );
}
