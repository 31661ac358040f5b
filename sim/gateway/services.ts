/** One request to a gateway service, known by "PORT METHOD /path". */
type Service = (body: Record<string, unknown>, query: URLSearchParams) => object;
export type Services = Record<string, Service>;

export const success = { success: true };

/** A list that is read with GET and replaced whole with POST, under the same member name. */
export function list<State, Name extends keyof State & string>(state: State, address: string, name: Name, member: string): Services {
  const [port, path] = address.split(' ');
  return {
    [`${port} GET ${path}`]: () => ({ success: true, [member]: state[name] }),
    [`${port} POST ${path}`]: body => {
      // Some addresses also accept requests without the list.
      if (member in body) state[name] = (body[member] ?? []) as State[Name];
      return success;
    },
  };
}
