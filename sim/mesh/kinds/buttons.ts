import { closingFrame } from '../../../app/mesh/frames/buttonConfiguration';
import { buttonRecords, buttonSet } from '../../../app/mesh/frames/buttonTable';
import { BTN_FUNC_BTN_CONFIG_GET, BTN_FUNC_GET, BTN_FUNC_RET, BTN_FUNC_SET, VENDOR_OP_LUMENO } from '../../../app/mesh/frames/operations';
import { MeshProfileConst } from '../../../app/mesh/profile';
import type { Behaviour } from '../commands';
import type { Device } from '../Device';

const ACCEPTED = 0;
const REFUSED = 9;
const NOT_CONFIGURED = 255;

type OldButton = Parameters<typeof buttonRecords.answer.make>[0]['buttons'][number];

const unsetButton: OldButton = { func: 0, isAck: 0, targetType: 0, target: [0, 0, 0, 0, 0, 0, 0], scene: 0, para: 0 };

const oldButtons = ({ state }: Device) => (state.settings.oldButtons as OldButton[] | undefined) ?? Array.from({ length: state.buttonCount }, () => unsetButton);

/** Stores the function of each button, or of each link of a sensor: in the newer format, and in that of the oldest panels. */
export const buttons: Behaviour = {
  vendor: {
    [BTN_FUNC_SET]: [(device, data) => {
      if (data.length > MeshProfileConst.MAX_PACKET_LEN) return [];
      const isClosing = data[0] === closingFrame()[0];
      if (!isClosing) device.state.buttons[data[0]] = [...data];
      device.answerVendor(BTN_FUNC_RET, [isClosing ? REFUSED : ACCEPTED]);
      return [];
    }],
    [BTN_FUNC_GET]: [(device, [button]) => {
      device.answerVendor(BTN_FUNC_RET, device.state.buttons[button] ?? [button, 0, 0]);
      return [];
    }],
    [VENDOR_OP_LUMENO]: [
      (device, data) => {
        if (data[0] !== buttonRecords.get()[0]) return undefined;
        device.answerVendor(BTN_FUNC_BTN_CONFIG_GET, Array.from({ length: device.state.buttonCount }, (_, i) => (device.state.buttons[i] ? i : NOT_CONFIGURED)));
        return buttonRecords.answer.make({ unused: 0, buttons: oldButtons(device) });
      },
      (device, data) => {
        const written = buttonSet.read(data);
        if (!written) return undefined;
        const { button, ...record } = written;
        device.state.settings.oldButtons = oldButtons(device).map((known, i) => (i === button ? record : known));
        return buttonRecords.answer.make({ unused: 0, buttons: oldButtons(device) });
      },
    ],
  },
};
