import type { ReactElement } from 'react';
import type { RefreshControlProps } from 'react-native';

export { RefreshControl } from 'react-native';

/** On the phone the list draws its refresh control itself. */
export const aroundList = (
  _control: ReactElement<RefreshControlProps> | undefined,
  list: ReactElement,
): ReactElement => list;
