import type {
  AirSystem2DeviceView, AirSystem2Record, AirSystemRecord, DeviceButtonRecord, DeviceRecord, DeviceSensor, DeviceUnit,
  GroupRecord, GroupType, HomeRecord, MeshRecord, RhythmPoint, SceneItem, SceneRecord, SortItem,
} from '../../core/types/cloud';

/**
 * What requests carry: `…ReqImpl` a body, `…ReqParamsImpl` a query. Only the fields that are set go
 * out, and an update leaves the others as they are on the server.
 */
type Fields<Record, Name extends keyof Record> = Partial<Pick<Record, Name>>;

// homes and meshes
export type HomeCreateReqImpl = Fields<HomeRecord, 'name' | 'description' | 'location'>;
export type HomeUpdateReqImpl = HomeCreateReqImpl;
export type MeshCreateReqImpl = Fields<MeshRecord, 'meshId' | 'name' | 'pwd' | 'sort'>;
export type MeshUpdateReqImpl = Fields<MeshRecord, 'name' | 'sort'>;

export interface HomeListReqParamsImpl {
  limit?: number;
  /** Part of the name. */
  nameQ?: string;
  offSet?: number;
  homeContainHomeUserAuthority?: string;
  homeUserAuthority?: string;
}

export interface MeshListByParamReqParamsImpl {
  /** Central address that the scan reported for the mesh. */
  bdAddr?: string;
}

/** Sends the owner of a home a code, before someone else manages the home remotely. */
export interface SendCaptchaToHomeOwnerReqImpl {
  lang: 'EN' | 'CN';
  appName: string;
}

export interface VerifyCaptchaToHomeOwnerReqImpl {
  captcha: string;
}

/** The same before a home that has an owner is deleted. */
export type SendCaptchaWhenDeleteHomeWithOwnerReqImpl = SendCaptchaToHomeOwnerReqImpl;

/** The recipient of a code. */
export interface CaptchaReceiver {
  mobile?: string;
  email?: string;
}

// devices and their units
export type DeviceUpdateReqImpl = Fields<DeviceRecord, 'appId' | 'cid' | 'meshId' | 'name' | 'pid' | 'units' | 'version' | 'physicalBdAddr'>;
export type DeviceCreateReqImpl = DeviceUpdateReqImpl & Fields<DeviceRecord, 'bdAddr'>;
export type DeviceListReqParamsImpl = Fields<DeviceRecord, 'meshId'>;
export type DeviceUnitUpdateReqImpl = Fields<DeviceUnit, 'name' | 'visible' | 'attr' | 'sort' | 'appearanceType' | 'quick'>;
export type DeviceUnitCreateReqImpl = DeviceUnitUpdateReqImpl & Fields<DeviceUnit, 'unit'>;
export type DeviceUnitsDeleteUnitImpl = Pick<DeviceUnit, 'bdAddr' | 'unit'>;

export interface DeviceUnitsDeleteReqImpl {
  deviceUnits: DeviceUnitsDeleteUnitImpl[];
}

export interface HomeGatewayListReqParamsImpl {
  homeUid?: string;
}

export interface DeviceUnitListReqParamsImpl {
  bdAddr?: string;
  homeUid: string;
  quick?: boolean;
}

export interface DeviceUnitGroupCreateReqImpl {
  groupId: number;
}

export interface DeviceUnitGroupUpdateReqImpl {
  /** All groups of the unit from now on. */
  groupIds: number[];
}

export interface DeviceUnitGroupListReqParamsImpl {
  bdAddr?: string;
  homeUid: string;
  unit?: number;
  groupId?: number;
}

// buttons
export type DeviceButtonCreateReqImpl = Fields<DeviceButtonRecord, 'index' | 'name' | 'action' | 'cmds' | 'actionTime'>;
export type DeviceButtonUpdateReqImpl = Fields<DeviceButtonRecord, 'name' | 'cmds' | 'actionTime'>;
export type DeviceButtonListReqParamsImpl = Fields<DeviceButtonRecord, 'bdAddr' | 'index'>;

