import type { CloudData } from './data';
import { newHome } from './data';
import { addAccount } from './accounts';

/** Accounts and homes of a fresh installation. */
export function seed(): CloudData {
  const data: CloudData = { accounts: [], sessions: {}, codes: {}, homes: [], invitations: [], shares: {}, nextMeshId: 2001 };
  addAccount(data, 'demo@lumeno.example', 'demo1234');
  addAccount(data, 'member@lumeno.example', 'demo1234', 'user');
  addAccount(data, 'service@lumeno.example', 'demo1234', 'serviceProvider');
  const owner = { userName: 'demo@lumeno.example', name: 'Demo', authorities: ['owner', 'manage', 'user'] };
  const lakeside = newHome('lakeside', 'Lakeside', [
    { uid: 'lakeside-owner', ...owner },
    { uid: 'lakeside-member', userName: 'member@lumeno.example', name: 'Member', authorities: ['user'] },
    { uid: 'lakeside-service', userName: 'service@lumeno.example', name: 'Service', authorities: ['server'] },
  ]);
  lakeside.meshes.push({ uid: 'lakeside-1', homeUid: 'lakeside', meshId: '1001', pwd: '4711', name: 'Default region', sort: 1 });
  data.homes.push(lakeside);
  return data;
}
