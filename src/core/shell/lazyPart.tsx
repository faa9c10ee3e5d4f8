import type { ReactNode } from 'react';
import { Loading } from '@/design/controls/Loading';
import { lazyDoor } from './lazyDoor';
import { PartMissing } from './ScreenFailure';

/** A tab of the home shell, a game or another part of a screen, which says so while its code cannot be fetched. */
export function lazyPart<Module extends object, Name extends keyof Module>(
  load: () => Promise<Module>,
  name: Name,
  meanwhile: ReactNode = <Loading />,
  Missing = PartMissing,
) {
  const door = lazyDoor(load);
  return door.piece(name, meanwhile, <Missing retry={() => void door.open().catch(() => {})} />);
}
