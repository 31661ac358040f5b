import { vendorNumbers } from '../../core/AppGlobals/protocol';

/** Vendor operations of the mesh, as passed to `vendorSend`, and the opcodes of their answers. */

export const { VENDOR_OP_LUMENO, VENDOR_LUMENO_STATUS, VENDOR_CURTAIN_STOP, VENDOR_CURTAIN_CHANGE_DIR } = vendorNumbers;
export const VENDOR_OP_WIFI_GATE_WAY = 12;
export const VENDOR_OP_WELMORA = 19;
export const VENDOR_OP_BLE_MODULE = 34;
export const VENDOROP_TC = 0x7fb0;

export const BTN_FUNC_GET = 0x7ff9;
export const BTN_FUNC_SET = 0x7ffa;

/** Energy management of drivers. These two are full opcodes: convert them with `vendorOperation`. */
export const OP_SETTING_GET = 0xffd0;
export const OP_SETTING_SET = 0xffd1;

// Answers, as unsigned opcodes.
export const OP_SETTING_RET = 0xffd3;
export const BTN_FUNC_RET = 0xfffb;
export const BTN_FUNC_BTN_CONFIG_GET = 0xfffc;

/** The unsigned opcode of a vendor operation on the mesh. */
export const vendorOpcode = (operation: number): number => (0x8000 + operation) & 0xffff;

/** Converts such an opcode to the number that `vendorSend` takes, which counts from the first vendor opcode, -0x8000. */
export const vendorOperation = (opcode: number): number => opcode + 0x8000;
