import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo } from '../../../core/conditions';
import { HomeChange } from '../../../core/HomeChange';
import type { Screen } from '../../../core/Screen';
import type { ListedUnit } from '../../../core/types/mesh';
import { cachedCloudUnits } from '../../../home/data/cloudUnits';
import { loadScenes } from '../../../home/scenes/AdvanceSceneUtil';
import { matchGatewayScenes, mayMatchScenes, readMusic } from '../../../home/scenes/matchGatewayScenes';
import { knownPlainScenes, readPlainScenes } from '../../../home/scenes/plainScenes';
import { RemoteUtil } from '../../../mesh/transport/RemoteUtil';
import { followUnits, keyOf, readTargets, recordedUnit } from '../../choice/targets';
import type { Home } from './stored';

async function readAllTargets(listed: readonly ListedUnit[]): Promise<Home['targets']> {
  const targets = await readTargets(listed);
  // Hidden loads can be switched all the same.
  const hidden = [...(cachedCloudUnits()?.ofDevice.values() ?? [])].flat().filter(({ visible, appearanceType }) => !visible && appearanceType === AppGlobals.LIGHT_TYPE);
  for (const unit of hidden.map(recordedUnit)) if (targets && !targets.has(keyOf(unit))) targets.set(keyOf(unit), unit);
  return targets;
}

async function readScenes(know: (part: Home) => void): Promise<void> {
  const scenes = await readPlainScenes();
  if (scenes) know({ scenes });
  const gateway = isDemo() ? undefined : await loadScenes();
  if (gateway) know({ gateway });
  if (!scenes || !RemoteUtil.GET_ADVANCE_SCHEDULE_BY_GATEWAY || !mayMatchScenes()) return;
  const matched = await matchGatewayScenes(scenes, readMusic());
  if (matched) know({ gateway: matched });
}

/** Tells the page what a button can control, each part as soon as it is there. */
export function followHome(page: Screen<object>, know: (part: Home) => void): void {
  followUnits(page, 'all_devices', listed => void readAllTargets(listed).then(targets => targets && know({ targets })));
  void readScenes(know);
  // The scenes may only arrive while the user is choosing one.
  page.on('create', change => {
    const scenes = change === HomeChange.SCENES ? knownPlainScenes() : undefined;
    if (scenes) know({ scenes });
  });
}
