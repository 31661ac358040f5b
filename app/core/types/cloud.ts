/** Records that the cloud keeps and the phone caches. Types only. */

export interface HomeNetwork {
  meshId: string;
  password: string;
  name: string;
}

export interface HomeSummary {
  uuid: string;
  name: string;
  homes: HomeNetwork[];
}
