import { bytes, frame, restBytes, u16, u32, u8 } from '../../core/frame';

/** Firmware updates over the phone's direct link to a device. Three kinds of devices use three protocols. */

/** Trailer of an image that only devices with its key accept. The image is sent without it. */
export const securityTrailer = frame([], { unused: bytes(16), mark: bytes(8), security: bytes(16) });
export const SECURITY_MARK = [0x1a, 0x86, 0x2a, 0xdb, 0x23, 0x85, 0xc1, 0xef];
export const TRAILER_BYTES = 40;

/** Data blocks are raw bytes. The device answers each command with one status byte. */
export const zorvikUpgrade = {
  prepare: frame([1], {}),
  download: frame([2], { size: u32 }),
  verify: frame([3], { crc: u32 }),
  secure: frame([9], { security: bytes(16) }),
};

/** Data blocks are raw bytes here too, without the image's header, which is in the first command. */
export const quellinUpgrade = {
  HEADER_BYTES: 12,
  prepare: frame([1], { header: bytes(12), reserved: u32 }),
  download: frame([2], { imageId: bytes(2), offset: u32 }),
  verify: frame([3], { imageId: bytes(2), security: restBytes }),
  activate: frame([4], {}),
  /** `status` 1: the device accepts the command. */
  answer: frame([16], { command: u8, status: u8 }),
  /** The device is ready for the next `WINDOW_BYTES`. */
  goOn: frame([17], {}),
  WINDOW_BYTES: 2000,
};

const fromMcu = [...'McuOta'].map(letter => letter.charCodeAt(0));

/** For the microcontroller behind a device's Bluetooth module. */
export const mcuUpgrade = {
  wake: frame([...fromMcu, 0], {}),
  prepare: frame([...fromMcu, 1], { appId: u16, size: u32 }),
  block: frame([...fromMcu, 2], { number: u16, content: restBytes }),
  verify: frame([...fromMcu, 3], { crc: u32 }),
  /** From the device: resend from this block on. */
  again: frame([...fromMcu, 4], { number: u16 }),
};

/** Firmware information that the phone reads over the direct link. */
export const firmwareInfo = frame([], { appId: u16, version: bytes(2) });

/** Makes the device accept writes from the phone for longer. */
export const connectedLogin = frame([1, 22, 2], { code: bytes(4) });
