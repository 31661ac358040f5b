import type { UnitInfo } from '../../app/core/types/mesh';
import type { BridgeEventName, BridgeEvents } from '../../app/mesh/QxBleApi/types';
import { tell } from './abilities/light';
import type { Device } from './Device';
import type { UnitState } from './state';

export const LEVEL = 3;
export const CTL = 4;
export const HSL = 5;
const FULL = 65535;

/** Mesh values are 16-bit; -1 is full. */
export const raw = (value: number): number => value & FULL;

export type Shown = Partial<Pick<UnitState, 'level' | 'temperature' | 'deltaUv' | 'hue' | 'saturation'>>;

/** The payload of an event without its sender. */
export type Told<Name extends BridgeEventName> = Omit<BridgeEvents[Name], 'addr' | 'srcType' | 'unitIndex'>;

/** One lamp, motor, sensor or load of a device. */
export class Unit {
  private cancelDelayed?: () => void;

  constructor(readonly device: Device, readonly index: number, readonly state: UnitState) {}

  get isOn(): boolean {
    return this.state.level > 0;
  }

  /** Applies the values that the unit supports and ignores the rest. */
  show({ level, temperature, deltaUv, hue, saturation }: Shown): void {
    const { state } = this;
    this.cancelDelayed?.();
    if (hue !== undefined && state.ability >= HSL) {
      Object.assign(state, { hue: raw(hue), saturation: raw(saturation ?? state.saturation), functionId: HSL });
    }
    if (temperature !== undefined && state.ability >= CTL) {
      Object.assign(state, { temperature: raw(temperature), deltaUv: deltaUv ?? 0, functionId: CTL });
    }
    if (level === undefined) return;
    const wanted = raw(level);
    state.level = state.ability >= LEVEL ? wanted : wanted && FULL;
    if (state.level) state.restoreLevel = state.level;
    // Switched on again with this brightness, it returns to its rhythm.
    else if (this.kept('isRhythmOpen', 0)) this.keep('rhythmLevel', state.restoreLevel);
  }

  turn(isOn: boolean): void {
    this.show({ level: isOn ? this.state.restoreLevel : 0 });
  }

  /** Calls `change` later, unless another one comes first. */
  delay(seconds: number, change: () => void): void {
    this.cancelDelayed?.();
    this.cancelDelayed = this.device.mesh?.clock.after(seconds, change);
  }

  /** Simulates a change at the lamp itself. */
  changeByHand(shown: Shown): void {
    this.show(shown);
    tell(this, 'onLevelStatus');
  }

  keep(name: string, value: unknown): void {
    this.state.settings[name] = value;
  }

  kept<Value>(name: string, initial: Value): Value {
    return (this.state.settings[name] as Value | undefined) ?? initial;
  }

  answer<Name extends BridgeEventName>(event: Name, payload: Told<Name>): void {
    this.device.answer(event, { ...payload, unitIndex: this.index } as Told<Name>);
  }

  /** The unit as the mesh bridge knows it. */
  info(): UnitInfo {
    const { level, restoreLevel, temperature, deltaUv, hue, saturation, functionId, groups } = this.state;
    return {
      onoff: this.isOn ? 1 : 0,
      groupList: [...groups],
      functionId,
      level,
      restoreLevel,
      hsl: { hue, saturation, lightness: level },
      restoreHsl: { hue, saturation, lightness: restoreLevel },
      ctl: { temperature, deltaUv, lightness: level },
      restoreCtl: { temperature, lightness: restoreLevel },
      levelToggleUP: 0,
      temperatureToggleUP: 0,
    };
  }
}
