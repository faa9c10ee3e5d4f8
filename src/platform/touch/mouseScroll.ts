import type { Ref } from 'react';
import type { ScrollView } from 'react-native';

/** The `ref` of a sideways `ScrollView` without a scroll bar, so that a mouse can drag it as a finger does. */
export const useMouseScroll = (): Ref<ScrollView> => null;
