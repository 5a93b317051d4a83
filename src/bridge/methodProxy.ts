/**
 * An object that has every method: reading a name makes its function, once. It has no `then`, so that a promise may
 * resolve to it. `Methods` says which names the host answers.
 */
export function methodProxy<Methods extends object>(makeMethod: (name: string) => unknown): Methods {
  const made = new Map<string, unknown>();
  return new Proxy({} as Methods, {
    get(_, name) {
      if (typeof name !== 'string' || name === 'then') return undefined;
      if (!made.has(name)) made.set(name, makeMethod(name));
      return made.get(name);
    },
  });
}
