import { vendorNumbers as Op } from '../../core/AppGlobals/protocol';
import { type Fields, frame, list, restBytes, u16, u32, u8 } from '../../core/frame';
import { countedText, typedBlock } from './fields';
import { VENDOR_OP_WIFI_GATE_WAY } from './operations';
import { ANSWER_ACCEPTED, on, plainSetting, plainTelling, statusSetting, type Telling } from './setting';

/** What gateways are told over the mesh, and what they ask for. */

/** `isMissing` 1: the gateway asks for its key. */
export const gatewayKey = statusSetting([Op.GW_KEY_GET, Op.GW_KEY_SET, Op.GW_KEY_RET], { isMissing: u8 }, { key: list(u8) });
/** `isMissing` 1: the gateway asks which home it serves. */
export const gatewayServer = statusSetting(
  [Op.GW_SERVER_CONFIG_GET, Op.GW_SERVER_CONFIG_SET, Op.GW_SERVER_CONFIG_RET],
  { isMissing: u8 }, { homeMeshUid: typedBlock(2), token: typedBlock(3) },
);

/** It leaves the HomeKit home that it is in, and answers with `RESET_APP_STATUS`. */
export const homeKitReset = frame([38], {});
export const RESET_APP_STATUS = 39;
export const hiLinkReset = frame([47, 0], {});
/** It no longer looks for a server. */
export const withoutServer = frame([53], {});
/** How long devices may take for an upgrade that comes by the gateway. */
export const upgradePeriod = frame([76], { period: u8 });

export const BAUD_RET = 80;
/** Of its serial port. */
export const gatewayBaudRate = plainSetting([78, 79, BAUD_RET], { baudRate: u32 });

// what belongs to its own network has an operation of its own

const network = <Declared extends Telling<unknown>>(declared: Declared): Declared => on(VENDOR_OP_WIFI_GATE_WAY, declared);

/** A new value is confirmed under another number than the value that is asked for. */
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

/** It never tells them. */
const untold = { operation: VENDOR_OP_WIFI_GATE_WAY, unset: {}, get: (): number[] => [], read: () => undefined, answer: (): number[] => [] };
export const gatewayWifi = confirmed(untold, [0, 1], { ssid: countedText, password: countedText });

/** The broker that it connects to; the port is a text too. */
const broker = { host: countedText, port: countedText };
export const gatewayBroker = confirmed(network(plainTelling([8, 9], broker)), [6, 7], broker);

export const GET_HOME_UID_RESP = 13;
/** The home that it serves; none while empty. */
export const gatewayHome = network(plainSetting([12, 10, GET_HOME_UID_RESP], { homeUid: countedText }));

/** Firmware of its network module. */
export const gatewayModule = network(plainTelling([14, 15], { appId: u16, versionMajor: u8, versionMinor: u8 }));

/** 0: by cable; 1: by Wi-Fi. */
const connection = { networkType: u8 };
export const gatewayConnection = confirmed(network(plainTelling([20, 21], connection)), [24, 25], connection);

/** Where its network module finds new firmware, which it then loads by itself. */
export const moduleImage = frame([16], { url: restBytes });
