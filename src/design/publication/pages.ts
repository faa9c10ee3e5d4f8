/*
 * Checks the pages that a publication carries and turns a reader's answers to one of their forms
 * into a submission. Validation descends from the list to a page, its blocks, a form, its fields
 * and their options. Each of these validators returns null for valid data or the words of the
 * first failure, which validatePage completes with the page and the position of the block. The
 * data is not rebuilt on the way. resolveFormSubmission relies on pages that have already passed,
 * so it checks only what the reader sent and whether the page is live.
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

export const REMOTE_PAGE_LIMITS = {
  pages: 30,
  blocksPerPage: 60,
  title: 120,
  text: 4000,
  label: 60,
  link: 500,
  alt: 240,
  formFields: 12,
  choiceOptions: 20,
  answer: 2000,
  payload: 300_000,
} as const;

const LIMITS = REMOTE_PAGE_LIMITS;

/** A text with its Arabic beside it: {title, titleAr}. */
type Twin<Name extends string> = { [name in Name]: string } & { [name in `${Name}Ar`]?: string };

export interface FormOption extends Twin<'label'> {
  value: string;
}

export interface FormField extends Twin<'label'> {
  key: string;
  kind: 'text' | 'long' | 'choice';
  required?: boolean;
  options?: FormOption[];
}

export interface PageForm extends Twin<'submitLabel'>, Twin<'doneMessage'> {
  type: 'form';
  id: string;
  fields: FormField[];
}

/**
 * The type field selects the shape, and validateBlock holds one case for each type. A type added
 * here without a case there is refused as unsupported, and the whole publication with it.
 */
export type PageBlock =
  | ({ type: 'heading' | 'text' } & Twin<'text'>)
  | ({ type: 'image'; url: string; aspect?: number } & Partial<Twin<'alt'>>)
  | ({ type: 'button'; link: string } & Twin<'label'>)
  | ({ type: 'link_row'; symbol?: string; link: string } & Twin<'title'> & Partial<Twin<'subtitle'>>)
  | ({ type: 'card'; image?: string; link?: string } & Twin<'text'> & Partial<Twin<'title'>>)
  | { type: 'divider' }
  | PageForm;

export interface RemotePage extends Twin<'title'> {
  slug: string;
  showInSettings?: boolean;
  requiresFeature?: string;
  startsAt?: string;
  endsAt?: string;
  blocks: PageBlock[];
}

/**
 * Holds trimmed answers under the keys of their fields. An optional field left blank has no entry,
 * so a reader of answers must expect missing keys.
 */
export interface FormSubmission {
  pageSlug: string;
  formId: string;
  answers: Record<string, string>;
}

/** The text of a field for a reader: its Arabic for an Arabic reader when there is one. */
export function twinText<Name extends string>(
  record: { readonly [name in Name | `${Name}Ar`]?: string },
  name: Name,
  locale: string,
): string | undefined {
  // Only the exact locale "ar" selects the Arabic text; a locale such as "ar-SA" gets the plain
  // one.
  const arabic = locale === 'ar' ? record[`${name}Ar`] : undefined;
  // An empty Arabic text falls back as a missing one does, which ?? would not do.
  return arabic || record[name];
}

/**
 * The required flag concerns the plain text alone. The Arabic one may be missing in either case,
 * but must be filled when it is there. With required false, {altAr: "x"} passes without an alt,
 * and twinText then gives undefined to a reader in another language.
 */
export function validTwin(record: JsonRecord, name: string, limit: number, required = true): boolean {
  const english = record[name];
  const arabic = record[`${name}Ar`];
  return (
    (english === undefined ? !required : isFilledText(english, limit)) &&
    (arabic === undefined || isFilledText(arabic, limit))
  );
}

/**
 * The patterns given to this are anchored at both ends, so the whole text has to match, and they
 * carry no g flag, so test keeps no position from one call to the next.
 */
const matches = (value: unknown, pattern: RegExp): value is string => isText(value) && pattern.test(value);
const isFlag = (value: unknown) => value === undefined || typeof value === 'boolean';
const isHttpsLink = (value: unknown) => isText(value, LIMITS.link) && isSafeHttpsUrl(value);
const isPageLink = (value: unknown) => isText(value, LIMITS.link) && isAppLink(value);

function validateOptions(options: unknown, key: string): string | null {
  if (!Array.isArray(options) || options.length < 1 || options.length > LIMITS.choiceOptions) {
    return `needs 1 to ${LIMITS.choiceOptions} options on ${key}`;
  }
  // An option that is not a record or has no usable value is entered as null, so one set reveals
  // both malformed and repeated values: "a", "b", "a" leaves 2 entries for 3 options.
  const values = new Set(
    options.map((option) =>
      isRecord(option) && isFilledText(option.value, LIMITS.label) ? option.value : null,
    ),
  );
  if (values.has(null) || values.size < options.length) return `has malformed options on ${key}`;
  // The null check above has shown that each option is a record, which validTwin needs in order to
  // read its label.
  if (!options.every((option) => validTwin(option, 'label', LIMITS.label))) {
    return `has malformed option labels on ${key}`;
  }
  return null;
}

