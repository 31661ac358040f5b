import { findProduct } from './PidCidCache';

/** Button numbers of the five keys of `isLowPowerButton11`, in order. */
export const elevenKeyButtons: readonly number[] = [5, 8, 9, 10, 11];

/** Button layouts of panels, as named in the catalogue. */
export const SwitchLayoutConst = {
  SWITCH4_LAYOUT1: 'layout1Switch4',
  SWITCH4_LAYOUT2: 'pg4key',
  SWITCH4_LAYOUT3: 'layout3Switch4',
  SWITCH4_LAYOUT3V2: 'layout3Switch4V2',
  SWITCH5_LEFT3_RIGHT2: 'left3right2',
  SWITCH5_LEFT2_RIGHT3: 'left2right3',
  SWITCH6_LAYOUT1: 'layout1Switch6',
  SWITCH6_LAYOUT2: 'pg6key',
  SWITCH6_LAYOUT3: 'layout2Switch6',
  SWITCH6_LEFT3_RIGHT3: 'left3right3',
  SWITCH_LAYOUT_FNPK: 'fnpk',
  SWITCH_LAYOUT_WITH_SCREEN: '146',
  SWITCH_LAYOUT_QVR: 'qvrChumoping',

  /** Number of buttons; -1 for an unlisted product. */
  getSwitchButtons(pid: number, cid: number): number {
    const product = findProduct(pid, cid);
    return product ? product.attributes?.switches ?? 0 : -1;
  },

  /** Name of the layout; empty if the product is not a panel or not listed. */
  getSwitchLayout(pid: number, cid: number): string {
    return panelLayout(pid, cid)[0];
  },
} as const;

/** The layout's name, then its options. */
export function panelLayout(pid: number, cid: number): string[] {
  return (findProduct(pid, cid)?.attributes?.panel?.layout ?? '').split(',');
}
