import { createHash } from 'node:crypto';
import { done } from './accounts';
import { found, newUid, type Cloud } from './cloud';
import { forgetDevice } from './devices';
import { drop, type Asked, type Router } from './router';

type Sent<Name extends string> = Asked<string, Partial<Record<Name, string>>>;

/** Binds gateways to homes, returns their LAN addresses, and serves a few other requests about devices. */
export function serveGateways(router: Router, cloud: Cloud): void {
  const { homes: allHomes } = cloud.data;
  const all = () => allHomes.flatMap(({ gateways }) => gateways);

  router.on('POST', '/v3/gwHome', ({ homes, sent, changed }: Sent<'gwBdAddr' | 'homeUid'>) => {
    const { gwBdAddr: bdAddr = '', homeUid } = sent;
    const home = found(homes.find(({ uid }) => uid === homeUid), 'home');
    const known = all().find(gateway => gateway.bdAddr === bdAddr);
    for (const { gateways } of allHomes) drop(gateways, gateway => gateway.bdAddr === bdAddr);
    home.gateways.push(known ?? { bdAddr, ip: '', version: '', online: false });
    changed('Gateway', 'update', home);
    return {};
  });
  router.on('GET', '/v3/gwHome', ({ homes, sent }: Sent<'gwBdAddr' | 'homeUid'>) => {
    const home = found(homes.find(({ uid }) => uid === sent.homeUid), 'home');
    return found(home.gateways.find(({ bdAddr }) => bdAddr === sent.gwBdAddr), 'gateway');
  });
  router.on('PUT', '/api/iot/v1/gw/unbind', ({ homes, sent, changed }: Sent<'gwBtAddress'>) => {
    for (const home of homes) {
      if (!home.gateways.some(({ bdAddr }) => bdAddr === sent.gwBtAddress)) continue;
      drop(home.gateways, ({ bdAddr }) => bdAddr === sent.gwBtAddress);
      changed('Gateway', 'delete', home);
    }
    return done();
  });
  router.on('GET', '/skyfern-api/v1/gatewayS', ({ homes, sent }: Sent<'homeUid'>) => ({
    gatewayS: found(homes.find(({ uid }) => uid === sent.homeUid), 'home').gateways,
  }));
  router.on('GET', '/mqtt/gateway/v1/gwBdAddr/:bdAddr', ({ values }) => ({ exist: all().some(({ bdAddr, online }) => bdAddr === values.bdAddr && online) }));

  router.on('POST', '/api/serverECC/v1', ({ sent }: Sent<'gwBtAddr'>) => done({ publicKey: createHash('sha256').update(sent.gwBtAddr ?? '').digest('hex') }));
  router.on('POST', '/api-cos/v1/stss', () => ({ tmpSecretId: newUid(), tmpSecretKey: newUid(), token: newUid() }));

  router.on('POST', '/api/deviceLocation/v1', () => done());
  router.on('DELETE', '/api/skyfern/device/v1/btAddress/:bdAddr', ({ homes, values, changed }) => {
    const home = homes.find(({ devices }) => devices.some(({ bdAddr }) => bdAddr === values.bdAddr));
    if (home) {
      forgetDevice(home, values.bdAddr);
      changed('Device', 'delete', home);
    }
    return done();
  });
}
