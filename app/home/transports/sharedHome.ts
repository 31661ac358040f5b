import { newGet } from '../../cloud/HttpUtil/retrying';
import { fillPath } from '../../cloud/operations/operation';
import { records, reply } from '../../cloud/replies';
import { AppGlobals } from '../../core/AppGlobals';
import { MessageCatalog } from '../../core/MessageCatalog';
import { key, list, maybe, number, record, text } from '../../core/shape';
import type { SceneRecord } from '../../core/types/cloud';
import type { VisitorAirSystem, VisitorQuick } from '../../core/types/home';
import type { OpenMesh, Shared } from './visit';

interface ShareConfig {
  homeMesh: { meshId: string; homeUid: string; pwd: string };
  scenes: SceneRecord[];
  quicks: VisitorQuick[];
  homeAirSystems: VisitorAirSystem[];
}

const mayBeText = maybe(text);

const shareReply = reply({
  name: text,
  configs: list(record<ShareConfig>({
    homeMesh: { ...record<ShareConfig['homeMesh']>({ meshId: key, homeUid: text, pwd: text }), isKey: true },
    scenes: list(records.scenes),
    quicks: list(record<VisitorQuick>({ destType: text, groupId: number, bdAddr: mayBeText, unit: number, name: text })),
    homeAirSystems: list(record<VisitorAirSystem>({ name: text, systemType: text, gatewayIp: mayBeText, port: mayBeText })),
  })),
});

type SharedHome = { mesh: OpenMesh; shared: Shared; error?: undefined } | { error: string };

/** The home that the owner shares by this code. */
export async function findSharedHome(code: string): Promise<SharedHome> {
  const unknown = { error: MessageCatalog.t('qr_code_is_incorrect') };
  // Any code may be held before the camera.
  const path = fillPath(':code', { code });
  if (!path) return unknown;
  const outcome = await newGet(AppGlobals.GET_SHARE + path, shareReply);
  if (!outcome.ok) return { error: outcome.error };
  const { name = '', configs: [config] = [] } = outcome.reply;
  if (!config) return unknown;
  const { homeMesh: { meshId, homeUid, pwd: password }, scenes, quicks, homeAirSystems } = config;
  return { mesh: { meshId, homeUid, password, name }, shared: { VISITER_SCENES: scenes, VISITER_QUICK: quicks, VISITER_AIR_SYSTEM: homeAirSystems } };
}
