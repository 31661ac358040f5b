type Sink = (line: string) => void;

const sinks = new Set<Sink>();

/** Copies every log line to the sink until the returned function is called. */
export function copyLogTo(sink: Sink): () => void {
  sinks.add(sink);
  return () => void sinks.delete(sink);
}

/** One step: where it happens ("MeshUtilonOffGroup:groupId:"), then its values. Never a secret. */
export function log(where: string, ...values: unknown[]): void {
  if (!sinks.size) return;
  const line = [where, ...values.map(value => (typeof value === 'string' ? value : JSON.stringify(value)))].join(' ');
  for (const sink of sinks) sink(line);
}

export function logError(where: string, error: unknown): void {
  console.error(where, error);
  log(where, error instanceof Error ? error.message : String(error));
}
