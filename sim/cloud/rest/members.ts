import { ServerErrors } from '../../../app/cloud/services/ServerErrors';
import type { LocalHome } from '../../../app/core/types/localHome';
import { done } from './accounts';
import { required, newUid, Refusal, type Cloud } from './cloud';
import type { CloudHome, Member } from './data';
import { drop, type ApiRequest, type Router } from './router';

const OWNER = ['owner', 'manage', 'user'];

const ADMINISTRATOR = ['manage', 'user'];

const rightsOf = (authorities: string[]): number => OWNER.filter(right => authorities.includes(right)).length;

type Sent<Name extends string> = ApiRequest<string, Partial<Record<Name, string>>>;

/** The home in the format in which phones store it locally. */
const localDocument = ({ uid, name, location = '', meshes, groups, scenes }: CloudHome, authority: string): LocalHome => ({
  uuid: uid,
  name,
  location,
  authority,
  netData: meshes.map(mesh => ({
    netId: mesh.meshId,
    name: mesh.name,
    password: mesh.pwd,
    rooms: groups.filter(({ groupId }) => groupId < 96).map(group => ({ roomId: group.groupId, name: group.name, groups: [], sort: group.sort })),
    groups: [],
    scene: scenes,
    quick: [],
    devices: [],
  })),
});

