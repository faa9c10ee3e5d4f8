import { Loading } from '@/design/controls/Loading';
import { lazyDoor } from './lazyDoor';
import { TabMissing } from './ScreenFailure';

/** A tab of the home shell, which says so while its code cannot be fetched. */
export function lazyTab<Module extends object, Name extends keyof Module>(
  load: () => Promise<Module>,
  name: Name,
) {
  const door = lazyDoor(load);
  return door.piece(name, <Loading />, <TabMissing retry={() => void door.open().catch(() => {})} />);
}
