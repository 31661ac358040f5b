import { StyleSheet, View } from 'react-native';
import { Icon } from '../../../components/Icon';
import { PanelFace } from '../../../components/PanelFace';
import { SwitchLayoutConst } from '../../../mesh/devices/panelLayouts';
import { draw, find, type Plan, plans, type Plans } from './plans';
import { type Remote, RemoteFace } from './RemoteFace';

const ownPlans: Plans = {
  ...plans,
  2: [[['-', 1], ['-', 2]]],
  3: [[['-', 1], ['-', 2], ['-', 3]]],
  '4 layout1Switch4': [[1], [2, '/', 3], [4]],
  '4 pg4key': [[1], [2], [3], [4]],
  '6 pg6key': [[1], [2], [3, 4], [5, 6]],
};

const round = (...bands: number[][]): Remote => ({ picture: 'YKQ1_ICON', height: 240, bands });

const remotes: Readonly<Record<string, Remote>> = {
  '4 layout3Switch4': round([4], [3, 1], [2]),
  '4 layout3Switch4V2': round([4], [1, 3], [2]),
  '6 layout1Switch6': { picture: 'YKQ_ICON6', height: 300, bands: [[6], [3, 4], [1, 2]], round: 5 },
  // Its buttons 5 and 6 have no place on the picture.
  '6 layout2Switch6': round([1], [2, 4], [3]),
};

/** Panels with a screen always have all keys here, however many the catalogue counts. */
export function settingsPlan(keyCount: number, layout: string): Plan | Remote | undefined {
  if (layout === SwitchLayoutConst.SWITCH_LAYOUT_WITH_SCREEN) return ownPlans[16];
  return find<Plan | Remote>({ ...ownPlans, ...remotes }, keyCount, layout);
}

interface SettingsFaceProps {
  pid: number;
  cid: number;
  /** Gets the number that the key shows. For an `isLowPowerButton11`, `elevenKeyButtons` maps it to the button. */
  onPress: (key: number) => void;
}

/** A panel whose keys show their numbers. */
export function SettingsFace({ pid, cid, onPress }: SettingsFaceProps) {
  const keyCount = SwitchLayoutConst.getSwitchButtons(pid, cid);
  const plan = settingsPlan(keyCount, SwitchLayoutConst.getSwitchLayout(pid, cid));
  if (!plan) return keyCount === 0 ? <View style={styles.device}><Icon name="SHEBEI_ICON_CMP" size={120} /></View> : null;
  if ('picture' in plan) return <RemoteFace remote={plan} onPress={onPress} />;
  return <PanelFace rows={draw(plan, button => ({ button, name: String(button) }))} onPress={onPress} />;
}

const styles = StyleSheet.create({
  device: { alignSelf: 'center', margin: 20 },
});
