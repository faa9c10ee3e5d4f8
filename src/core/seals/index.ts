// Placeholder until the seals are drawn: replaced whole by the seals module.
export const setSealEngraving = (_engraving: unknown): void => {};
export const setMemorialAvatars = (_files: unknown): void => {};
