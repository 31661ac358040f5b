import type { AirUnit } from '../../core/types/air';

/** For tests: a first-generation unit behind the home gateway, which cools. */
export const airUnit: AirUnit = {
  id: 1, airIndex: 0, name: 'Living room air', airType: 1, airTypeData: [], systemType: 'air', type: 'iracc', versionType: 'system1', airSystemName: '', roomId: 1, roomName: 'Living room',
  isLine: true, bind: false, visible: true, pid: 0, cid: 0, onOff: true, mode: 2, windSpeed: 3, settingTemperature: 24, environmentTemperature: 26.5,
};
