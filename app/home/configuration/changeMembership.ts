import { AppGlobals } from '../../core/AppGlobals';
import { tellMembership, type Member, type MembershipChange } from '../../mesh/control/tellMembership';
import { saveMembership } from '../data/FreshUIUtil';
import { noteJoining } from '../deletions/numbers';
import { leftGroups, pendingDeletions } from '../deletions/pendingDeletions';

/**
 * Changes the groups of many units, repeating each request until the unit confirms it. Resolves with the units that
 * never did; the records of the others are then on the way to the server.
 */
export async function changeMembership<Unit extends Member>(units: readonly Unit[], change: MembershipChange<Unit>): Promise<Unit[]> {
  const groupsOf = new Map<Unit, number[]>();
  const failed = await tellMembership(units, change, groupsOf);
  const taken = units.filter(unit => !failed.includes(unit));
  saveMembership(taken.map(unit => ({ bdAddr: unit.controlId, unit: unit.index, group: withoutLeft(unit, groupsOf.get(unit)!, change.isTaken) })));
  return failed;
}

/** Leaves out groups that were deleted while the unit was off, unless the unit has just joined a new group with that id. */
function withoutLeft<Unit extends Member>(unit: Unit, groups: readonly number[], isTaken: MembershipChange<Unit>['isTaken']): number[] {
  const hasLeft = leftGroups();
  return groups.filter(id => {
    const isMeant = !isTaken(groups.filter(other => other !== id), unit);
    if (isMeant) {
      noteJoining(AppGlobals.UUID, unit.controlId, { groupId: id });
      pendingDeletions.settle(AppGlobals.UUID, { bdAddr: unit.controlId, groupId: id });
    }
    return isMeant || !hasLeft(unit.controlId, id);
  });
}
