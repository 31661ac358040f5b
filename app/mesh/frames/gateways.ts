import { vendorNumbers as Op } from '../../core/AppGlobals/protocol';
import { counted, list, u8 } from '../../core/frame';
import { typedBlock } from './fields';
import { VENDOR_OP_WIFI_GATE_WAY } from './operations';
import { on, plainSetting, statusSetting } from './setting';

/** What gateways are told over the mesh, and what they ask for. */

/** `isMissing` 1: the gateway asks for its key. */
export const gatewayKey = statusSetting([Op.GW_KEY_GET, Op.GW_KEY_SET, Op.GW_KEY_RET], { isMissing: u8 }, { key: list(u8) });
/** `isMissing` 1: the gateway asks which home it serves. */
export const gatewayServer = statusSetting(
  [Op.GW_SERVER_CONFIG_GET, Op.GW_SERVER_CONFIG_SET, Op.GW_SERVER_CONFIG_RET],
  { isMissing: u8 }, { homeMeshUid: typedBlock(2), token: typedBlock(3) },
);

/** A gateway has been reset. */
export const RESET_APP_STATUS = 39;
export const BAUD_RET = 80;

const SET_HOME_UID = 10;
const GET_HOME_UID = 12;
export const GET_HOME_UID_RESP = 13;

/** The home that a Wi-Fi gateway serves. */
export const gatewayHome = on(
  VENDOR_OP_WIFI_GATE_WAY, plainSetting([GET_HOME_UID, SET_HOME_UID, GET_HOME_UID_RESP], { homeUid: counted(u8, u8) }),
);
