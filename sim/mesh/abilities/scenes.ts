import type { SceneItem } from '../../../app/core/types/cloud';
import { qxPercent2Level } from '../../../app/mesh/BleUtil/levels';
import { sceneState } from '../../../app/mesh/frames/sceneState';
import { MeshProfileConst } from '../../../app/mesh/profile';
import type { Address } from '../../../app/mesh/QxBleApi/types';
import type { Behaviour, MeshCommands } from '../commands';
import { bringClimate } from '../kinds/airPanel';
import type { Mesh } from '../Mesh';
import type { StoredScene } from '../state';
import { CTL, HSL, LEVEL, type Unit } from '../Unit';
import { dayNow } from './day';

const NO_SCENE = -1;
const ON_OFF = 2;
const {
  QX_PROFILE_FUNCTION_ID_ASTRO_LEVEL: LEVEL_OF_DAY, QX_PROFILE_FUNCTION_ID_ASTRO_TEMPERATURE: WHITE_OF_DAY, QX_PROFILE_FUNCTION_ID_ASTRO_CTL: LIGHT_OF_DAY,
} = MeshProfileConst;
const EVERYONE = [255, 255, 255, 255];
const ALL_UNITS = -1;

function present({ state }: Unit): StoredScene {
  const { functionId, level, temperature, hue, saturation, deltaUv } = state;
  const values = functionId === HSL ? [hue, saturation] : functionId === CTL ? [temperature, deltaUv] : [0, 0];
  return { functionId, parameter: sceneState.make({ first: functionId >= LEVEL ? level : Number(level > 0), second: values[0], third: values[1] }) };
}

/** Converts a unit's scene item from the cloud to what the unit stores. */
export function storedScene({ isHsl, isCtl, isLevel, onOff, level: percent, hue, saturation, temperature }: SceneItem): StoredScene {
  const level = qxPercent2Level(percent);
  if (isHsl && hue >= 0) return { functionId: HSL, parameter: sceneState.make({ first: level, second: hue, third: saturation }) };
  if (isCtl) return { functionId: CTL, parameter: sceneState.make({ first: level, second: temperature, third: 0 }) };
  const functionId = isLevel ? LEVEL : ON_OFF;
  return { functionId, parameter: sceneState.make({ first: isLevel ? level : Number(onOff), second: 0, third: 0 }) };
}

function bring(unit: Unit, { functionId, parameter }: StoredScene): void {
  const { first, second, third } = sceneState.read(parameter) ?? { first: 0, second: 0, third: 0 };
  // The function id doesn't tell air panels apart, as some lamps use the same one for a mode.
  if (unit.device.state.kind === 'HVAC') return bringClimate(unit, parameter);
  if (functionId === HSL) unit.show({ level: first, hue: second, saturation: third });
  else if (functionId === CTL) unit.show({ level: first, temperature: second, deltaUv: third });
  else if (functionId === LEVEL) unit.show({ level: first });
  else if (functionId === LEVEL_OF_DAY) unit.show({ ...dayNow(unit), temperature: second });
  else if (functionId === WHITE_OF_DAY) unit.show({ ...dayNow(unit), level: first });
  else if (functionId === LIGHT_OF_DAY) unit.show(dayNow(unit));
  else unit.turn(first > 0);
}

/** A shorter delay means none. */
const SHORTEST_DELAY_TENTHS = 2;

function begin(unit: Unit, scene: StoredScene): void {
  const { delayTenths = 0 } = scene;
  if (delayTenths < SHORTEST_DELAY_TENTHS) bring(unit, scene);
  else unit.delay(delayTenths / 10, () => bring(unit, scene));
}

function store(unit: Unit, sceneId: number, scene: StoredScene): void {
  unit.state.scenes[sceneId] = scene;
  unit.answer('onSceneRegStoreStatus', { status: 0 });
}

export const scenes: Behaviour = {
  units: {
    sceneAdd: (unit, sceneId, _transition, delayTenths) => store(unit, sceneId, { ...present(unit), delayTenths }),
    sceneAddWithParameter: (unit, sceneId, functionId, parameter, _transition, delayTenths) =>
      store(unit, sceneId, { functionId, parameter: [...parameter], delayTenths }),
    sceneDel(unit, sceneId) {
      delete unit.state.scenes[sceneId];
      unit.answer('onSceneRegDeleteStatus', { status: 0 });
    },
    sceneRegGet: unit => unit.answer('onSceneRegStatus', { sceneList: Object.keys(unit.state.scenes).map(Number) }),
  },
};

/** Units apply the scene without reporting their state; the recall itself is reported once. */
function recall(mesh: Mesh, address: Address, unitIndex: number, sceneId: number): void {
  for (const unit of mesh.unitsAt(address, unitIndex)) {
    const scene = unit.state.scenes[sceneId];
    if (!scene) continue;
    begin(unit, scene);
    unit.state.shownScene = sceneId;
  }
  const srcType = address.length === 6 ? MeshProfileConst.SOURCE_ADDRESS_PUBLIC : MeshProfileConst.SOURCE_ADDRESS_VIRTUAL;
  mesh.report({ event: 'onSceneRecallStatus', payload: { sceneId, srcType, addr: [...address], unitIndex } });
}

/** Ends the scene of a sensor when the room is empty. */
export function endScene(mesh: Mesh, sceneId: number): void {
  for (const unit of mesh.unitsAt(EVERYONE, ALL_UNITS)) {
    if (!unit.state.scenes[sceneId]) continue;
    unit.turn(false);
    unit.state.shownScene = NO_SCENE;
  }
  mesh.report({ event: 'onSceneOff', payload: { sceneId, srcType: MeshProfileConst.SOURCE_ADDRESS_VIRTUAL, addr: EVERYONE } });
}

export const sceneCommands: MeshCommands = {
  sceneRecall: recall,
  sceneRecallAuto: recall,
  sceneRecallWithGroups: recall,
  /** Toggling the same scene again switches its units off. */
  sceneToggle(mesh, address, unitIndex, sceneId) {
    for (const unit of mesh.unitsAt(address, unitIndex)) {
      const scene = unit.state.scenes[sceneId];
      if (!scene) continue;
      const isShown = unit.state.shownScene === sceneId;
      if (isShown) unit.turn(false);
      else begin(unit, scene);
      unit.state.shownScene = isShown ? NO_SCENE : sceneId;
    }
    mesh.report({ event: 'onSceneToggleStatus', payload: { sceneId } });
  },
  sceneDelGroup(mesh, sceneId, groupId) {
    for (const unit of mesh.unitsIn(groupId)) delete unit.state.scenes[sceneId];
  },
};
