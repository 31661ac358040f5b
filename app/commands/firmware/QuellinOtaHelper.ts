import { AppGlobals } from '../../core/AppGlobals';
import { quellinUpgrade as frames } from '../../mesh/frames/firmware';
import { blockBytes, type Protocol } from './Protocol';
import { ask, isSame, type LinkEvent, pause, sendBlocks, throwUnlessOk, write } from './Upgrade';

const service = AppGlobals.UUID_QUELLIN_SERVICE;
const commands = { service, uuid: AppGlobals.UUID_QUELLIN_UPGRADE_CMD };
const data = { service, uuid: AppGlobals.UUID_QUELLIN_UPGRADE_DATA };

const PREPARE = 1;
const DOWNLOAD = 2;
const VERIFY = 3;
const YES = 1;
const UNSUPPORTED = 1;
const REFUSED: Readonly<Record<number, number>> = { [PREPARE]: 4, [VERIFY]: 12 };

const ANSWER = 16;
const GO_ON = 17;

const isCommand = (event: LinkEvent, isFromDevice: boolean) => event.isFromDevice === isFromDevice && event.data.length > 0 && isSame(event.uuid, commands);

/** The status with which the device answers this command. */
const statusOf = (command: number) => (event: LinkEvent): number | undefined => {
  if (!isCommand(event, true) || event.data[0] === GO_ON) return undefined;
  if (event.data[0] !== ANSWER) return event.data[0];
  const answer = frames.answer.read(event.data);
  if (!answer) return UNSUPPORTED;
  return answer.command !== command ? undefined : answer.status === YES ? 0 : REFUSED[command];
};

/** Success has no reply: the device has accepted the command with the packet. */
const downloadStatus = (event: LinkEvent) => (isCommand(event, false) && event.data[0] === DOWNLOAD ? 0 : statusOf(DOWNLOAD)(event));

export const QuellinOtaHelper: Protocol = {
  characteristic: commands.uuid,

  *steps(image, mtu, report) {
    const header = image.bytes(0, frames.HEADER_BYTES);
    const imageId = header.slice(4, 6);
    throwUnlessOk(yield* ask(commands, frames.prepare.make({ header, reserved: 0 }), statusOf(PREPARE)));
    throwUnlessOk(yield* ask(commands, frames.download.make({ imageId, offset: frames.HEADER_BYTES }), downloadStatus));

    /** After each window the device reports when it is ready for more. */
    let windowEnd = frames.HEADER_BYTES + frames.WINDOW_BYTES;
    let isWindowFull = false;
    yield* sendBlocks({
      size: image.size,
      from: frames.HEADER_BYTES,
      report,
      isTaken: event => (isWindowFull ? isCommand(event, true) && event.data[0] === GO_ON : !event.isFromDevice && isSame(event.uuid, data)),
      send(offset) {
        const block = image.bytes(offset, Math.min(offset + blockBytes(mtu), windowEnd));
        isWindowFull = offset + block.length === windowEnd;
        if (isWindowFull) windowEnd += frames.WINDOW_BYTES;
        throwUnlessOk(write(data, block, true));
        return block.length;
      },
    });

    throwUnlessOk(yield* ask(commands, frames.verify.make({ imageId, security: image.security ?? [] }), statusOf(VERIFY)));
    yield* pause();
    write(commands, frames.activate.make({}));
    // The link is closed as soon as the end is reported.
    yield* pause();
  },
};
