/** White words on a picture, which may be as white as they are. */
export const ON_PICTURE = {
  color: '#FFFFFF',
  textShadowColor: 'rgba(0,0,0,0.45)',
  textShadowOffset: { width: 0, height: 1 },
  textShadowRadius: 4,
} as const;
