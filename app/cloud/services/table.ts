import { MessageCatalog } from '../../core/MessageCatalog';
import type { CloudReply } from '../../core/types/cloud';
// Imports `ajax` alone, as the rest of `HttpUtil` needs the services created here.
import { ApiRequest } from '../HttpUtil/ajax';
import { fillPath, type Operation, type PathName, type PathValues } from '../operations/operation';
import { findCreatedRecord } from './findCreatedRecord';

type Call<Entry> = Entry extends Operation<infer Path, infer Data, infer Answer>
  ? (...given: [PathName<Path>] extends [never] ? Data : [values: PathValues<Path>, ...data: Data]) => Promise<CloudReply<Answer>>
  : never;

/** Returns the function that sends one operation. It takes the values of the path, if there are any, then the query or body. */
export function sender<Path extends string, Data extends unknown[], Answer>(
  operation: Operation<Path, Data, Answer>,
  baseURL: () => string,
): Call<Operation<Path, Data, Answer>> {
  const { method, path, createdIn } = operation;
  const hasValues = path.includes('/:');
  const send = async (...given: unknown[]) => {
    const values = (hasValues ? given[0] : {}) as PathValues<Path> & { homeUid?: string | number };
    const address = fillPath(path, values);
    if (address === undefined) return { error: MessageCatalog.t('toast29') };
    const options = { baseURL: baseURL(), data: given[hasValues ? 1 : 0] as object | undefined, homeUid: values.homeUid?.toString() };
    switch (method) {
      case 'GET': return ApiRequest.get(address, options);
      case 'DELETE': return ApiRequest.delete(address, options);
      case 'POST': return ApiRequest.post(address, {}, createdIn ? { ...options, findCreated: findCreatedRecord(createdIn, values, options.data) } : options);
      case 'PUT': return ApiRequest.put(address, {}, options);
    }
  };
  return send as Call<Operation<Path, Data, Answer>>;
}

/** Every operation of a table as a function of the same name. */
export function callable<Table extends object>(table: Table, baseURL: () => string): { [Name in keyof Table]: Call<Table[Name]> } {
  const entries = Object.entries(table as Record<string, Operation>);
  return Object.fromEntries(entries.map(([name, operation]) => [name, sender(operation, baseURL)])) as { [Name in keyof Table]: Call<Table[Name]> };
}
