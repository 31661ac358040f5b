import type { Address, MeshCalls } from '../../app/mesh/QxBleApi/types';
import type { Device } from './Device';
import type { Mesh } from './Mesh';
import type { Unit } from './Unit';

type Values<Name extends keyof MeshCalls> = Parameters<MeshCalls[Name]>;
type AfterAddress<List> = List extends [Address, ...infer Rest] ? Rest : List extends [number, ...infer Rest] ? Rest : never;
type AfterUnit<List> = List extends [Address, number, ...infer Rest] ? Rest : List extends [number, ...infer Rest] ? Rest : never;

/** Calls that one unit carries out. A group's call goes to the command without "Group" in its name, if there is one. */
type UnitCommands = { [Name in keyof MeshCalls]?: (unit: Unit, ...values: AfterUnit<Values<Name>>) => void };
/** Calls that concern the whole device. */
type DeviceCommands = { [Name in keyof MeshCalls]?: (device: Device, ...values: AfterAddress<Values<Name>>) => void };
/** Calls that the mesh as a whole answers. */
export type MeshCommands = { [Name in keyof MeshCalls]?: (mesh: Mesh, ...values: Values<Name>) => void };

/** Answers one vendor message; undefined when it is another one. An empty list is taken without an answer. */
export type VendorCommand = (device: Device, data: number[], unit: Unit) => number[] | undefined;

/** What a kind of device understands. */
export interface Behaviour {
  units?: UnitCommands;
  device?: DeviceCommands;
  /** By vendor operation. */
  vendor?: Record<number, VendorCommand[]>;
}

export function together(...parts: Behaviour[]): Behaviour {
  const vendor: Record<number, VendorCommand[]> = {};
  for (const part of parts) {
    for (const [operation, commands] of Object.entries(part.vendor ?? {})) (vendor[Number(operation)] ??= []).push(...commands);
  }
  return {
    units: Object.assign({}, ...parts.map(({ units }) => units)) as UnitCommands,
    device: Object.assign({}, ...parts.map(({ device }) => device)) as DeviceCommands,
    vendor,
  };
}
