export interface DirectionProps {
  dir?: 'ltr' | 'rtl';
  /** A screen reader speaks each language with a voice of its own. */
  lang?: 'en' | 'ar';
}