// groups
export type GroupCreateReqImpl = Fields<GroupRecord, 'groupId' | 'groupType' | 'name' | 'sort' | 'icon'>;
export type GroupGroupCreateReqImpl = Fields<GroupRecord, 'groupId' | 'name' | 'parentGroupId'>;
export type GroupUpdateReqImpl = Fields<GroupRecord, 'name' | 'sort' | 'transitionTime' | 'rhythmEffective' | 'quick' | 'parentGroupId' | 'icon'>;

export interface GroupGetByParamReqParamsImpl {
  homeUid?: string;
  groupId?: number;
}

export interface GroupListReqParamsImpl {
  groupType?: GroupType;
  homeUid: string;
  parentGroupId?: number;
  quick?: boolean;
  roomType?: string;
}

export interface GroupVersionCreateReqImpl {
  ver: number;
}

export interface GroupVersionListReqParamsImpl {
  homeUid: string;
}

// rhythms
export type RhythmUpdateReqImpl = Fields<RhythmPoint, 'level' | 'temp' | 'time' | 'flag'>;
export type RhythmCreateReqImpl = RhythmUpdateReqImpl & Fields<RhythmPoint, 'destType' | 'bdAddr' | 'unit' | 'groupId' | 'sceneId' | 'key'>;

export interface RhythmListReqParamsImpl {
  bdAddr?: string;
  destType?: 'unit' | 'group';
  groupId?: number;
  homeUid?: string;
  unit?: number;
}

// scenes
export type SceneCreateReqImpl = Fields<SceneRecord, 'sceneId'>;
export type SceneUpdateReqImpl = Fields<SceneRecord, 'name' | 'icon' | 'sort' | 'items' | 'quick' | 'groupId'>;

export interface SceneItemUpdateReqImpl {
  /** All items of the scene from now on. */
  items: SceneItem[];
}

export interface SceneGetByParamReqParamsImpl {
  homeUid?: string;
  sceneId?: number;
}

export interface SceneListReqParamsImpl {
  groupId?: number;
  homeUid?: string;
  quick?: boolean;
}

/** JSON text that the server keeps and gives back unchanged. */
export interface AdvanceSceneDetailCreateReqImpl {
  text: string;
}

export type AdvanceSceneSimpleCreateReqImpl = AdvanceSceneDetailCreateReqImpl;

// sensors and display order
export type DeviceSensorCreateReqImpl = Partial<Omit<DeviceSensor, 'uid' | 'bdAddr'>>;
export type DeviceSensorListReqParamsImpl = Fields<DeviceSensor, 'bdAddr' | 'unit'>;

export interface SortsUpdateReqImpl {
  sorts: SortItem[];
}

// air systems
export type AirSystemCreateReqImpl = Partial<Omit<AirSystemRecord, 'uid'>>;
export type AirSystemUpdateReqImpl = Fields<AirSystemRecord, 'name' | 'gatewayIp' | 'port' | 'groupId'>;
export type AirSystemListReqParamsImpl = Fields<AirSystemRecord, 'groupId' | 'systemType'>;
export type AirSystem2CreateReqImpl = Fields<AirSystem2Record, 'ip' | 'name' | 'port' | 'systemType'>;
export type AirSystem2UpdateReqImpl = Fields<AirSystem2Record, 'ip' | 'port'>;
export type AirSystem2ListReqParamsImpl = Fields<AirSystem2Record, 'systemType'>;

export interface AirSystemControlReqImpl extends Fields<AirSystemRecord, 'mode' | 'onOff' | 'settingTemperature' | 'windSpeed'> {
  /** What the control changes: a number for the first generation, a text for the second. */
  type?: number | string;
}

export interface AirSystem2DeviceCreateReqImpl extends Partial<Omit<AirSystem2DeviceView, 'uid' | 'airSystemName' | 'systemType'>> {
  deviceType?: string;
}

export interface AirSystem2DevicePanelBindReqImpl {
  /** Address of the panel. */
  bda?: string;
  devices?: { airSystemName: string; index: number }[];
  type?: string;
}

export interface AirSystem2DevicePanelViewListReqParamsImpl {
  airSystemName?: string;
  bda?: string;
  index?: number;
}

// account
export interface CreateCaptchaReqImpl {
  lang: 'EN' | 'CN';
  appName: string;
  /** The phone number or e-mail address that is to receive the code. */
  name: string;
}
