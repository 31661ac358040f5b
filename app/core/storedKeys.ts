import type { ThemeRecord } from './AppGlobals/theme';
import type { BusDocument } from './types/bus';
import type { DeviceRecord, DeviceUnit, GroupRecord, HomeSummary, ProductInfo, RhythmPoint, SceneRecord } from './types/cloud';
import type { KeyRule, SceneDocument } from './types/gateway';
import type {
  AccountMesh, HomeAirDevice, HomeAirSystem, HomekitMesh, MissedNumbers, NewBatteryDevice, PendingDeletion, Removal, UnfinishedRecord,
} from './types/home';
import type { LocalHomeRecord } from './types/localHome';

/** Everything that the app stores across restarts. A new key is one row here; names and documents must stay as phones have them stored. */

interface Facts {
  /** Holds a password, key or token, which is encrypted before it is passed to the platform. */
  isSecret?: true;
  /** Cleared by log-out and by the deletion of the account. */
  endsWithAccount?: true;
  /** Cleared when the current home is no longer the account's. */
  endsWithHome?: true;
}

/** `document` is there for its type only. */
interface Row<Document> extends Facts {
  document?: Document;
}

const text = (facts: Facts = {}): Row<never> => facts;

const json = <Document>(facts: Facts = {}): Row<Document> => facts;

/** The server's whole reply. Without the list of this name it counts as not loaded. */
const reply = <Document>(list: keyof Document): Row<Document> & { list: keyof Document } => ({ list });

export const appKeys = {
  // the account
  phone: text({ endsWithAccount: true }),
  password: text({ endsWithAccount: true, isSecret: true }),
  token: text({ endsWithAccount: true, isSecret: true }),
  /** What kind of account it is; a visitor's is `VISITER`. */
  customer: text({ endsWithAccount: true }),
  homeList: json<HomeSummary[]>({ endsWithAccount: true, isSecret: true }),
  /** A new home whose set-up is not complete yet. */
  newHome: json<{ uuid: string; name: string }>({ endsWithAccount: true }),
  homeMesh: json<AccountMesh[]>({ endsWithAccount: true, isSecret: true }),
  /** The user's role in each home, by its uid. */
  homeRoles: json<Partial<Record<string, string>>>({ endsWithAccount: true }),
  isGateWayServerConfig: text(),
  result: text(),

  // the current home and mesh
  homeUid: text({ endsWithAccount: true, endsWithHome: true }),
  /** Mesh id. */
  using: text({ endsWithAccount: true, endsWithHome: true }),
  meshUid: text({ endsWithHome: true }),
  data: json<LocalHomeRecord>({ endsWithAccount: true, endsWithHome: true, isSecret: true }),
  fingerPrint: text(),

  // homes of Apple Home, which are run without an account
  homekitHomeUuid: text(),
  homekitData: json<HomekitMesh[]>({ isSecret: true }),

  // the phone and the app
  firstUsing: text(),
  goToHomeApp: text(),
  language: text(),
  theme: json<ThemeRecord>(),
  themeUid: text(),
  apperance: json<ProductInfo[]>(),
  updateApk: json<{ updateVersion: string; isUpdate: true; currentVersion: string; updatePath: string }>(),
  advancedSettings: text(),
  /** "true": the phone joins a mesh in the central's role. */
  central: text(),
  busSystem: json<BusDocument>(),
  wifiStatus: text(),

  // permissions that were granted
  requestPermissions: text(),
  readWrite: text(),
  location: text(),
  camera: text(),
  /** For the phone's scanner. */
  cameraPermissions: text(),
  read: text(),
  coarseLocation: text(),
  fineLocation: text(),
};

/** Values that are stored per home. All of them are cleared with the home and with the account, without an `endsWith…` flag. */
export const homeKeys = {
  homeDevice: reply<{ devices: DeviceRecord[] }>('devices'),
  homeDeviceUnit: reply<{ deviceUnits: DeviceUnit[] }>('deviceUnits'),
  /** Each unit has its `group` here. */
  homeDeviceUnitGroups: reply<{ deviceUnits: DeviceUnit[] }>('deviceUnits'),
  homeGroup: reply<{ groups: GroupRecord[] }>('groups'),
  homeScene: reply<{ scenes: SceneRecord[] }>('scenes'),
  homeRhythm: reply<{ rhythms: RhythmPoint[] }>('rhythms'),
  homeAirSystem: reply<{ airSystems: HomeAirSystem[] }>('airSystems'),
  homeAirSystemDevices: reply<{ airSystems: HomeAirDevice[] }>('airSystems'),
  meshAdvanceSceneDetail: json<Partial<SceneDocument>>(),
  meshAdvanceSceneSimple: text(),
  /** "1" until the server has accepted the latest copy of the gateway's scenes. */
  unsavedScenes: text(),
  unfinishedRemovals: json<Removal[]>(),
  unfinishedRecords: json<UnfinishedRecord[]>(),
  newSleepers: json<NewBatteryDevice[]>(),
  forgettings: json<PendingDeletion[]>(),
  forgottenRules: json<KeyRule[]>(),
  missedNumbers: json<MissedNumbers>(),
  homeKitBtAddr: text(),
  wifiBtAddr: text(),
  latitude: text(),
  longitude: text(),
  /** Hours east of UTC in each month. */
  zone: text(),
  // Nothing fills these two, but a phone may still hold them.
  homeDeviceButton: text(),
  homeGroupVersion: text(),
};

export type AppKey = keyof typeof appKeys;
export type HomeKeyName = keyof typeof homeKeys;

/** A home's uid, directly followed by the name; `homeKey` makes it. */
export type HomeKey<Name extends HomeKeyName = HomeKeyName> = string & { readonly homeKey: Name };

export type StoredKey = AppKey | HomeKey;

/** Texts have no document. */
export type Documents<Rows extends Record<string, Row<unknown>>> = { [Name in keyof Rows]: NonNullable<Rows[Name]['document']> };

export type DocumentOf<Key extends StoredKey> =
  Key extends AppKey ? Documents<typeof appKeys>[Key]
  : Key extends HomeKey<infer Name> ? Documents<typeof homeKeys>[Name]
  : never;
