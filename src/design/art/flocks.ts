import type { ImageSourcePropType } from 'react-native';

export interface FlockArt {
  white: ImageSourcePropType;
  black: ImageSourcePropType;
  flying: ImageSourcePropType;
  large: ImageSourcePropType;
  /** On the button that sends a figure, and once it is sent. */
  send: ImageSourcePropType;
  sent: ImageSourcePropType;
  tally: ImageSourcePropType;
  sound: 'sheep_baa' | 'chicken_cluck';
}

/** The figures that friends send to somebody who sleeps. */
export const FLOCK_ART: { sheep: FlockArt; chickens: FlockArt } = {
  sheep: {
    white: require('../../../assets/sleep/flock-white.png'),
    black: require('../../../assets/sleep/flock-black.png'),
    flying: require('../../../assets/sleep/flock-flying.png'),
    large: require('../../../assets/sleep/flock-white-large.png'),
    send: require('../../../assets/sleep/flock-send.png'),
    sent: require('../../../assets/sleep/flock-sent.png'),
    tally: require('../../../assets/sleep/flock-tally.png'),
    sound: 'sheep_baa',
  },
  chickens: {
    white: require('../../../assets/sleep/chicken-white.png'),
    black: require('../../../assets/sleep/chicken-black.png'),
    flying: require('../../../assets/sleep/chicken-flying.png'),
    large: require('../../../assets/sleep/chicken-white-large.png'),
    send: require('../../../assets/sleep/chicken-send.png'),
    sent: require('../../../assets/sleep/chicken-sent.png'),
    tally: require('../../../assets/sleep/chicken-tally.png'),
    sound: 'chicken_cluck',
  },
};

/** Layers of the meadow: tiles that join sideways, 400 wide at a height of 64. */
export const MEADOW: Record<'back' | 'middle' | 'front', ImageSourcePropType> = {
  back: require('../../../assets/sleep/meadow-back.png'),
  middle: require('../../../assets/sleep/meadow-middle.png'),
  front: require('../../../assets/sleep/meadow-front.png'),
};
