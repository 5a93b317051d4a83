import { memoize } from '../shared/memoize';

/**
 * An object that has every method: reading a name makes its function, once. It has no `then`, so that a promise may
 * resolve to it. `Methods` says which names the host answers.
 */
export function methodProxy<Methods extends object>(makeMethod: (name: string) => unknown): Methods {
  const methodOf = memoize(makeMethod);
  return new Proxy({} as Methods, {
    get: (_, name) => (typeof name !== 'string' || name === 'then' ? undefined : methodOf(name)),
  });
}
