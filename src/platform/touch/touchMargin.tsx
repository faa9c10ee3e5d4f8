/** Widens the touch area of the pressable it stands in. The phone does so by `hitSlop` alone. */
export const TouchMargin = (_props: { size: number }) => null;
