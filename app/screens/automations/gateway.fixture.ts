import { events } from '../../core/events';
import type { GatewayScenes } from '../../core/types/gateway';
import { gatewayScenes } from '../../home/scenes/AdvanceSceneUtil';

/** For tests: a home gateway that keeps the document, until the mocks are restored. */
export function keepingGateway(document: GatewayScenes) {
  const gateway = { document, isUnreadable: false, isAnswering: true };
  jest.spyOn(gatewayScenes, 'change').mockImplementation(async edit => {
    const changed = gateway.isUnreadable ? undefined : edit(JSON.parse(JSON.stringify(gateway.document)) as GatewayScenes);
    if (!changed) return undefined;
    gateway.document = changed;
    if (!gateway.isAnswering) return undefined;
    events.emit('gateway_scenes', changed);
    return changed;
  });
  return gateway;
}
