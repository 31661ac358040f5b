import { vendorNumbers as Vendor } from '../../core/AppGlobals/protocol';
import { events } from '../../core/events';
import { toastShort } from '../../core/feedback';
import { log } from '../../core/log';
import { MessageCatalog } from '../../core/MessageCatalog';
import type { VendorEvents, VendorReply } from '../../core/types/vendor';
import { BleUtil } from '../../mesh/BleUtil';
import { pingSingleDevice, sendDeviceConfigChanged } from '../../mesh/control/deviceOperations';
import { takeAnswer } from '../../mesh/control/ownAnswers';
import { senderAddress } from '../../mesh/control/sender';
import { AIRCONDITION_CHANGE } from '../../mesh/frames/airPanels';
import { LUMENO_SUB_OP_CURTAIN_FACTORY_RESET_STATUS, ROLLER_SHUTTER_WITH_ANGLE_CALIBRATION_VALUE_RET } from '../../mesh/frames/curtains';
import { BAUD_RET, gatewayKey, gatewayServer, RESET_APP_STATUS } from '../../mesh/frames/gateways';
import * as Lamp from '../../mesh/frames/lampOperations';
import { driverProduct, outputCurrent } from '../../mesh/frames/lamps';
import { LOW_POWER_OPERATING_STATUS_RET } from '../../mesh/frames/lowPower';
import { MUSIC_PLAY_STATUS_RET, MUSIC_SCENE_RET, MUSIC_VOLUME_RET, SCENE_INFO_V2_RET } from '../../mesh/frames/musicOperations';
import * as Panel from '../../mesh/frames/panelOperations';
import { backlightHours, panelBacklight } from '../../mesh/frames/panels';
import * as Sensor from '../../mesh/frames/sensorOperations';
import { indicatorLed, sensorLink } from '../../mesh/frames/sensors';
import { ANSWER_ACCEPTED, ANSWER_VALUE } from '../../mesh/frames/setting';
import { MeshProfileConst } from '../../mesh/profile';
import { PingUtil } from '../../mesh/transport/PingUtil';
import { ReplaceUtil } from '../transports/ReplaceUtil';
import { readButtonRecords } from './buttonTables';
import { answerGatewayKey, answerGatewayServer } from './gatewayReplies';

/** Answers on the maker's own operation, by their first byte. */

type PassedOn = { [Name in keyof VendorEvents]: VendorEvents[Name] extends VendorReply ? Name : never }[keyof VendorEvents];

/** Answers that are passed on as they are. */
const passedOn: Record<number, PassedOn> = {
  [MeshProfileConst.HARD_FAULT]: 'hard_fault',
  [BAUD_RET]: 'get_baud',

  [Panel.DISABLE_STATE_RET]: 'switch_lock_state',
  [Panel.DISABLE_BTN_DURATION_RET]: 'switch_lock_time',
  [Panel.SW_LED_COLOR_RET]: 'sw_led_color',
  [Panel.SW_BG_RGB_RET]: 'switch_bg_rgb',
  [Panel.SW_VQ_RGB_RET]: 'switch_vq_rgb',
  [LOW_POWER_OPERATING_STATUS_RET]: 'low_power_operating_status',

  [Lamp.PIN_STATUS]: 'light_pin_status',
  [Lamp.FREQ_RET]: 'get_light_freq',
  [Lamp.TESMIRE_MODE_STATUS]: 'tesmire_mode_status',
  [Lamp.RHYTHMIC_MODE_RET]: 'tesmire_mode_status',
  [Lamp.KORRANT_LUX_RET]: 'ruveriz_korrant_lux',
  [Lamp.KESTOVA_KEY_RET]: 'kestova_info',
  [ROLLER_SHUTTER_WITH_ANGLE_CALIBRATION_VALUE_RET]: 'roller_shutter_with_angle_calibration_value',

  [Sensor.SEPTUM_SENSOR_RET]: 'septum_sensor_setting',
  [Sensor.AMBREL_24G_SENSOR_RET]: 'ambrel24g_sensor_setting',
  [Sensor.CONSTANT_ILLUMINATION_MODE_RET]: 'sensor_constant_illumination_mode',
  [Sensor.SENSOR_RECORD_RET]: 'sensor_record',

  [MUSIC_SCENE_RET]: 'music_scene',
  [MUSIC_PLAY_STATUS_RET]: 'music_play_status',
  [MUSIC_VOLUME_RET]: 'music_volume',
  [SCENE_INFO_V2_RET]: 'music_controller_info',
};

