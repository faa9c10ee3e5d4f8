/** What the field of a PIN says to password managers: it is none of theirs. */
export const PIN_AUTOFILL = 'off';
