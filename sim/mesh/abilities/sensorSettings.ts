import { VENDOR_OP_LUMENO } from '../../../app/mesh/frames/operations';
import { ambrel24GSensor, constantIllumination, sensorRecord, septumSensor } from '../../../app/mesh/frames/sensors';
import { ANSWER_VALUE } from '../../../app/mesh/frames/setting';
import type { Behaviour } from '../commands';
import { keeps, tells } from './settings';

const noBand = { lux: 0, levelStep: 0, timeTenths: 0, intervalTenths: 0, count: 0 };

export const sensorSettings: Behaviour = {
  vendor: {
    [VENDOR_OP_LUMENO]: [
      keeps('septum', septumSensor, {
        sensitivity: 5, detectionRange: 600, shieldingDistance: 0, filterTime: 0, departureDelaySetting: 15, admissionSensitivity: 5,
        entryDistanceIndentation: 0,
      }),
      keeps('ambrel24G', ambrel24GSensor, { detectionRange: 100, delayTime: 30, presence: 1, motion: 1, senseHighLow: 0 }),
      keeps('constantIllumination', constantIllumination, {
        targetLux: 0, timeType: 0, startMinutes: 0, endMinutes: 0, intervalTenths: 0, bands: [noBand, noBand, noBand, noBand],
      }),
      tells(sensorRecord, () => ({ status: ANSWER_VALUE, record: [] })),
    ],
  },
};