const source = ({ addr, opcode, srcType }: VendorReply) => ({ addr, opcode, srcType });

/** A driver has changed its product id: requests its data again, and makes it announce itself. */
function driverChanged(reply: VendorReply): void {
  const btAddr = senderAddress(reply);
  // During a replacement, the ping would stay pending and keep the home's devices from being listed.
  if (!btAddr || ReplaceUtil.isAway) return;
  for (const change of PingUtil.CHANGE_PID_MAC) if (change.btAddr === btAddr) change.isFlag = true;
  pingSingleDevice(btAddr);
  sendDeviceConfigChanged(btAddr);
}

/** Each function returns false if the reply doesn't match its first byte. */
const decoders: Record<number, (reply: VendorReply) => boolean> = {
  [Vendor.LUMENO_SUBOP_RET_BTNFUNC](reply) {
    const buttonSettings = readButtonRecords(reply.data);
    if (!buttonSettings) return false;
    events.emit('get_button_settings', { addr: reply.addr, srcType: reply.srcType, buttonSettings });
    return true;
  },
  [Vendor.LUMENO_SUB_OP_SW_SETTING_RET](reply) {
    const panel = panelBacklight.read(reply.data)?.value;
    if (!panel) return false;
    events.emit('bg_normal_level', { ...source(reply), level: BleUtil.qxLevel2Percent(panel.backlight) });
    events.emit('motion_duration', { ...source(reply), duration: panel.motionDuration });
    events.emit('switch_vibrate', { ...source(reply), vibration: panel.vibration });
    return true;
  },
  [Vendor.LUMENO_SUB_OP_BG_LED_TIME_RET](reply) {
    const answer = backlightHours.read(reply.data);
    if (answer?.value) events.emit('bg_time', { ...source(reply), ...answer.value });
    return !!answer;
  },
  [Vendor.GW_KEY_RET](reply) {
    const answer = gatewayKey.read(reply.data);
    if (answer) answerGatewayKey(senderAddress(reply), answer.status, answer.value?.isMissing);
    return !!answer;
  },
  [Vendor.SENSOR_MODE_RET](reply) {
    const answer = sensorLink.read(reply.data);
    if (!answer) return false;
    const { mode, sceneId } = answer.value ?? { mode: 0, sceneId: 0 };
    events.emit('get_link_scene', { ...source(reply), status: answer.status, mode, sceneId });
    return true;
  },
  [Vendor.GW_SERVER_CONFIG_RET](reply) {
    const answer = gatewayServer.read(reply.data);
    if (answer) answerGatewayServer(senderAddress(reply), answer.status, answer.value?.isMissing);
    return !!answer;
  },
  [Vendor.PWM5_PID_RET](reply) {
    const answer = driverProduct.read(reply.data);
    if (answer?.status === ANSWER_VALUE && answer.value) events.emit('get_pwm_pid', { ...source(reply), pid: answer.value.pid });
    if (answer?.status === ANSWER_ACCEPTED) driverChanged(reply);
    return !!answer;
  },
  [Vendor.POWER_LEVEL_RET](reply) {
    const answer = outputCurrent.read(reply.data);
    if (answer?.status === ANSWER_VALUE && answer.value) events.emit('get_current', { ...source(reply), current: answer.value.current });
    return !!answer;
  },
  [Vendor.INDICATOR_LED_RET](reply) {
    const answer = indicatorLed.read(reply.data);
    if (answer) events.emit('get_indicator_led', { ...source(reply), status: answer.status, onOff: answer.value?.onOff ?? 0 });
    return !!answer;
  },
  [RESET_APP_STATUS]: resetDone,
  [LUMENO_SUB_OP_CURTAIN_FACTORY_RESET_STATUS]: resetDone,
  [AIRCONDITION_CHANGE]() {
    events.emit('aircondition_change', 1);
    return true;
  },
};

function resetDone(reply: VendorReply): boolean {
  if (takeAnswer('reset', senderAddress(reply))) toastShort(MessageCatalog.t('toast28'));
  return true;
}

export function settingReply(reply: VendorReply): void {
  const subOperation = reply.data[0] & 0xff;
  const event = passedOn[subOperation];
  if (event) events.emit(event, reply);
  else if (!decoders[subOperation]?.(reply)) log('MeshUtilonVendorDataReceived: no setting', reply.data);
  events.emit('vendor_data_received', reply);
}
