import { sameMeshCheck } from '../../core/conditions';
import { settings } from '../../core/settings';
import { ask, write } from '../../mesh/control/ask';
import { gatewayBroker } from '../../mesh/frames/gateways';

/** Where gateways with a network of their own find the cloud. */
export const cloudBroker = { host: settings.gatewayBrokerHost, port: '1444' };

/** Corrects a gateway's address of the cloud. If the gateway doesn't answer, only if it `joins` a network anyway. */
export async function keepBroker(btAddr: string, joins = false): Promise<void> {
  const isSameMesh = sameMeshCheck();
  const broker = await ask(btAddr, gatewayBroker);
  if (!(broker || joins) || !isSameMesh() || (broker?.host === cloudBroker.host && broker.port === cloudBroker.port)) return;
  await write(btAddr, gatewayBroker, cloudBroker);
}
