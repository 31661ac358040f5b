import { createHash } from 'node:crypto';
import { done } from './accounts';
import { required, newUid, type Cloud } from './cloud';
import { forgetDevice } from './devices';
import { drop, type ApiRequest, type Router } from './router';

type Sent<Name extends string> = ApiRequest<string, Partial<Record<Name, string>>>;

/** Binds gateways to homes, returns their LAN addresses, and serves a few other requests about devices. */
export function serveGateways(router: Router, cloud: Cloud): void {
  const { homes: allHomes } = cloud.data;
  const all = () => allHomes.flatMap(({ gateways }) => gateways);

  router.on('POST', '/v3/gwHome', ({ homes, input, notify }: Sent<'gwBdAddr' | 'homeUid'>) => {
    const { gwBdAddr: bdAddr = '', homeUid } = input;
    const home = required(homes.find(({ uid }) => uid === homeUid), 'home');
    const known = all().find(gateway => gateway.bdAddr === bdAddr);
    for (const { gateways } of allHomes) drop(gateways, gateway => gateway.bdAddr === bdAddr);
    home.gateways.push(known ?? { bdAddr, ip: '', version: '', online: false });
    notify('Gateway', 'update', home);
    return {};
  });
  router.on('GET', '/v3/gwHome', ({ homes, input }: Sent<'gwBdAddr' | 'homeUid'>) => {
    const home = required(homes.find(({ uid }) => uid === input.homeUid), 'home');
    return required(home.gateways.find(({ bdAddr }) => bdAddr === input.gwBdAddr), 'gateway');
  });
  router.on('PUT', '/api/iot/v1/gw/unbind', ({ homes, input, notify }: Sent<'gwBtAddress'>) => {
    for (const home of homes) {
      if (!home.gateways.some(({ bdAddr }) => bdAddr === input.gwBtAddress)) continue;
      drop(home.gateways, ({ bdAddr }) => bdAddr === input.gwBtAddress);
      notify('Gateway', 'delete', home);
    }
    return done();
  });
  router.on('GET', '/skyfern-api/v1/gatewayS', ({ homes, input }: Sent<'homeUid'>) => ({
    gatewayS: required(homes.find(({ uid }) => uid === input.homeUid), 'home').gateways,
  }));
  router.on('GET', '/mqtt/gateway/v1/gwBdAddr/:bdAddr', ({ values }) => ({ exist: all().some(({ bdAddr, online }) => bdAddr === values.bdAddr && online) }));

  router.on('POST', '/api/serverECC/v1', ({ input }: Sent<'gwBtAddr'>) => done({ publicKey: createHash('sha256').update(input.gwBtAddr ?? '').digest('hex') }));
  router.on('POST', '/api-cos/v1/stss', () => ({ tmpSecretId: newUid(), tmpSecretKey: newUid(), token: newUid() }));

  router.on('POST', '/api/deviceLocation/v1', () => done());
  router.on('DELETE', '/api/skyfern/device/v1/btAddress/:bdAddr', ({ homes, values, notify }) => {
    const home = homes.find(({ devices }) => devices.some(({ bdAddr }) => bdAddr === values.bdAddr));
    if (home) {
      forgetDevice(home, values.bdAddr);
      notify('Device', 'delete', home);
    }
    return done();
  });
}
