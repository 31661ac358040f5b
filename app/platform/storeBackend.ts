/** What the platform offers to keep the entries across restarts. */
export interface StoreBackend {
  /** Resolves with all entries, and with the key that encrypts secrets. */
  open(): Promise<{ entries: Iterable<[string, string]>; secretKey: Uint8Array }>;
  write(key: string, value: string): Promise<void>;
}
