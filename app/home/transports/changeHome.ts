import { accountRequests } from '../../cloud/account/accountRequests';
import { getLoginAuthority, knownRole } from '../../cloud/HttpUtil/home';
import { AppGlobals, noCurrentHome } from '../../core/AppGlobals';
import { isDemo, isMember, isProvider, isVisitor } from '../../core/conditions';
import { ConfigStore } from '../../core/ConfigStore';
import { events } from '../../core/events';
import { HomeChange } from '../../core/HomeChange';
import { comeBack, joinMesh } from '../../mesh/transport/join';
import { RemoteUtil } from '../../mesh/transport/RemoteUtil';
import { joinMeshSyncData } from '../data/homeDataSync';
import { askHomeGateway } from '../data/ServerUtil/gateways';
import { closeHome } from './leaveAccount';
import { enterMeshes, findHomeGateway } from './storedHome';

export interface HomeRef {
  uuid: string;
  name: string;
}

/**
 * Switches from one home to another, without any data of the old one reaching the new one. Until this is called, the user is
 * still in the old home, with everything that belongs to it.
 */
export function changeHome({ uuid, name }: HomeRef, enter: () => void): void {
  closeHome();
  Object.assign(AppGlobals, {
    MESH_DEMO: 0, UUID: uuid, USING_NAME: name, USING_HOME_NAME: name, AUTHORITY: knownRole(uuid),
  } satisfies Partial<typeof AppGlobals>);
  ConfigStore.putValue('homeUid', uuid);
  // First, as a phone only sends a few requests at once. Remote users wait for these responses, and nobody can change a home before their role is known.
  void readAccount(uuid);
  void getLoginAuthority();
  enter();
  events.emit('create', HomeChange.SWITCHED);
}

const mayTakeGateway = () => isMember() && (!isProvider() || RemoteUtil.IS_PROVIDER_REMOTE);

/** The account's type only sets the role of providers: the owner of one home may be a guest in the next. */
async function readAccount(home: string): Promise<void> {
  const gateway = mayTakeGateway() ? askHomeGateway(home) : undefined;
  const kind = await accountRequests.customerType();
  if (!kind.ok || AppGlobals.UUID !== home) return;
  const customerType = kind.reply;
  ConfigStore.putValue('customer', customerType);
  if (isProvider(customerType)) AppGlobals.AUTHORITY = customerType;
  if (mayTakeGateway()) void findHomeGateway(home, gateway);
  if (RemoteUtil.BLE_MANAGER_STATE === 'off') events.emit('ble_modal', 1);
}

const placeKeys = ['homeUid', 'using', 'meshUid', 'customer', 'data'] as const;

/**
 * Call this before the phone leaves for another home or mesh. Returns a function that leads back, with the user's role
 * and all that was stored, in case the other one isn't reached.
 */
export function rememberCurrentHome(): () => void {
  const { AUTHORITY, MESH_DEMO } = AppGlobals;
  const { IS_PROVIDER_REMOTE } = RemoteUtil;
  const fields = Object.fromEntries(Object.keys(noCurrentHome()).map(name => [name, AppGlobals[name as keyof ReturnType<typeof noCurrentHome>]]));
  const stored = placeKeys.map(key => [key, String(ConfigStore.getValue(key))] as const);
  return () => {
    closeHome();
    Object.assign(AppGlobals, fields, { AUTHORITY, MESH_DEMO });
    RemoteUtil.IS_PROVIDER_REMOTE = IS_PROVIDER_REMOTE;
    for (const [key, value] of stored) ConfigStore.putValue(key, value);
    if (isDemo()) return events.emit('create', HomeChange.DEMO);
    AppGlobals.JOIN_MESH = 0;
    const { UUID, HOME_MESH_LIST, MESH_ID, MESH_PWD, USING_NAME } = AppGlobals;
    if (HOME_MESH_LIST.length && !isVisitor()) {
      enterMeshes(UUID, HOME_MESH_LIST);
    } else if (MESH_ID) {
      void joinMeshSyncData();
      joinMesh(String(MESH_ID), MESH_PWD, USING_NAME, true);
    }
    comeBack();
    events.emit('create', HomeChange.SWITCHED);
  };
}
