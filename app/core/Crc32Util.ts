const table = Uint32Array.from({ length: 256 }, (_, byte) => {
  let value = byte;
  for (let bit = 0; bit < 8; bit++) value = value & 1 ? (value >>> 1) ^ 0xedb88320 : value >>> 1;
  return value;
});

/** The CRC-32 of Ethernet and ZIP over everything that was fed. Each transfer has its own. */
export class Crc32Util {
  private register = 0xffffffff;

  /** Bytes from `from` up to, not including, `to`. */
  update(bytes: ArrayLike<number>, from = 0, to = bytes.length): this {
    for (let i = from; i < to; i++) this.register = (this.register >>> 8) ^ table[(this.register ^ bytes[i]) & 0xff];
    return this;
  }

  getValue(): number {
    return ~this.register;
  }
}
