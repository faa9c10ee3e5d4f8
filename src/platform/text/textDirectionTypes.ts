export interface DirectionProps {
  dir?: 'ltr' | 'rtl';
}
