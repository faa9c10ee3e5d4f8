import type { PostAudience } from '@/timeline/post';
import { offeredGenderAudiences, POST_AUDIENCES } from '../audience/audiences';
import {
  COMPOSER_KINDS,
  type ComposeConfig,
  type ComposerKind,
  canPublish,
  characterLimit,
  FEATURE,
  type PostDraft,
  THREAD_PART_LIMIT,
  takesPoll,
} from '../draft/postDraft';
import type { ComposerState } from './composerStore';

/** What the composer may offer depends on these. The server's two answers are missing until they are loaded. */
export interface Terms {
  config: ComposeConfig | null;
  /** The first `config` is on its way: a picker that opened now would take one photo and no video. */
  isAwaited?: boolean;
  flags: Record<string, boolean> | undefined;
  continues: string | undefined;
}

/** For the switches that are on until the server says otherwise. */
export const isOn = ({ flags }: Terms, name: string) => flags?.[name] !== false;

export const isContinuation = ({ continues }: Terms, index: number) => !!continues || index > 0;

export const photoLimit = ({ config }: Terms) => Math.min(10, Math.max(1, config?.limits.photos ?? 1));

export const photoRoom = (terms: Terms, part: PostDraft) =>
  part.video ? 0 : photoLimit(terms) - part.photos.length;

export const videoLimit = ({ config }: Terms) => config?.limits.videoMs ?? 0;

export const voiceLimitSeconds = ({ config }: Terms) =>
  Math.floor((config?.limits.voiceNoteMs ?? 60_000) / 1000);

export const offersPoll = (terms: Terms, part: PostDraft) => takesPoll(part) && isOn(terms, 'polls');

export const offersFollowUps = (terms: Terms, part: PostDraft, index: number) =>
  part.kind === 'thought' &&
  !isContinuation(terms, index) &&
  part.poll.length === 0 &&
  !part.sticker &&
  terms.flags?.integrated_threads === true;

/** The screen has closed by the time the server could refuse a longer one. */
const followUpsFit = (terms: Terms, part: PostDraft, index: number) =>
  !offersFollowUps(terms, part, index) ||
  part.followUps.every(({ length }) => length <= characterLimit(part.kind, terms.config));

const isReady = (terms: Terms, part: PostDraft, index: number) =>
  terms.config !== null &&
  ![...part.photos, part.video].some((file) => file?.asChosen) &&
  followUpsFit(terms, part, index) &&
  canPublish(part, terms.config, isContinuation(terms, index));

/** A recording that runs would go with its part, and the earlier one would be posted. */
const isResting = ({ busy, unusedTake }: ComposerState) => !busy && unusedTake !== 'running';

export const canSend = (terms: Terms, state: ComposerState) =>
  isResting(state) && state.parts.every((part, index) => part.postId || isReady(terms, part, index));

/** The kinds that can be added to the chain right now; none while it cannot grow. */
export function kindsToAdd(terms: Terms, state: ComposerState): ComposerKind[] {
  const { parts, index } = state;
  const features = terms.config?.features ?? {};
  const grows = features.post_chains === true && isResting(state) && parts.length < THREAD_PART_LIMIT;
  if (!grows || !isReady(terms, parts[index], index)) return [];
  return COMPOSER_KINDS.filter((kind) => !FEATURE[kind] || features[FEATURE[kind]] === true);
}

export const isKeptPrivate = (config: ComposeConfig | null) =>
  !!config?.audience.isPrivate && !config.audience.isAdmin;

/** The audiences beyond those that everybody has. */
export function specialAudiences(
  { config, flags }: Pick<Terms, 'config' | 'flags'>,
  withPublic: boolean,
): PostAudience[] {
  return [
    ...(config?.audience.primes ? (['primes'] as const) : []),
    ...offeredGenderAudiences(flags, config?.audience.gender, withPublic),
  ];
}

export const audiencesFor = (terms: Terms, { kind }: PostDraft): PostAudience[] => [
  ...POST_AUDIENCES,
  ...specialAudiences(terms, kind !== 'photo' && kind !== 'voice'),
];
