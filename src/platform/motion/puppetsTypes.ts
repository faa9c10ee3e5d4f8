import type { ViewProps } from 'react-native';
import type { MovingStyle } from '../views/restyleTypes';

/** By the names of the puppets. */
export type Poses = Record<string, MovingStyle>;

export interface PuppetProps<Puppets> extends ViewProps {
  puppets: Puppets;
  name: string;
  /** Its pose until the first move. */
  first: MovingStyle;
}
