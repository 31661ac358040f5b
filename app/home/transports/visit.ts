import { AppGlobals } from '../../core/AppGlobals';
import { DEMO_HOME_UID, LoginStatus } from '../../core/conditions';
import { ConfigStore } from '../../core/ConfigStore';
import { events } from '../../core/events';
import { refuse } from '../../core/guards';
import { HomeChange } from '../../core/HomeChange';
import { atEndOf } from '../../core/lifetimes';
import { LoadingKind } from '../../core/LoadingKind';
import { MeshState } from '../../mesh/QxBleApi/meshState';
import { joinMesh, nameMesh, onJoinEnd } from '../../mesh/transport/join';
import { rememberCurrentHome } from './changeHome';
import { closeHome } from './leaveAccount';

const JOIN_MS = 30_000;

export interface OpenMesh {
  meshId: string;
  password: string;
  name: string;
  /** The home that shares the mesh. Missing for a network that was found nearby, whose home the phone doesn't know. */
  homeUid?: string;
}

/** What a home shows its visitors, besides the rooms and groups that its mesh reports. */
export type Shared = Pick<typeof AppGlobals, 'VISITER_SCENES' | 'VISITER_QUICK' | 'VISITER_AIR_SYSTEM'>;

/** Sets the state of a visitor without an account. If a first visit fails, it leads back to this state, as there is no other home. */
export function becomeVisitor(): void {
  Object.assign(AppGlobals, { LOGIN_STATUS: LoginStatus.WITHOUT_ACCOUNT, AUTHORITY: AppGlobals.VISITER } satisfies Partial<typeof AppGlobals>);
  ConfigStore.putValue('customer', AppGlobals.VISITER);
}

/** The visit in progress. If the user starts another one instead, that leads back to where the user was before both. */
let underWay: { goBack: () => void } | undefined;

/**
 * Joins a mesh as a visitor, by its password alone. If this fails, the user is back in the previous place, with the same rights.
 * Resolves with true if the phone has joined; false also if the user has gone elsewhere meanwhile.
 */
export async function visit({ meshId, password, name, homeUid = DEMO_HOME_UID }: OpenMesh, shared?: Shared): Promise<boolean> {
  const own = (underWay = { goBack: underWay?.goBack ?? rememberCurrentHome() });
  closeHome();
  nameMesh(meshId, password);
  Object.assign(AppGlobals, {
    ...shared, MESH_DEMO: 0, AUTHORITY: AppGlobals.VISITER, USING_NAME: name, USING_HOME_NAME: name,
  } satisfies Partial<typeof AppGlobals>);
  const stored = { using: meshId, homeUid, customer: AppGlobals.VISITER, data: '0' } as const;
  for (const [key, value] of Object.entries(stored)) ConfigStore.putValue(key as keyof typeof stored, value);
  joinMesh(meshId, password, name, true);
  events.emit('create', HomeChange.SWITCHED);

  const end = await joinEnds();
  if (underWay === own) underWay = undefined;
  if (end === MeshState.JOINED || end === undefined) return end === MeshState.JOINED;
  events.emit('loading', LoadingKind.NONE);
  refuse(end === MeshState.WRONG_PASSWORD ? 'toast15' : 'toast5');
  own.goBack();
  return false;
}

/** Resolves with the result of the join; undefined if the user leaves before. */
function joinEnds(): Promise<number | undefined> {
  const endings: (() => void)[] = [];
  const answer = new Promise<number | undefined>(resolve => {
    const timer = setTimeout(() => resolve(MeshState.JOIN_FAILED), JOIN_MS);
    endings.push(
      () => clearTimeout(timer),
      onJoinEnd(resolve),
      atEndOf('home', () => resolve(undefined)),
    );
  });
  return answer.finally(() => endings.forEach(end => end()));
}
