import type { UnitState } from '../../core/types/mesh';
import { DeviceFunctionByPidCidUtil } from './DeviceFunctionByPidCidUtil';
import type { ProductTest } from './DeviceFunctionByPidCidUtil/catalogueTest';

export type Product = Pick<UnitState, 'pid' | 'cid'>;

const { isHslCtl, isRGB, isCTL, isRGB2, isTesMireTemp, isKorrant, isLumenoRuveriz191, isTemK } = DeviceFunctionByPidCidUtil;

/** Lamps of one class take the same commands. The first matching class counts. */
const classes: readonly ProductTest[] = [
  (pid, cid) => isHslCtl(pid, cid) || isRGB(pid, cid) || isCTL(pid, cid),
  isRGB2,
  (pid, cid) => isTesMireTemp(cid, pid),
  (pid, cid) => isKorrant(pid, cid) || isLumenoRuveriz191(pid, cid),
  isTemK,
];
const UNCLASSED = -1;
const classOf = ({ pid, cid }: Product): number => classes.findIndex(test => test(pid, cid));

const ordinary: Product = { pid: 0, cid: 0 };

/** If all lamps of a group belong to one class, the group is controlled like them. If any have no class, the last of those decides. */
export function productOfGroup(members: readonly Product[]): Product {
  const unclassed = members.findLast(member => classOf(member) === UNCLASSED);
  if (unclassed) return unclassed;
  return new Set(members.map(classOf)).size === 1 ? members[0] : ordinary;
}
