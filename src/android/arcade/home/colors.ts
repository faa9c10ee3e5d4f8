/** The player's strip and the check-in banner are dark and gold in every look. */
export const NIGHT = {
  gold: '#F5C451',
  cream: '#F4EFE6',
  ink: '#0D0D10',
  fill: '#1C1C1F',
  hairline: 'rgba(255,255,255,0.09)',
  text: '#FFFFFF',
  /** The look's own secondary colour would sink into the dark fill wherever the look is light. */
  faintText: 'rgba(255,255,255,0.66)',
};
