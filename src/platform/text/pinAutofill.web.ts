/** Browsers do not heed "off" in a field that hides its letters: they offer to keep the PIN as the account's password. */
export const PIN_AUTOFILL = 'one-time-code';
