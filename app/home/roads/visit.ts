import { AppGlobals } from '../../core/AppGlobals';
import { DEMO_HOME_UID, LoginStatus } from '../../core/conditions';
import { ConfigStore } from '../../core/ConfigStore';
import { events } from '../../core/events';
import { refuse } from '../../core/guards';
import { HomeChange } from '../../core/HomeChange';
import { atEndOf } from '../../core/lifetimes';
import { LoadingKind } from '../../core/LoadingKind';
import { MeshState } from '../../mesh/QxBleApi/meshState';
import { joinMesh, nameMesh, onJoinEnd } from '../../mesh/road/join';
import { wayBack } from './goHome';
import { closeHome } from './leaveAccount';

/** So long a phone may take to join. */
const JOIN_MS = 30_000;

export interface OpenMesh {
  meshId: string;
  password: string;
  name: string;
  /** Of the home that shares it. A network that was found nearby belongs to none that the phone knows. */
  homeUid?: string;
}

/** What a home shows its visitors, beside the rooms and groups that its mesh names. */
export type Shared = Pick<typeof AppGlobals, 'VISITER_SCENES' | 'VISITER_QUICK' | 'VISITER_AIR_SYSTEM'>;

/** Without an account. A first visit that fails leads back to this: there is no other home. */
export function becomeVisitor(): void {
  Object.assign(AppGlobals, { LOGIN_STATUS: LoginStatus.WITHOUT_ACCOUNT, AUTHORITY: AppGlobals.VISITER } satisfies Partial<typeof AppGlobals>);
  ConfigStore.putValue('customer', AppGlobals.VISITER);
}

/** Whoever gives up one that takes too long, for another, still belongs where they were before both. */
let underWay: { goBack: () => void } | undefined;

/**
 * Into a mesh by its password alone, as a visitor. Whoever does not get in is back where they were, with all that
 * they may do there. Answers whether the phone has joined; false also when the person has gone elsewhere meanwhile.
 */
export async function visit({ meshId, password, name, homeUid = DEMO_HOME_UID }: OpenMesh, shared?: Shared): Promise<boolean> {
  const own = (underWay = { goBack: underWay?.goBack ?? wayBack() });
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

/** Undefined when the person leaves before. */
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
