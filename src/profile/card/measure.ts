/*
 * Ties `useMeasures` to the profile card for all its parts.
 */
import { useMeasures } from '@/design/publication/store';

export const useMeasure = () => useMeasures('profile', 'profileCard');
