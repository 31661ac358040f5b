import { connectedLogin, mcuUpgrade, quellinUpgrade, zorvikUpgrade } from './firmware';

const MCU = [77, 99, 117, 79, 116, 97];

test('firmware upgrade frames have the bytes that each kind of device expects', () => {
  expect([
    zorvikUpgrade.download.make({ size: 10_000 }),
    zorvikUpgrade.verify.make({ crc: -2 }),
    quellinUpgrade.prepare.make({ header: [1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12], reserved: 0 }),
    quellinUpgrade.download.make({ imageId: [0x12, 0x34], offset: 12 }),
    quellinUpgrade.verify.make({ imageId: [0x12, 0x34], security: [] }),
    mcuUpgrade.prepare.make({ appId: 61776, size: 70_000 }),
    mcuUpgrade.block.make({ number: 258, content: [7] }),
    connectedLogin.make({ code: [52, 57, 50, 54] }),
  ]).toEqual([
    [2, 0x10, 0x27, 0, 0],
    [3, 0xfe, 0xff, 0xff, 0xff],
    [1, 1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 0, 0, 0, 0],
    [2, 0x12, 0x34, 12, 0, 0, 0],
    [3, 0x12, 0x34],
    [...MCU, 1, 0x50, 0xf1, 0x70, 0x11, 1, 0],
    [...MCU, 2, 2, 1, 7],
    [1, 22, 2, 52, 57, 50, 54],
  ]);
  expect(mcuUpgrade.again.read([...MCU, 4, 2, 1])).toEqual({ number: 258 });
});
