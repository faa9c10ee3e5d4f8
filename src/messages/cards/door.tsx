import { View } from 'react-native';
import { lazyDoor } from '@/core/shell/lazyDoor';

const door = lazyDoor(() => import('./InviteCard'));

/** The card's room is held meanwhile, so that the rows below it stay where they are. */
export const InviteCard = door.piece('InviteCard', <View style={{ height: 72 }} />);
