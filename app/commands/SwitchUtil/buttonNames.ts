import { AppGlobals } from '../../core/AppGlobals';
import { refuse } from '../../core/guards';
import { controlAddress } from '../../mesh/control/addressing';
import { SW_SET_BTN_NAME_OP_CODE } from '../../mesh/frames/panelOperations';
import { GLYPH, NAME_PART, nameSector, nameSlot, panelNames } from '../../mesh/frames/touchPanels';
import { QxBleApi } from '../../mesh/QxBleApi';
import { PanelFontUtil } from '../PanelFontUtil';

/** Panels with a screen draw the names of their buttons from glyphs that the app writes into their memory. */

const BUTTONS_IN_SECTOR = 4;
const MAX_LENGTH = 4;

function send(btAddr: string, frame: number[]): void {
  QxBleApi.vendorSend(controlAddress(btAddr), AppGlobals.UNIT0, SW_SET_BTN_NAME_OP_CODE, frame);
}

/** Clears the names of the button and of the three that share its sector. */
export function clearSwBtnName(btAddr: string, button: number): void {
  send(btAddr, panelNames.clear.make({ address: nameSector(button) }));
}

/** One of the two frames of a name. `count` is the length of the whole name, `text` at most two characters of it. */
export function getBtnNameData(button: number, part: number, count: number, text: string): number[] {
  const drawn = PanelFontUtil.resolveString(text);
  const glyphs = drawn.length > 2 * GLYPH ? [] : drawn;
  const address = nameSlot(button);
  return panelNames.write.make(part === 0 ? { address, data: [count, ...glyphs] } : { address: address + NAME_PART, data: glyphs });
}

/** The memory must have been cleared. The panel holds four characters. */
export function setSwBtnName(btAddr: string, button: number, name: string): void {
  const held = name.slice(0, MAX_LENGTH);
  send(btAddr, getBtnNameData(button, 0, held.length, held.slice(0, 2)));
  if (held.length > 2) send(btAddr, getBtnNameData(button, 1, held.length, held.slice(2)));
}

/** Makes the panel show the names that were written. */
export function refreshSwBtnName(btAddr: string): void {
  send(btAddr, panelNames.show());
}

/**
 * Writes a button's new name to the panel. `names` holds those of all buttons, because clearing it also deletes those of its
 * neighbours. If the font for the names can't be loaded, the panel keeps what it shows.
 */
export async function changeSwBtnName(btAddr: string, button: number, names: readonly (string | undefined)[]): Promise<boolean> {
  const first = button - (button % BUTTONS_IN_SECTOR);
  const neighbours = Array.from({ length: BUTTONS_IN_SECTOR }, (_, i) => first + i).filter(other => other !== button);
  const written = [button, ...neighbours].filter(other => names[other]);
  if (!(await PanelFontUtil.isReadyFor(written.map(other => names[other]).join('')))) return refuse('check_net');
  clearSwBtnName(btAddr, button);
  for (const other of written) setSwBtnName(btAddr, other, names[other]!);
  refreshSwBtnName(btAddr);
  return true;
}
