/**
 * Describes the messages that are shown as a symbol, and lets other code test whether a message's
 * `kind` is one before looking it up, as `previewLine` does.
 */
export interface DmPing {
  symbol: string;
  colour: string;
  sound: string;
  label: { en: string; ar: string };
}

export const DM_PINGS = {
  call: {
    symbol: '📞',
    colour: 'var(--talk-call)',
    sound: 'ping-call',
    label: { en: 'Call me', ar: 'اتصل فيني' },
  },
  money: {
    symbol: '💸',
    colour: 'var(--talk-money, #2f9e6e)',
    sound: 'ping-nudge',
    label: { en: 'Send money', ar: 'حوّل لي' },
  },
  nudge: {
    symbol: '?',
    colour: 'var(--talk-nudge)',
    sound: 'ping-nudge',
    label: { en: 'Nudge', ar: 'تنبيه' },
  },
  no: { symbol: '✗', colour: 'var(--talk-nai)', sound: 'ping-no', label: { en: 'No', ar: 'لا' } },
  checkmark: { symbol: '✓', colour: 'var(--talk-hai)', sound: 'ping-yes', label: { en: 'Yes', ar: 'نعم' } },
} satisfies Record<string, DmPing>;

/**
 * Keeps the order of the table: call, money, nudge, no.
 */
export const STACK_PINGS = Object.keys(DM_PINGS).filter((kind) => kind !== 'checkmark');

/**
 * Asks for own keys, so 'toString' is no ping; null and undefined are none either.
 */
export const isDmPing = (kind: string | null | undefined): kind is keyof typeof DM_PINGS =>
  !!kind && Object.hasOwn(DM_PINGS, kind);

export const PING_GREEN = '#34C759';
