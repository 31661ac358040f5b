import { AppGlobals } from '../../core/AppGlobals';
import { hasGateway } from '../../core/conditions';
import { sharedInHome } from '../../core/sharedInHome';
import type { GatewayScenes, KeyRule } from '../../core/types/gateway';
import { pendingList } from '../data/pendingList';
import { gatewayScenes } from './AdvanceSceneUtil';

/** Key and sensor rules that were removed while the gateway didn't answer. They are deleted from it later. */

type Place = Pick<KeyRule, 'mac' | 'key'>;

const { read, settle, note } = pendingList('forgottenRules', ({ mac, key, sceneID }) => [mac, key, sceneID].join());

const isAt = ({ mac, key }: Place) => (rule: Place): boolean => rule.mac === mac && rule.key === key;

export const forgetRule = note;

export const isForgotten = (rule: KeyRule): boolean => read(AppGlobals.UUID).some(other => isAt(rule)(other) && other.sceneID === rule.sceneID);

/** Call this once the gateway has the current rule of the key. */
export const ruleIsTold = (home: string, place: Place): void => settle(home, ...read(home).filter(isAt(place)));

/** Call this when the mesh reports its devices, as after each start. */
export const finishRules = sharedInHome(async () => {
  const home = AppGlobals.UUID;
  const rules = read(home);
  if (!rules.length || !hasGateway()) return;
  const withoutThem = (document: GatewayScenes) => ({ ...document, devices: document.devices.filter(rule => !isForgotten(rule)) });
  if (await gatewayScenes.change(withoutThem, { isQuiet: true })) settle(home, ...rules);
});
