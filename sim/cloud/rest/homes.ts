import type { homeApiV5 } from '../../../app/cloud/operations';
import type { MeshRecord } from '../../../app/core/types/cloud';
import { required, newUid, Refusal, type Cloud } from './cloud';
import { newHome, type Account, type CloudHome } from './data';
import { forgetDevice } from './devices';
import { drop, type ApiRequest, type Handlers } from './router';

const PROVIDERS = ['Lumeno', 'serviceProvider', 'dealer'];

/** A service provider keeps its own access; the member it hands the home to becomes the owner beside it. */
const isProvider = ({ customerType }: Account): boolean => PROVIDERS.includes(customerType);

const ownerOf = (home: CloudHome) =>
  home.members.find(({ authorities }) => authorities.includes('owner') && !authorities.includes('server'));

const receiver = (name: string) => (name.includes('@') ? { email: name } : { mobile: name });

export function homeHandlers(cloud: Cloud): Handlers<typeof homeApiV5> {
  const { data } = cloud;

  function sendOwnerCode({ home }: Pick<ApiRequest, 'home'>) {
    const owner = required(ownerOf(home), 'home owner');
    cloud.sendCode(owner.userName);
    return receiver(owner.userName);
  }

  function deleteHome(home: CloudHome, changed: ApiRequest['notify']) {
    drop(data.homes, ({ uid }) => uid === home.uid);
    drop(data.invitations, ({ homeUid }) => homeUid === home.uid);
    changed('Home', 'delete', home);
    return {};
  }

  const ownMesh = (homes: CloudHome[], uid: string): { home: CloudHome; mesh: MeshRecord } => {
    const home = required(homes.find(({ meshes }) => meshes.some(mesh => mesh.uid === uid)), 'mesh');
    return { home, mesh: home.meshes.find(mesh => mesh.uid === uid)! };
  };

  return {
    health: () => ({}),

    homeCreate({ input, account, notify }) {
      const authorities = ['owner', 'manage', 'user', ...(isProvider(account) ? ['server'] : [])];
      const home = newHome(newUid(), input.name ?? '', [{ uid: newUid(), userName: account.name, name: account.name, authorities }]);
      data.homes.push(home);
      notify('Home', 'create', home);
      return { uid: home.uid, name: home.name };
    },
    homeList({ homes, input: { nameQ = '', homeContainHomeUserAuthority: role } }) {
      const fits = ({ name, members }: CloudHome) => name.includes(nameQ) && (!role || members.some(({ authorities }) => authorities.includes(role)));
      return { homes: homes.filter(fits).map(({ uid, name }) => ({ uid, name })) };
    },
    /** Also for accounts that aren't members, as the app looks up homes that a scan has found. */
    homeGet({ values }) {
      const { uid, name, description, location } = required(cloud.home(values.homeUid), 'home');
      return { uid, name, description, location };
    },
    homeCustomerGet: ({ home }) => home.customer ?? {},
    homeUpdate({ home, input: { name = home.name, description = home.description, location = home.location }, notify }) {
      Object.assign(home, { name, description, location });
      notify('Home', 'update');
      return {};
    },
    homeNoOwnerDelete({ home, notify }) {
      if (ownerOf(home)) throw new Refusal('home has an owner');
      return deleteHome(home, notify);
    },
    homeWithOwnerDelete({ home, input, notify }) {
      cloud.useCode(required(ownerOf(home), 'home owner').userName, input.captcha);
      return deleteHome(home, notify);
    },
    sendCaptchaWhenDeleteHomeWithOwner: sendOwnerCode,
    sendCaptchaToHomeOwner: sendOwnerCode,
    verifyCaptchaToHomeOwner({ home, input }) {
      cloud.useCode(required(ownerOf(home), 'home owner').userName, input.captcha);
      return {};
    },

    meshCreate({ home, input: { meshId = '', pwd = '', name = '', sort }, notify }) {
      if (!meshId) throw new Refusal('mesh id missing');
      if (home.meshes.some(mesh => mesh.meshId === meshId)) throw new Refusal('mesh exists');
      const mesh = { uid: newUid(), homeUid: home.uid, meshId, pwd, name, sort: sort ?? home.meshes.length + 1 };
      home.meshes.push(mesh);
      notify('Mesh', 'create');
      return mesh;
    },
    meshUpdate({ homes, values, input, notify }) {
      const { home, mesh } = ownMesh(homes, values.meshUid);
      Object.assign(mesh, input);
      notify('Mesh', 'update', home);
      return {};
    },
    meshGetByParam: ({ home, values }) => required(home.meshes.find(({ meshId }) => meshId === values.meshId), 'mesh'),
    homeMeshGet: ({ homes, values }) => ownMesh(homes, values.meshUid).mesh,
    homeMeshList: ({ home }) => ({ meshs: [...home.meshes].sort((one, other) => (one.sort ?? 0) - (other.sort ?? 0)) }),
    /** Only the homes that the account may enter: the reply holds each mesh's password. */
    meshListByParam: ({ homes, values }) => ({
      meshs: homes.flatMap(({ meshes }) => meshes.filter(({ meshId }) => Number(meshId) === Number(values.meshId))),
    }),
    meshDelete({ home, values, notify }) {
      const mesh = required(home.meshes.find(({ meshId }) => meshId === values.meshId), 'mesh');
      for (const { bdAddr } of home.devices.filter(({ homeMeshUid }) => homeMeshUid === mesh.uid)) forgetDevice(home, bdAddr);
      drop(home.meshes, ({ uid }) => uid === mesh.uid);
      notify('Mesh', 'delete');
      return {};
    },
  };
}
