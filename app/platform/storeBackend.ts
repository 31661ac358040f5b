/** What the platform offers to keep the entries across restarts. */
export interface StoreBackend {
  /** Every entry, and the key that enciphers secrets. */
  open(): Promise<{ entries: Iterable<[string, string]>; secretKey: Uint8Array }>;
  write(key: string, value: string): Promise<void>;
}
