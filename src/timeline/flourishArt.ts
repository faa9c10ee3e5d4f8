/** The ornament under a complete list. */
export const FLOURISH_ART = {
  viewBox: '0 0 780 310',
  path: 'M0 60C200 120 580 120 780 60L780 100C580 160 200 160 0 100z',
};