/** The reason of a form's first failure, told after the name of its block. */
export function validateForm(form: JsonRecord): string | null {
  // One letter and up to 39 further characters make 1 to 40. Field keys follow the same count but
  // may not contain a hyphen.
  if (!matches(form.id, /^[a-z][a-z0-9_-]{0,39}$/)) return 'has a malformed form id';
  if (!validTwin(form, 'submitLabel', LIMITS.label)) return 'has a malformed submit label';
  if (!validTwin(form, 'doneMessage', LIMITS.title)) return 'has a malformed done message';
  const { fields } = form;
  if (!Array.isArray(fields) || fields.length < 1 || fields.length > LIMITS.formFields) {
    return `needs 1 to ${LIMITS.formFields} fields`;
  }
  // Answers are later gathered in a record by field key, so a second field with the same key would
  // overwrite the answer to the first.
  const keys = new Set<string>();
  for (const field of fields) {
    if (!isRecord(field) || !matches(field.key, /^[a-z][a-z0-9_]{0,39}$/)) {
      return 'has a field with a malformed key';
    }
    const { key, kind } = field;
    if (keys.has(key)) return `repeats the field key ${key}`;
    keys.add(key);
    if (!validTwin(field, 'label', LIMITS.title)) return `has a malformed label on ${key}`;
    if (!isOneOf(['text', 'long', 'choice'], kind)) return `has an unsupported field kind on ${key}`;
    if (!isFlag(field.required)) return `has a malformed required flag on ${key}`;
    // Options are examined on a choice field only. On the other kinds they are ignored here, and
    // resolveFormSubmission does not consult them either.
    const failure = kind === 'choice' ? validateOptions(field.options, key) : null;
    if (failure) return failure;
  }
  return null;
}

/** The reason of a block's first failure, told after the block's name. */
export function validateBlock(block: unknown): string | null {
  // The reasons start with a verb because validatePage puts the name and position before them, as
  // in "Page about, block 2 needs an https image."
  if (!isRecord(block)) return 'is malformed';
  switch (block.type) {
    case 'heading':
      return validTwin(block, 'text', LIMITS.title) ? null : 'has malformed text';
    case 'text':
      return validTwin(block, 'text', LIMITS.text) ? null : 'has malformed text';
    case 'image': {
      if (!isHttpsLink(block.url)) return 'needs an https image';
      if (!validTwin(block, 'alt', LIMITS.alt, false)) return 'has malformed alt text';
      // A missing aspect counts as 1 and passes. Null does not take the default and fails the type
      // test, and NaN fails because both comparisons with it are false.
      const { aspect = 1 } = block;
      return typeof aspect === 'number' && aspect >= 0.25 && aspect <= 4
        ? null
        : 'has an aspect outside 0.25 to 4';
    }
    case 'button':
      if (!validTwin(block, 'label', LIMITS.label)) return 'has a malformed label';
      return isPageLink(block.link) ? null : 'needs an app path or https link';
    case 'link_row':
      if (!validTwin(block, 'title', LIMITS.title) || !validTwin(block, 'subtitle', LIMITS.title, false)) {
        return 'has malformed text';
      }
      if (block.symbol !== undefined && !matches(block.symbol, /^[a-z0-9.]{1,60}$/)) {
        return 'has a malformed symbol';
      }
      return isPageLink(block.link) ? null : 'needs an app path or https link';
    case 'card':
      // A card needs its text and may lack a title, while a link_row needs its title and may lack
      // a subtitle.
      if (!validTwin(block, 'title', LIMITS.title, false) || !validTwin(block, 'text', LIMITS.text)) {
        return 'has malformed text';
      }
      if (block.image !== undefined && !isHttpsLink(block.image)) return 'needs an https image';
      return block.link === undefined || isPageLink(block.link) ? null : 'needs an app path or https link';
    case 'divider':
      return null;
    case 'form':
      return validateForm(block);
    default:
      // A type that is not text is written as JSON, so the number 5 reads as 5 and a missing type
      // as undefined.
      return `has an unsupported type: ${isText(block.type) ? block.type : JSON.stringify(block.type)}`;
  }
}

