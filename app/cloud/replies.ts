import { key, list, maybe, number, numberKey, record, text, type Shape, type ValueOf } from '../core/shape';
import type {
  AirSystem2DeviceView, AirSystem2PanelView, AirSystem2Record, AirSystemRecord, ButtonCmdDest, DeviceButtonCMDImpl, DeviceButtonRecord, DeviceRecord,
  DeviceSensor, DeviceUnit, DeviceUnitGroup, GroupRecord, GroupVersion, HomeGateway, HomeRecord, MeshRecord, RhythmPoint, SceneItem, SceneRecord, SensorDest,
} from '../core/types/cloud';
import type { ReplyStatus } from './HttpUtil/outcome';

const mayBeText = maybe(text);
const unit = { bdAddr: key, unit: numberKey };
const maybeUnit = { bdAddr: mayBeText, unit: number, groupId: number };
const colour = { level: number, temperature: number, hue: number, saturation: number };
const airState = { windSpeed: number, mode: number, settingTemperature: number, environmentTemperature: number };

/** In a scene, negative fade times are the codes of colour loops. The server may return them as unsigned numbers, which devices don't know. */
const fadeTime: typeof number = {
  read(value) {
    const time = number.read(value);
    return time && time | 0;
  },
};

const items = list(record<SceneItem>({
  ...maybeUnit, ...colour, destType: text, name: text, appearanceType: text, transitionTime: fadeTime, delayTime: number, deltaUV: number,
  rhythmType: mayBeText, airType: mayBeText,
}));

const commands = list(record<DeviceButtonCMDImpl>({
  function: number,
  dests: list(record<ButtonCmdDest>({ ...maybeUnit, ...colour, destType: text, sceneId: number, percent: number, deltaUV: number })),
}));

const sensorStep = { function: number, step1Time: number, step1Level: number, step1Para1: number, step1Para2: number, offDuration: number };

const attributes = record<DeviceUnit['attr']>({
  light: maybe(record({ maxBrightness: number, minBrightness: number, transitionTime: number, current: number, maxPower: number })),
  panel: maybe(record({ bgLevel: number, bgStartHour: number, bgStartMinute: number, bgEndHour: number, bgEndMinute: number })),
  sensor: maybe(record({
    dests: maybe(list(record<SensorDest>({ ...maybeUnit, destType: text, sceneId: number }))), sensitivity: number, sensorMode: number, ...sensorStep,
    luxLimit: number, timeType: number, startHour: number, startMin: number, endHour: number, endMin: number,
  })),
  gateWay: maybe(record({})),
});

/** The records of a home, by the name of their list. */
export const records = {
  homes: record<HomeRecord>({ uid: key, name: text, description: mayBeText, location: mayBeText }),
  meshs: record<MeshRecord>({ meshId: key, homeUid: text, pwd: text, name: text, uid: text, sort: number }),
  devices: record<DeviceRecord>({
    bdAddr: key, name: text, appId: number, pid: number, cid: number, units: number, version: text, meshId: text, homeMeshUid: text, physicalBdAddr: mayBeText,
  }),
  deviceUnits: record<DeviceUnit>({
    ...unit, name: text, appearanceType: text, attr: attributes, sort: number, pid: number, cid: number, appId: number, units: number, group: maybe(list(number)),
  }),
  deviceUnitGroups: record<DeviceUnitGroup>({ ...unit, groupId: numberKey }),
  deviceButtons: record<DeviceButtonRecord>({ bdAddr: key, index: number, name: text, action: text, actionTime: number, cmds: commands }),
  groups: record<GroupRecord>({
    groupId: numberKey, uid: text, name: text, groupType: text, parentGroupId: number, roomType: mayBeText, sort: number, icon: number, transitionTime: number,
  }),
  groupVersions: record<GroupVersion>({ ver: number, groupId: number }),
  rhythms: record<RhythmPoint>({ ...maybeUnit, uid: text, destType: text, sceneId: number, key: number, level: number, temp: number, time: text }),
  scenes: record<SceneRecord>({ sceneId: numberKey, name: text, icon: number, sort: number, groupId: number, items }),
  sensors: record<DeviceSensor>({
    ...unit, ...colour, uid: text, sensorMode: text, destType: text, destBdAddr: mayBeText, destUnit: number, destGroup: number, destScene: number, ...sensorStep,
    luxLimit: number, deltaUV: number, timeType: number, startHour: number, startMinute: number, endHour: number, endMinute: number,
  }),
  homeGateways: record<HomeGateway>({ bdAddr: key }),
  /** Gateways of both generations, and the units of the first. */
  airSystems: record<AirSystemRecord & Partial<AirSystem2Record>>({
    ...airState, uid: text, index: number, systemType: text, name: text, gatewayIp: mayBeText, ip: mayBeText, port: mayBeText, groupId: number,
  }),
  airSystemDevices: record<AirSystem2DeviceView>({ ...airState, uid: mayBeText, index: number, airSystemName: text, name: text, systemType: text, groupId: number }),
  panels: record<AirSystem2PanelView>({ uid: mayBeText, bda: mayBeText, airSystemName: text, airSystemDeviceIndex: number }),
};

type RecordOf<Name extends keyof typeof records> = ValueOf<(typeof records)[Name]>;

/** A reply with this list. */
export type Listed<Name extends keyof typeof records> = { [List in Name]: RecordOf<List>[] };

/** Any value under `error` counts as a refusal, whatever its type. */
export const refusal: Shape<string> = { read: value => (value ? (text.read(value) ?? JSON.stringify(value)) : undefined) };

/** A reply. A member that is missing or unusable is undefined, and not empty. */
export const reply = <Members extends Record<string, Shape<unknown>>>(members: Members): Shape<{ [Name in keyof Members]?: ValueOf<Members[Name]> } & ReplyStatus> =>
  record(Object.fromEntries(Object.entries({ ...members, error: refusal }).map(([name, shape]) => [name, maybe(shape)])) as never);

/** Responses of the newer service: lists under their names, or the members of one record. */
export const cloudReply = reply({
  ...Object.fromEntries(Object.entries(records).map(([name, shape]) => [name, list<unknown>(shape)])),
  uid: text, name: text, text, items, attr: attributes, authorities: list(text), mobile: text, email: text,
});

const anyReply = reply({});

/** Throws if the text is not JSON. */
export const readReply = <Reply>(json: string, shape: Shape<unknown> = anyReply): Reply => (shape.read(JSON.parse(json)) ?? {}) as Reply;
