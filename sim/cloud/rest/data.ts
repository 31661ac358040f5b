import type {
  AirSystem2DeviceView, AirSystem2PanelView, AirSystem2Record, AirSystemRecord, DeviceButtonRecord, DeviceRecord, DeviceSensor, DeviceUnit,
  GroupRecord, HomeCustomer, HomeRecord, MeshRecord, RhythmPoint, SceneRecord,
} from '../../../app/core/types/cloud';

/** Everything that the cloud remembers: one JSON document. */
export interface CloudData {
  accounts: Account[];
  /** Session tokens and the accounts that they belong to. */
  sessions: Record<string, string>;
  /** The last code sent to each phone number or e-mail address. */
  codes: Record<string, string>;
  homes: CloudHome[];
  invitations: Invitation[];
  /** Share codes and the homes that they open to visitors. */
  shares: Record<string, string>;
  nextMeshId: number;
}

export interface Account {
  /** Phone number or e-mail address. */
  name: string;
  /** Salt and hash. */
  password: string;
  /** "owner", or a provider's kind. */
  customerType: string;
  authorities: string[];
}

export interface Member {
  uid: string;
  /** The account's name. */
  userName: string;
  /** What the home calls this person. */
  name: string;
  authorities: string[];
}

interface Invitation {
  uid: string;
  homeUid: string;
  homeUserName: string;
  /** Who invites, and who is invited. */
  userName: string;
  invitedUserName: string;
  authorities: string[];
  status: 'invite' | 'accept' | 'refuse';
  createdAt: string;
}

interface CloudGateway {
  bdAddr: string;
  /** Empty while it has reported no LAN address. */
  ip: string;
  version: string;
  online: boolean;
}

export interface CloudHome extends HomeRecord {
  members: Member[];
  customer?: HomeCustomer;
  meshes: MeshRecord[];
  devices: DeviceRecord[];
  units: DeviceUnit[];
  unitGroups: { bdAddr: string; unit: number; groupId: number }[];
  buttons: DeviceButtonRecord[];
  sensors: DeviceSensor[];
  groups: GroupRecord[];
  /** Name versions by group id. */
  groupVersions: Record<string, number>;
  rhythms: RhythmPoint[];
  scenes: SceneRecord[];
  airSystems: AirSystemRecord[];
  airSystem2s: AirSystem2Record[];
  airSystem2Devices: (AirSystem2DeviceView & { uid: string })[];
  airSystem2Panels: (AirSystem2PanelView & { uid: string; bda: string })[];
  gateways: CloudGateway[];
  advanceSceneDetail?: string;
  advanceSceneSimple?: string;
  lock?: { uid: string; userName: string; token: string; until: number };
}

export function newHome(uid: string, name: string, members: Member[]): CloudHome {
  return {
    uid, name, members,
    meshes: [], devices: [], units: [], unitGroups: [], buttons: [], sensors: [], groups: [], groupVersions: {}, rhythms: [], scenes: [],
    airSystems: [], airSystem2s: [], airSystem2Devices: [], airSystem2Panels: [], gateways: [],
  };
}
