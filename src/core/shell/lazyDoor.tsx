import { type ComponentType, type ReactNode, useEffect } from 'react';
import { createStore } from '@/core/store';

const RETRY_AFTER = 3000;

type PropsOf<Piece> = Piece extends ComponentType<infer Props> ? Props : never;

/**
 * The way into a feature for code of the first page, which must not carry the feature along. The module behind the
 * door is fetched when a piece of it is first drawn or asked for. React's `lazy` would hold a piece back for 300 ms,
 * and would remember a failed download for good.
 */
export function lazyDoor<Module extends object>(load: () => Promise<Module>) {
  const loaded = createStore<Module | null>(null);
  const failed = createStore(false);

  function missing(error: unknown): never {
    failed.set(true);
    throw error;
  }

  async function open(): Promise<Module> {
    const module = loaded.get() ?? (await load().catch(missing));
    loaded.set(module);
    return module;
  }

  /** Tries until the module is there; the answer gives up. */
  function keepOpening(): () => void {
    let wanted = true;
    const attempt = () => {
      if (wanted) open().catch(retry);
    };
    const retry = (error: unknown) => {
      console.warn(error);
      setTimeout(attempt, RETRY_AFTER);
    };
    attempt();
    return () => {
      wanted = false;
    };
  }

  /**
   * A component of the module, with `meanwhile` in its place until it has arrived, or `without` once a try failed. What
   * can be closed meanwhile takes the component's props.
   */
  function piece<Name extends keyof Module>(
    name: Name,
    meanwhile: ReactNode | ComponentType<PropsOf<Module[Name]>> = null,
    without = meanwhile,
  ) {
    // biome-ignore lint/correctness/noComponentHookFactories: doors make their pieces once, as their module loads.
    return function LazyPiece(props: PropsOf<Module[Name]>) {
      const module = loaded.use();
      const isMissing = failed.use();
      useEffect(keepOpening, []);
      if (!module) {
        const Stand = (isMissing ? without : meanwhile) as ReactNode | ComponentType<object>;
        return typeof Stand === 'function' ? <Stand {...(props as object)} /> : Stand;
      }
      const Piece = module[name] as ComponentType<object>;
      return <Piece {...(props as object)} />;
    };
  }

  return { open, piece };
}