function validatePage(page: JsonRecord, name: string): string | null {
  const { startsAt, endsAt, blocks } = page;
  if (!validTwin(page, 'title', LIMITS.title)) return `${name} has a malformed title.`;
  if (!isFlag(page.showInSettings)) return `${name} has a malformed showInSettings.`;
  if (page.requiresFeature !== undefined && !matches(page.requiresFeature, /^[a-z][a-z0-9_.]{0,63}$/)) {
    return `${name} has a malformed requiresFeature.`;
  }
  if (startsAt !== undefined && !validDate(startsAt)) return `${name} has a malformed startsAt.`;
  if (endsAt !== undefined && !validDate(endsAt)) return `${name} has a malformed endsAt.`;
  // Both dates have been checked one by one above, so the comparison receives valid dates only. A
  // page with just one of them skips it.
  if (startsAt !== undefined && endsAt !== undefined && !startsBeforeItEnds(startsAt, endsAt)) {
    return `${name} ends before it starts.`;
  }
  if (!Array.isArray(blocks) || blocks.length < 1 || blocks.length > LIMITS.blocksPerPage) {
    return `${name} needs 1 to ${LIMITS.blocksPerPage} blocks.`;
  }
  // resolveFormSubmission takes the first form with a matching id, so a second one on the same
  // page could never be answered. The set is made anew for each page, which lets different pages
  // use the same id.
  const forms = new Set<string>();
  for (const [index, block] of blocks.entries()) {
    const reason = validateBlock(block);
    if (reason) return `${name}, block ${index + 1} ${reason}.`;
    if (block.type !== 'form') continue;
    if (forms.has(block.id)) return `${name} repeats the form id ${block.id}.`;
    forms.add(block.id);
  }
  return null;
}

/** The message of the first failure. It names the surface "ios" whichever surface is validated. */
export function validateRemotePages(pages: unknown): string | null {
  if (!Array.isArray(pages)) return 'ios.pages must be a list.';
  // An empty list passes, unlike an empty list of blocks, fields or options.
  if (pages.length > LIMITS.pages) return `ios.pages allows at most ${LIMITS.pages} pages.`;
  // Limits on single parts do not bound the total: one page of 60 text blocks with 4000 characters
  // each already has 240,000, and a second such page exceeds 300,000. The length counts UTF-16
  // units of the JSON, not bytes.
  if (JSON.stringify(pages).length > LIMITS.payload) return 'ios.pages is too large.';
  const slugs = new Set<string>();
  for (const page of pages) {
    if (!isRecord(page) || !validSlug(page.slug)) return 'ios.pages contains a malformed slug.';
    if (slugs.has(page.slug)) return `ios.pages repeats the slug ${page.slug}.`;
    slugs.add(page.slug);
    const failure = validatePage(page, `Page ${page.slug}`);
    if (failure) return failure;
  }
  return null;
}

/**
 * The default time is read from the server clock at each call, so a result holds for that moment
 * only.
 */
export const isRemotePageLive = (page: RemotePage, now = serverNow()): boolean => isWithin(page, now);

/**
 * The fields are unknown because they come from the reader. The page and form are compared
 * strictly with known ids, so a value of another type simply finds nothing.
 */
export interface SubmittedForm {
  page: unknown;
  form: unknown;
  answers: unknown;
}

export type FormResolution = { ok: true; value: FormSubmission } | { ok: false; error: string };

/** Whether one set of answers is accepted. Who may see the page is for the caller to check. */
export function resolveFormSubmission(
  pages: readonly RemotePage[] | undefined,
  submission: SubmittedForm,
  now = serverNow(),
): FormResolution {
  const refuse = (error: string): FormResolution => ({ ok: false, error });
  const page = pages?.find(({ slug }) => slug === submission.page);
  if (!page || !isRemotePageLive(page, now)) return refuse('That page is no longer available.');
  const form = page.blocks.find(
    (block): block is PageForm => block.type === 'form' && block.id === submission.form,
  );
  if (!form) return refuse('That form is no longer available.');
  if (!isRecord(submission.answers)) return refuse('Invalid answers.');
  const answers: Record<string, string> = {};
  for (const { key, label, kind, required, options = [] } of form.fields) {
    // A key such as "constructor" fits the pattern for field keys, and plain indexing would find
    // the inherited member when the reader sent no answer.
    const given = Object.hasOwn(submission.answers, key) ? submission.answers[key] : '';
    // A value that is not text counts as no answer: the number 5 is refused on a required field
    // and left out on an optional one.
    const answer = isText(given) ? given.trim() : '';
    if (!answer) {
      if (required) return refuse(`${label} is required.`);
      continue;
    }
    // The limit applies after trimming, so blanks around an answer do not count towards its 2000
    // characters.
    if (answer.length > LIMITS.answer) return refuse(`${label} is too long.`);
    // Published values may have blanks around them, which the answer has just lost.
    if (kind === 'choice' && !options.some(({ value }) => value.trim() === answer)) {
      return refuse(`${label} has an invalid choice.`);
    }
    // The loop follows the fields of the form, so entries under keys that the form does not
    // declare never reach the submission.
    answers[key] = answer;
  }
  return { ok: true, value: { pageSlug: page.slug, formId: form.id, answers } };
}
