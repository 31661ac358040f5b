import { VENDOR_OP_LUMENO } from '../../../app/mesh/frames/operations';
import { ambrelGroups, indicatorLed, sensorLink } from '../../../app/mesh/frames/sensors';
import { ANSWER_VALUE } from '../../../app/mesh/frames/setting';
import type { ActiveLimit, StepSetting } from '../../../app/mesh/QxBleApi/types';
import { turn } from '../abilities/light';
import { sensorSettings } from '../abilities/sensorSettings';
import { keeps } from '../abilities/settings';
import { type Behaviour, together } from '../commands';
import type { Unit } from '../Unit';
import { buttons } from './buttons';

const MOTION = 1;

interface Sensing {
  sensitivity: number;
  onoff: number;
}

export const sensing = (unit: Unit, property: number) => unit.kept<Sensing>(`sensing${property}`, { sensitivity: 32750, onoff: 1 });

function changeSensing(unit: Unit, sensorProperty: number, changed: Partial<Sensing>): void {
  const now = { ...sensing(unit, sensorProperty), ...changed };
  unit.keep(`sensing${sensorProperty}`, now);
  unit.device.report('onSensorSettingChanged', { sensorProperty, ...now });
}

/** What a lamp does when an older sensor triggers it. */
export const calledSteps = (unit: Unit) => unit.kept<StepSetting>('steps', {
  enable: 1, step1Time: 60, step1Level: 65535, step1Para1: 0, step1Para2: 0, funcion: 3, finalLevel: 0, offDuration: 10,
});

const limits = (unit: Unit) => unit.kept<ActiveLimit[]>('limits', []);

/** Motion limits are stored in the sensor's targets, so lamps have them too. */
export const motionTarget: Behaviour = {
  units: {
    sensorMotionActiveLimitGet: unit => unit.answer('onSensorMotionActiveLimit', { status: ANSWER_VALUE, limits: limits(unit) }),
    sensorMotionActiveLimitAdd(unit, type, luxLimit, sensor, startHour, startMinute, endHour, endMinute) {
      const others = limits(unit).filter(limit => limit.type !== type || String(limit.mac) !== String(sensor));
      unit.keep('limits', [...others, { mac: [...sensor], type, luxLimit, startHour, startMinute, endHour, endMinute }]);
    },
    sensorMotionActiveLimitDel(unit, sensor, limitId) {
      unit.keep('limits', limits(unit).filter(({ mac, type }) => type !== limitId || String(mac) !== String(sensor)));
    },
    sensorMotionStepSettingGet: unit => unit.answer('onSensorMotionStepSettingChanged', calledSteps(unit)),
    sensorMotionStepSettingSet(unit, enable, step1Time, funcion, step1Level, step1Para1, step1Para2, _time, _level, finalLevel, offDuration) {
      unit.keep('steps', { enable, step1Time, funcion, step1Level, step1Para1, step1Para2, finalLevel, offDuration });
      unit.answer('onSensorMotionStepSettingChanged', calledSteps(unit));
    },
  },
};

/** Some lamps have a built-in sensor. */
export const builtInSensor: Behaviour = {
  units: {
    sensorSettingGet: (unit, property) => changeSensing(unit, property, {}),
    sensorSettingSensitivitySet: (unit, property, sensitivity) => changeSensing(unit, property, { sensitivity }),
    sensorSettingOnoffSet: (unit, property, onoff) => changeSensing(unit, property, { onoff }),
  },
};

/** The targets that an older sensor triggers. */
export const controlTarget = (unit: Unit) => unit.kept('target', { controlType: 1, controlTarget: [0, 0, 0, 0, 0, 0, 0] });

/** A motion sensor that also measures the light. */
export const sensor: Behaviour = together(buttons, motionTarget, builtInSensor, sensorSettings, {
  units: {
    onoffSet: turn,
    onoffSetWithGroups: turn,
    sensorDataGet(unit, sensorProperty) {
      const { lux = 0 } = unit.device.mesh?.clock ?? {};
      unit.answer('onSensorDataReceived', { sensorProperty, data: sensorProperty === MOTION ? [unit.isOn ? 1 : 0] : [lux & 255, lux >> 8] });
    },
    clientControlTargetGet: unit => unit.answer('onClientControlTargetStatus', { status: ANSWER_VALUE, ...controlTarget(unit) }),
    clientControlTargetSet: (unit, controlType, controlTarget) => unit.keep('target', { controlType, controlTarget: [...controlTarget] }),
  },
  vendor: {
    [VENDOR_OP_LUMENO]: [
      keeps('link', sensorLink, { mode: 0, sceneId: 0 }),
      keeps('indicator', indicatorLed, { onOff: 1 }),
      (device, data) => {
        const written = ambrelGroups.read(data);
        if (written) device.state.settings.groups = written.groups;
        return written && [];
      },
    ],
  },
});
