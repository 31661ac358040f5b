import type { Address, MeshCalls } from '../../app/mesh/QxBleApi/types';
import type { Device } from './Device';
import type { Mesh } from './Mesh';
import type { Unit } from './Unit';

type Values<Name extends keyof MeshCalls> = Parameters<MeshCalls[Name]>;
type AfterAddress<List> = List extends [Address, ...infer Rest] ? Rest : List extends [number, ...infer Rest] ? Rest : never;
type AfterUnit<List> = List extends [Address, number, ...infer Rest] ? Rest : List extends [number, ...infer Rest] ? Rest : never;

/** Calls for one unit. A call for a group uses the command without "Group" in its name, if there is one. */
type UnitCommands = { [Name in keyof MeshCalls]?: (unit: Unit, ...values: AfterUnit<Values<Name>>) => void };
/** Calls for a whole device. */
type DeviceCommands = { [Name in keyof MeshCalls]?: (device: Device, ...values: AfterAddress<Values<Name>>) => void };
/** Calls for the mesh as a whole. */
export type MeshCommands = { [Name in keyof MeshCalls]?: (mesh: Mesh, ...values: Values<Name>) => void };

/** Answers one kind of vendor message; undefined for any other. An empty list means: accepted, but not answered. */
export type VendorCommand = (device: Device, data: number[], unit: Unit) => number[] | undefined;

/** The commands that a kind of device supports. */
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
