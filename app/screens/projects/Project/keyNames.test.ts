import { strFromU8, unzipSync } from 'fflate';
import type { DeviceButtonRecord, DeviceUnit } from '../../../core/types/cloud';
import { keyNameSheets } from './keyNames';
import { writeWorkbook } from './workbook';

const unit = (bdAddr: string, name: string, appearanceType = 'switch') => ({ bdAddr, name, appearanceType }) as DeviceUnit;
const keys = (bdAddr: string, ...indexes: number[]) => indexes.map(index => ({ bdAddr, index, name: `${bdAddr}${index}` }) as DeviceButtonRecord);
/** Panel rows carry a star. */
const sheets = (units: DeviceUnit[], buttons: DeviceButtonRecord[]) =>
  keyNameSheets(units, buttons).map(({ rows }) => rows.slice(1).map(({ cells, isMarked }) => `${isMarked ? '*' : ''}${cells.join(' ')}`));

test('panels are listed on the sheet for their number of keys, with the keys in order', () => {
  const units = [unit('a', 'Hall'), unit('l', 'Lamp', 'light'), unit('b', 'Bath'), unit('b', 'Bath 2'), unit('c', 'Cellar'), unit('d', 'Dumb'), unit('e', 'Eight')];
  const buttons = [...keys('e', 1, 2, 3, 4, 5, 6, 7, 8), ...keys('a', 3, 1, 2, 4), ...keys('b', 5, 4, 3, 2, 1, 0), ...keys('c', 0, 1), ...keys('l', 1), ...keys('x', 1)];
  expect(sheets(units, buttons)).toEqual([
    ['*Hall ', 'a1 按键1', 'a2 按键2', 'a3 按键3', 'a4 按键4'],
    ['*Bath ', 'b0 按键1', 'b1 按键2', 'b2 按键3', 'b3 按键4', 'b4 按键5', 'b5 按键6'],
    ['*Eight ', 'e1\ne2 按键1\n按键2', 'e3\ne4 按键3\n按键4', 'e5\ne6 按键5\n按键6', 'e7\ne8 按键7\n按键8'],
    ['*Cellar ', 'c0 按键1', 'c1 按键2'],
  ]);
  expect(keyNameSheets([], []).map(({ name, rows }) => [name, rows.length])).toEqual([['4键', 0], ['6键', 0], ['8键', 0], ['其他', 0]]);
});

test('special characters in a panel name are escaped in the workbook', () => {
  const files = unzipSync(writeWorkbook([{ name: 'A&B', rows: [{ cells: ['</t><f>1</f>\u0000\uD800&"😀'] }] }]));
  expect(strFromU8(files['xl/worksheets/sheet1.xml'])).toContain('<t xml:space="preserve">&lt;/t&gt;&lt;f&gt;1&lt;/f&gt;&amp;&quot;😀</t>');
  expect(strFromU8(files['xl/workbook.xml'])).toContain('name="A&amp;B"');
});
