import { bytes, frame, restBytes, u16, u32, u8 } from '../../core/frame';

/** What a device is told on the phone's direct link while it gets new firmware. Three kinds of devices speak three protocols. */

/** The end of an image that only devices with its key take. All but the end is sent. */
export const securityTrailer = frame([], { unused: bytes(16), mark: bytes(8), security: bytes(16) });
export const SECURITY_MARK = [0x1a, 0x86, 0x2a, 0xdb, 0x23, 0x85, 0xc1, 0xef];
export const TRAILER_BYTES = 40;

/** Blocks are bare bytes. The device answers each command with one status byte. */
export const zorvikUpgrade = {
  prepare: frame([1], {}),
  download: frame([2], { size: u32 }),
  verify: frame([3], { crc: u32 }),
  secure: frame([9], { security: bytes(16) }),
};

/** Blocks are bare bytes here too, without the image's header, which is in the first command. */
export const quellinUpgrade = {
  HEADER_BYTES: 12,
  prepare: frame([1], { header: bytes(12), reserved: u32 }),
  download: frame([2], { imageId: bytes(2), offset: u32 }),
  verify: frame([3], { imageId: bytes(2), security: restBytes }),
  activate: frame([4], {}),
  /** `status` 1 is a yes to the command that it names. */
  answer: frame([16], { command: u8, status: u8 }),
  /** The device takes the next so many bytes. */
  goOn: frame([17], {}),
  WINDOW_BYTES: 2000,
};

const fromMcu = [...'McuOta'].map(letter => letter.charCodeAt(0));

/** For the controller behind a device's Bluetooth module. */
export const mcuUpgrade = {
  wake: frame([...fromMcu, 0], {}),
  prepare: frame([...fromMcu, 1], { appId: u16, size: u32 }),
  block: frame([...fromMcu, 2], { number: u16, content: restBytes }),
  verify: frame([...fromMcu, 3], { crc: u32 }),
  /** From the device: it lacks this block and what follows it. */
  again: frame([...fromMcu, 4], { number: u16 }),
};

/** What a device says of its firmware when the phone reads it over the link. */
export const firmwareInfo = frame([], { appId: u16, version: bytes(2) });

/** The device lets the phone write to it for longer. */
export const connectedLogin = frame([1, 22, 2], { code: bytes(4) });
