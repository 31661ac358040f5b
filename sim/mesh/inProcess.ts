import { QxBleApi } from '../../app/mesh/QxBleApi';
import { BridgeMemory } from '../../app/mesh/QxBleApi/memory';
import { MeshState } from '../../app/mesh/QxBleApi/meshState';
import type { MakeBridge } from '../../app/mesh/QxBleApi/types';
import type { MeshWorld } from './MeshWorld';
import type { Phone } from './Phone';

const asSent = <Value>(value: Value): Value => (value === undefined ? value : JSON.parse(JSON.stringify(value)) as Value);

/** Joins a mesh, and resolves once the phone is in it. */
export async function join(meshId: string, password: string): Promise<void> {
  const joined = new Promise<void>(resolve => QxBleApi.on('onMeshStatus', status => status === MeshState.JOINED && resolve()));
  QxBleApi.switchNet(meshId, password, 'Default region', true);
  await joined;
}

/** For tests in one process: connects the app's bridge to a phone of this world. Events arrive asynchronously, as over a real link. */
export function phoneBridge(world: MeshWorld, taken?: (phone: Phone) => void): MakeBridge {
  return deliver => {
    const memory = new BridgeMemory();
    const phone = world.phone((event, payload) => {
      const copy = asSent(payload);
      setTimeout(() => {
        memory.hear(event, copy);
        deliver(event, copy);
      }, 0);
    });
    taken?.(phone);
    return {
      call(name, values) {
        phone.call(name, [...asSent(values)]);
        return memory.answer(name, values, true);
      },
    };
  };
}
