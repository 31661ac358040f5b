import { vendorNumbers as Op } from '../../core/AppGlobals/protocol';
import { type Fields, frame, list, restBytes, u16, u32, u8 } from '../../core/frame';
import { countedText, typedBlock } from './fields';
import { VENDOR_OP_WIFI_GATE_WAY } from './operations';
import { ANSWER_ACCEPTED, on, plainSetting, plainTelling, statusSetting, type Telling } from './setting';

/** Settings sent to gateways over the mesh, and requests from gateways. */

/** `isMissing` 1: the gateway requests its key. */
export const gatewayKey = statusSetting([Op.GW_KEY_GET, Op.GW_KEY_SET, Op.GW_KEY_RET], { isMissing: u8 }, { key: list(u8) });
/** `isMissing` 1: the gateway requests the home that it serves. */
export const gatewayServer = statusSetting(
  [Op.GW_SERVER_CONFIG_GET, Op.GW_SERVER_CONFIG_SET, Op.GW_SERVER_CONFIG_RET],
  { isMissing: u8 }, { homeMeshUid: typedBlock(2), token: typedBlock(3) },
);

/** The gateway leaves its HomeKit home and answers with `RESET_APP_STATUS`. */
export const homeKitReset = frame([38], {});
export const RESET_APP_STATUS = 39;
export const hiLinkReset = frame([47, 0], {});
/** The gateway stops looking for a server. */
export const withoutServer = frame([53], {});
/** How long devices may take for a firmware update through the gateway. */
export const upgradePeriod = frame([76], { period: u8 });

export const BAUD_RET = 80;
/** Baud rate of the gateway's serial port. */
export const gatewayBaudRate = plainSetting([78, 79, BAUD_RET], { baudRate: u32 });

// network settings, on a vendor operation of their own

const network = <Declared extends Telling<unknown>>(declared: Declared): Declared => on(VENDOR_OP_WIFI_GATE_WAY, declared);

/** For settings whose writes are confirmed with another opcode than reads. */
function confirmed<Told, Written extends Fields>(telling: Told, [setOp, doneOp]: readonly [setOp: number, doneOp: number], written: Written) {
  const set = frame([setOp], written);
  const done = frame([doneOp], { status: u8 });
  return {
    ...telling,
    set: set.make,
    readSet: set.read,
    answerStatus: (status: number): number[] => done.make({ status }),
    isSilent: false,
    verdict(data: readonly number[]): boolean | undefined {
      const answer = done.read(data);
      return answer && answer.status === ANSWER_ACCEPTED;
    },
  };
}

/** For settings that the gateway doesn't report. */
const untold = { operation: VENDOR_OP_WIFI_GATE_WAY, unset: {}, get: (): number[] => [], read: () => undefined, answer: (): number[] => [] };
export const gatewayWifi = confirmed(untold, [0, 1], { ssid: countedText, password: countedText });

/** The broker that the gateway connects to; the port is a string too. */
const broker = { host: countedText, port: countedText };
export const gatewayBroker = confirmed(network(plainTelling([8, 9], broker)), [6, 7], broker);

export const GET_HOME_UID_RESP = 13;
/** The home that the gateway serves; empty for none. */
export const gatewayHome = network(plainSetting([12, 10, GET_HOME_UID_RESP], { homeUid: countedText }));

/** Firmware of the gateway's network module. */
export const gatewayModule = network(plainTelling([14, 15], { appId: u16, versionMajor: u8, versionMinor: u8 }));

/** 0: cable, 1: Wi-Fi. */
const connection = { networkType: u8 };
export const gatewayConnection = confirmed(network(plainTelling([20, 21], connection)), [24, 25], connection);

/** URL from which the gateway's network module downloads new firmware by itself. */
export const moduleImage = frame([16], { url: restBytes });
