import { AppGlobals } from '../../core/AppGlobals';
import { settings } from '../../core/settings';
import { connectedLogin, mcuUpgrade as frames } from '../../mesh/frames/firmware';
import { PROFILE_CHARACTERISTIC, PROFILE_SERVICE } from '../../mesh/frames/profilePackets';
import { QxBleApi } from '../../mesh/QxBleApi';
import { type Protocol, SMALLEST_MTU } from './Protocol';
import { isSame, type LinkEvent, pause, sendBlocks, throwUnlessOk, write } from './Upgrade';

const mcu = { service: PROFILE_SERVICE, uuid: PROFILE_CHARACTERISTIC };
const login = { service: AppGlobals.CONNECTED_LOGIN_UUID_SERVICE, uuid: AppGlobals.CONNECTED_LOGIN_UUID_WRITE };

/** One of Android's connection priorities. */
const CONNECTION_PRIORITY_HIGH = 1;
const WAKE_MS = 3000;
const SILENCE_MS = 50_000;
const LONGEST_BLOCK = 200;
const SHORTEST_BLOCK = 12;
/** Bytes of a packet besides its content. */
const PACKET_BYTES = 7;

const blockBytes = (mtu: number) => (mtu < SMALLEST_MTU ? SHORTEST_BLOCK : Math.min(LONGEST_BLOCK, mtu - PACKET_BYTES));
const isBlock = ({ data }: LinkEvent) => !!frames.block.read(data);

/** For the controller behind the Bluetooth module of a device. It reports missing blocks, and nothing else. */
export const McuOtaUpgrader = (appId: number): Protocol => ({
  characteristic: AppGlobals.UUID_QUELLIN_UPGRADE_CMD,

  *steps(image, mtu, report) {
    const { size } = image;
    const length = blockBytes(mtu);
    write(login, connectedLogin.make({ code: [...settings.linkAccessCode].map(digit => digit.charCodeAt(0)) }), true);
    QxBleApi.requestConnectionPriority(CONNECTION_PRIORITY_HIGH);
    yield* pause();
    write(mcu, frames.wake.make({}));
    yield* pause(WAKE_MS);
    write(mcu, frames.prepare.make({ appId, size }));
    yield* sendBlocks({
      size,
      report,
      ahead: 2,
      waitMs: SILENCE_MS,
      isTaken: event => !event.isFromDevice && isSame(event.uuid, mcu) && isBlock(event),
      missing(event) {
        const wanted = event.isFromDevice ? frames.again.read(event.data) : undefined;
        const offset = wanted && wanted.number * length;
        return offset !== undefined && offset < size ? offset : undefined;
      },
      send(offset) {
        const content = image.bytes(offset, offset + length);
        const status = write(mcu, frames.block.make({ number: offset / length, content }));
        // If the first block can't be written, there is no link. Any other missing block is requested again by the device.
        if (offset === 0) throwUnlessOk(status);
        return content.length;
      },
    });
    write(mcu, frames.verify.make({ crc: image.crc() }));
    // The link is closed as soon as the end is reported.
    yield* pause();
  },
});
