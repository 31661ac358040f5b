import { AppGlobals } from '../../../core/AppGlobals';
import type { DeviceButtonRecord, DeviceUnit } from '../../../core/types/cloud';
import { dataButtonIndexSort } from '../../../mesh/BleUtil/sorting';
import type { Row, Sheet } from './workbook';

interface Panel {
  name: string;
  keys: string[];
}

/** Chinese in every language of the app, as those who engrave the panels expect it. */
const TITLES: Row = { cells: ['面板名称', '按键位置'] };
const position = (key: number) => `按键${key + 1}`;
const sheetNames = { 4: '4键', 6: '6键', 8: '8键', other: '其他' };

/** Each device counts as one panel, however many units it has. */
function panelsOf(units: readonly DeviceUnit[], buttons: readonly DeviceButtonRecord[]): Panel[] {
  const panels = new Map<string, Panel>();
  for (const { bdAddr, name, appearanceType } of units) {
    if (appearanceType === AppGlobals.SWITCH_TYPE && !panels.has(bdAddr)) panels.set(bdAddr, { name, keys: [] });
  }
  for (const { bdAddr, name } of [...buttons].sort(dataButtonIndexSort)) panels.get(bdAddr)?.keys.push(name);
  return [...panels.values()].filter(({ keys }) => keys.length);
}

/** Panels with eight keys get two keys per row. */
function rowsOf({ name, keys }: Panel): Row[] {
  const single = keys.map((key, index) => [key, position(index)]);
  const cells = keys.length === 8 ? [0, 2, 4, 6].map(first => [0, 1].map(column => `${single[first][column]}\n${single[first + 1][column]}`)) : single;
  return [{ cells: [name, ''], isMarked: true }, ...cells.map(pair => ({ cells: pair }))];
}

/** The names to engrave on a home's panels, with a sheet for each panel size. */
export function keyNameSheets(units: readonly DeviceUnit[], buttons: readonly DeviceButtonRecord[]): Sheet[] {
  const panels = panelsOf(units, buttons);
  const sheetOf = ({ keys }: Panel) => sheetNames[keys.length as keyof typeof sheetNames] ?? sheetNames.other;
  return Object.values(sheetNames).map(name => {
    const rows = panels.filter(panel => sheetOf(panel) === name).flatMap(rowsOf);
    return { name, rows: rows.length ? [TITLES, ...rows] : [] };
  });
}
