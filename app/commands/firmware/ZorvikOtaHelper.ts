import { AppGlobals } from '../../core/AppGlobals';
import { zorvikUpgrade as frames } from '../../mesh/frames/firmware';
import { blockBytes, type Protocol } from './Protocol';
import { ask, isSame, type LinkEvent, sendBlocks, throwUnlessOk, write } from './Upgrade';

const service = AppGlobals.UUID_ZORVIK_SERVICE;
const commands = { service, uuid: AppGlobals.UUID_ZORVIK_UPGRADE_CMD };
const data = { service, uuid: AppGlobals.UUID_ZORVIK_UPGRADE_DATA };

/** The device wants the image's security information before it accepts it. */
const SECURITY_WANTED = 11;

const statusOf = (event: LinkEvent) => (event.isFromDevice && (isSame(event.uuid, commands) || isSame(event.uuid, data)) ? event.data[0] : undefined);

export const ZorvikOtaHelper: Protocol = {
  characteristic: commands.uuid,

  *steps(image, mtu, report) {
    throwUnlessOk(yield* ask(commands, frames.prepare.make({}), statusOf));
    throwUnlessOk(yield* ask(commands, frames.download.make({ size: image.size }), statusOf));
    yield* sendBlocks({
      size: image.size,
      report,
      isTaken: event => !event.isFromDevice && isSame(event.uuid, data),
      send(offset) {
        const block = image.bytes(offset, offset + blockBytes(mtu));
        throwUnlessOk(write(data, block));
        return block.length;
      },
    });
    let verdict = yield* ask(commands, frames.verify.make({ crc: image.crc() }), statusOf);
    if (verdict === SECURITY_WANTED) verdict = yield* ask(commands, frames.secure.make({ security: image.security ?? [] }), statusOf);
    throwUnlessOk(verdict);
  },
};
