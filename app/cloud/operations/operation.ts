export type Method = 'GET' | 'POST' | 'PUT' | 'DELETE';

/** Names of the `:name` segments of a path. */
export type PathName<Path extends string> =
  Path extends `${string}:${infer Name}/${infer Rest}` ? Name | PathName<Rest>
  : Path extends `${string}:${infer Name}` ? Name
  : never;

export type PathValues<Path extends string> = Record<PathName<Path>, string | number>;

/** One action on a resource of the cloud: how it is asked for, what goes with it and what comes back. */
export interface Operation<Path extends string = string, Data extends unknown[] = unknown[], Answer = unknown> {
  readonly method: Method;
  readonly path: Path;
  readonly createdIn?: CreatedIn;
  /** Carries the two types; never set. */
  readonly types?: { data: Data; answer: Answer };
}

/** The server's list of the records that an operation creates. */
export interface CreatedIn {
  list: 'homes' | 'meshs' | 'groups' | 'scenes' | 'rhythms' | 'sensors' | 'airSystems';
  path: string;
}

/** Declares an operation: `at('/v3/user').post<Body, Answer>()`. Every query may be left out, a body may not. */
export function at<Path extends string>(path: Path) {
  return {
    get: <Query = never, Answer = object>(): Operation<Path, [query?: Query], Answer> => ({ method: 'GET', path }),
    delete: <Query = never, Answer = object>(): Operation<Path, [query?: Query], Answer> => ({ method: 'DELETE', path }),
    post: <Body = object, Answer = object>(): Operation<Path, [body: Body], Answer> => ({ method: 'POST', path }),
    /** Like `post`, for requests that would create a second record, or be rejected, if they were sent twice. */
    postNew: <Body = object, Answer = object>(list: CreatedIn['list'], listPath: string = path): Operation<Path, [body: Body], Answer> => (
      { method: 'POST', path, createdIn: { list, path: listPath } }
    ),
    put: <Body = object, Answer = object>(): Operation<Path, [body: Body], Answer> => ({ method: 'PUT', path }),
    /** A POST without a body. */
    postNothing: <Answer = object>(): Operation<Path, [], Answer> => ({ method: 'POST', path }),
  };
}

/**
 * Inserts the values into the path, each escaped as one segment. Undefined if a value would change the path itself.
 * Addresses keep their ":"; an empty value leaves an empty segment.
 */
export function fillPath<Path extends string>(path: Path, values: PathValues<Path>): string | undefined {
  const texts = values as Record<string, string | number | undefined>;
  let isSound = true;
  const filled = path.replace(/:(\w+)/g, (_, name: string) => {
    const value = String(texts[name] ?? '');
    if (value === '.' || value === '..') isSound = false;
    return encodeURIComponent(value).replace(/%3A/g, ':');
  });
  return isSound ? filled : undefined;
}
