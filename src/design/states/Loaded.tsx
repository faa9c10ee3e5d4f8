import type { ReactNode } from 'react';
import { Loading } from '../controls/Loading';
import { Notice } from '../controls/Notice';
import type { LoadingKind } from '../controls/Skeleton';

export interface LoadedProps<T> {
  /** What `useRemote` gives, or anything of its shape. */
  remote: { data: T | null; error: string | null; reload(): unknown };
  kind?: LoadingKind;
  children(data: T): ReactNode;
}

/** The outline of what is coming, or why it did not come with a way to try again, and then the content. */
export function Loaded<T>({ remote: { data, error, reload }, kind, children }: LoadedProps<T>) {
  if (data !== null) return children(data);
  return error ? <Notice message={error} retry={() => reload()} /> : <Loading kind={kind} />;
}
