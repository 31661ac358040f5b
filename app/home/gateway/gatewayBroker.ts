import { stillHere } from '../../core/conditions';
import { settings } from '../../core/settings';
import { ask, write } from '../../mesh/control/ask';
import { gatewayBroker } from '../../mesh/frames/gateways';

/** Where gateways with a network of their own find the cloud. */
export const cloudBroker = { host: settings.gatewayBrokerHost, port: '1444' };

/** One that has lost the way to the cloud is told it; one that stays silent only when it `joins` a network anyway. */
export async function keepBroker(btAddr: string, joins = false): Promise<void> {
  const isHere = stillHere();
  const broker = await ask(btAddr, gatewayBroker);
  if (!(broker || joins) || !isHere() || (broker?.host === cloudBroker.host && broker.port === cloudBroker.port)) return;
  await write(btAddr, gatewayBroker, cloudBroker);
}
