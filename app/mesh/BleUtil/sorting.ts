/** Comparators for a stable sort. Items whose field is missing or not a number compare as equal. */

type Having<Name extends string> = { [Field in Name]?: number | string };

const ascending = <Name extends string>(field: Name) => (a: Having<Name>, b: Having<Name>): number =>
  (a[field] as number) - (b[field] as number) || 0;

export const dataButtonIndexSort = ascending('index');
export const dataSort = ascending('sort');
export const dataKeySort = ascending('key');
export const dataIdSort = ascending('id');
export const idSort = dataIdSort;
export const dataTimerIdSort = ascending('timerId');
export const roomIdSort = ascending('roomId');
export const groupIdSort = ascending('groupId');
export const airSystemNameSort = ascending('airSystemName');
export const dataSortByDelayTime = ascending('delayTime');

/** Strongest signal first. */
export function rssiSort(a: Having<'rssi'>, b: Having<'rssi'>): number {
  return ascending('rssi')(b, a);
}

export function groupHeaderDataSort(a: { groupHeaderData: Having<'sort'> }, b: { groupHeaderData: Having<'sort'> }): number {
  return dataSort(a.groupHeaderData, b.groupHeaderData);
}

/** Sorts in place. */
export function handerSort(list: number[]): number[] {
  return list.sort((a, b) => a - b);
}