/** Homes of the account, their members, invitations, share codes and the edit lock. */
export function serveMembers(router: Router, cloud: Cloud): void {
  const { data } = cloud;

  const ownHome = ({ homes }: Pick<ApiRequest, 'homes'>, uid?: string) => required(homes.find(home => home.uid === uid), 'home');

  /** Throws if the account has fewer rights than `authorities`: members can't change someone above them, nor grant rights they lack. */
  function requireRights({ members }: CloudHome, { account }: Pick<ApiRequest, 'account'>, authorities: string[]): void {
    const own = members.find(({ userName }) => userName === account.name)!;
    if (rightsOf(own.authorities) < rightsOf(authorities)) throw new Refusal(ServerErrors.USER_HAS_NO_AUTHORITY);
  }

  function membership(asked: Pick<ApiRequest, 'homes' | 'account'>, uid?: string): { home: CloudHome; member: Member } {
    const home = required(asked.homes.find(({ members }) => members.some(member => member.uid === uid)), 'home user');
    const member = home.members.find(known => known.uid === uid)!;
    requireRights(home, asked, member.authorities);
    return { home, member };
  }

  function join(home: CloudHome, userName: string, name: string, authorities: string[]) {
    const member = home.members.find(known => known.userName === userName);
    if (member) Object.assign(member, { name, authorities });
    else home.members.push({ uid: newUid(), userName, name, authorities });
  }

  /** A provider stays beside the new owner as the home's service; an owner becomes an administrator. */
  function handOver(asked: Sent<'homeUid' | 'userName' | 'name'>) {
    const { userName = '', name = userName, homeUid } = asked.input;
    const home = ownHome(asked, homeUid);
    if (!cloud.account(userName)) throw new Refusal(ServerErrors.USER_NOT_FOUND);
    for (const member of home.members) {
      if (member.authorities.includes('owner')) member.authorities = member.authorities.includes('server') ? ['server'] : ADMINISTRATOR;
    }
    join(home, userName, name, OWNER);
    asked.notify('Home', 'update', home);
    return done();
  }

  router.on('GET', '/api/home/v1', ({ homes }) => done(homes.map(({ uid, name, meshes }) => ({
    uuid: uid,
    name,
    homes: meshes.map(({ meshId, pwd, name: meshName }) => ({ meshId, password: pwd, name: meshName })),
  }))));
  router.on('GET', '/api/home/v1/detail/:homeUid', ({ home, account }) => {
    const role = home.members.find(({ userName }) => userName === account.name)!.authorities[0];
    return done({
      uuid: home.uid,
      homeIndex: data.homes.indexOf(home) + 1,
      version: 1,
      config: JSON.stringify(localDocument(home, role)),
      homeUsers: home.members,
    });
  });

  router.on('GET', '/api/homeUser/v1', ({ homes, account }) => done(homes.map(({ uid, members }) => {
    const member = members.find(({ userName }) => userName === account.name)!;
    return { homeUid: uid, homeUserUid: member.uid, authorities: member.authorities };
  })));
  router.on('PUT', '/api/homeUser/v1', (asked: ApiRequest<string, { homeUserUid: string; name: string; authorities: string[] }>) => {
    const { homeUserUid, name, authorities } = asked.input;
    const { home, member } = membership(asked, homeUserUid);
    requireRights(home, asked, authorities);
    Object.assign(member, { name, authorities });
    asked.notify('Home', 'update', home);
    return done();
  });
  router.on('DELETE', '/api/homeUser/v1/:uid', asked => {
    const { home, member } = membership(asked, asked.values.uid);
    drop(home.members, ({ uid }) => uid === member.uid);
    asked.notify('Home', 'update', home);
    return done();
  });
  router.on('PUT', '/api/homeUser/v1/move', handOver);
  router.on('PUT', '/api/homeUser/v1/owner/move', (asked: Sent<'homeUid' | 'userName' | 'name'>) => {
    requireRights(ownHome(asked, asked.input.homeUid), asked, OWNER);
    return handOver(asked);
  });

  router.on('POST', '/api/homeUserInvite/v1', (asked: ApiRequest<string, { homeUid: string; homeUserName: string; invitedUserName: string; authorities: string[] }>) => {
    const { homeUid, homeUserName, invitedUserName, authorities } = asked.input;
    const home = ownHome(asked, homeUid);
    requireRights(home, asked, ADMINISTRATOR);
    if (!cloud.account(invitedUserName)) throw new Refusal(ServerErrors.USER_NOT_FOUND);
    if (home.members.some(({ userName }) => userName === invitedUserName)) throw new Refusal('home user exists');
    data.invitations.push({
      uid: newUid(), homeUid, homeUserName, invitedUserName, authorities, userName: asked.account.name, status: 'invite', createdAt: new Date().toISOString(),
    });
    return done();
  });
  const invitation = (name: string, uid?: string) =>
    required(data.invitations.find(known => known.uid === uid && known.invitedUserName === name), 'invitation');
  router.on('GET', '/api/homeUserInvite/v1/invited', ({ account }) => done(data.invitations.filter(({ invitedUserName }) => invitedUserName === account.name)));
  router.on('GET', '/api/homeUserInvite/v1/detail/:uid', ({ account, values }) => done(invitation(account.name, values.uid)));
  router.on('PUT', '/api/homeUserInvite/v1', ({ account, input, notify }: Sent<'uid' | 'status'>) => {
    const invited = invitation(account.name, input.uid);
    if (invited.status !== 'invite') throw new Refusal('invitation answered');
    invited.status = input.status === 'accept' ? 'accept' : 'refuse';
    if (invited.status === 'accept') {
      const home = required(cloud.home(invited.homeUid), 'home');
      join(home, account.name, invited.homeUserName, invited.authorities);
      notify('Home', 'update', home);
    }
    return done();
  });

  router.on('POST', '/api/homeShare/v1', (asked: Sent<'homeUid'>) => {
    const { uid } = ownHome(asked, asked.input.homeUid);
    const code = newUid();
    data.shares[code] = uid;
    return done(code);
  });
  /** Visitors have no account: the code is their right to enter. */
  router.on('GET', '/v3/homeShareConfig/uid/:code', ({ values }) => {
    const home = required(cloud.home(data.shares[values.code]), 'share');
    const { meshId, pwd } = required(home.meshes[0], 'mesh');
    const quickGroups = home.groups.filter(({ quick }) => quick).map(({ groupId, name }) => ({ destType: 'group', groupId, name }));
    const quickUnits = home.units.filter(({ quick }) => quick).map(({ bdAddr, unit, name }) => ({ destType: 'unit', bdAddr, unit, name }));
    return {
      name: home.name,
      configs: [{ homeMesh: { meshId, homeUid: home.uid, pwd }, scenes: home.scenes, quicks: [...quickGroups, ...quickUnits], homeAirSystems: home.airSystems }],
    };
  }, { isOpen: true });

  router.on('POST', '/api/homeLock/v1', (asked: ApiRequest<string, { homeUid: string; seconds: number }>) => {
    const home = ownHome(asked, asked.input.homeUid);
    const { account, token } = asked;
    if (home.lock && home.lock.token !== token && home.lock.until > Date.now()) {
      return { result: false, error: ServerErrors.HOME_LOCK_ERROR, errInfo: home.lock.userName };
    }
    home.lock = { uid: newUid(), userName: account.name, token, until: Date.now() + asked.input.seconds * 1000 };
    return done(home.lock.uid);
  });
  router.on('PUT', '/api/homeLock/v1/extend', ({ homes, token, input }: ApiRequest<string, { homeLockUid: string; seconds: number }>) => {
    const lock = required(homes.find(home => home.lock?.token === token)?.lock, 'homeLock');
    lock.until = Date.now() + input.seconds * 1000;
    return done();
  });
  router.on('DELETE', '/api/homeLock/v1/homeUid/:homeUid', ({ home }) => {
    delete home.lock;
    return done();
  });
}
