import { useState } from 'react';
import { View } from 'react-native';
import { PanelFace, type PanelPart } from '../../../components/PanelFace';
import { TabView } from '../../../components/TabView';
import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { elevenKeyButtons, SwitchLayoutConst } from '../../../mesh/devices/panelLayouts';
import { draw, find, plans, type Plans } from './plans';

const ownPlans: Plans = {
  ...plans,
  '4 layout3Switch4': [['', 4, ''], [3, '', 1], ['', 2, '']],
  '4 layout3Switch4V2': [['', 4, ''], [1, '', 3], ['', 2, '']],
  '6 layout1Switch6': [[3, 4, 5], [1, 2, 6]],
};

const KEYS_OF_PAGE = 4;
const tabs: readonly MessageKey[] = ['page1', 'page2', 'page3', 'page4', 'page5', 'page6', 'page7', 'page8', 'page9', 'page10'];
/** The tabs, and below them two rows of keys. */
const PAGES_HEIGHT = 270;

interface Panel {
  pid: number;
  cid: number;
  /** The names of the keys, starting with button 1. */
  names: readonly string[];
  /** Reported by the panel, for products that the catalogue lacks. */
  keyCount?: number;
}

/** The faces of a panel: one for each page of its screen, otherwise one or none. */
export function buttonFaces({ pid, cid, names, keyCount = 0 }: Panel): PanelPart[][][] {
  const listed = SwitchLayoutConst.getSwitchButtons(pid, cid);
  const count = listed > 0 ? listed : keyCount;
  const layout = SwitchLayoutConst.getSwitchLayout(pid, cid);
  if (layout === SwitchLayoutConst.SWITCH_LAYOUT_WITH_SCREEN) {
    return Array.from({ length: Math.min(Math.ceil(count / KEYS_OF_PAGE), tabs.length) }, (_, page) =>
      draw([[1, 2], [3, 4]], index => {
        const button = page * KEYS_OF_PAGE + index;
        return { button, name: names[button - 1] };
      }));
  }
  const plan = find(ownPlans, count, layout);
  if (!plan) return [];
  const isElevenKeys = DeviceFunctionByPidCidUtil.isLowPowerButton11(pid, cid);
  const rows = plan.filter(row => row.length);
  return [draw(rows, index => ({ button: isElevenKeys ? elevenKeyButtons[index - 1] : index, name: names[index - 1] }))];
}

interface ButtonFaceProps extends Panel {
  chosen: number;
  onPress: (button: number) => void;
}

/** A panel whose keys show their names, with the chosen one marked. */
export function ButtonFace({ chosen, onPress, ...panel }: ButtonFaceProps) {
  const [page, setPage] = useState(0);
  const faces = buttonFaces(panel);
  const face = (at: number) => <PanelFace rows={faces[at]} chosen={chosen} onPress={onPress} />;
  if (faces.length < 2) return faces.length ? face(0) : null;
  return (
    <View style={{ height: PAGES_HEIGHT }}>
      <TabView tabs={tabs.slice(0, faces.length).map(MessageCatalog.t)} page={page} onPage={setPage} isLocked>{face}</TabView>
    </View>
  );
}
