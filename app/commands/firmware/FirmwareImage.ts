import { Crc32Util } from '../../core/Crc32Util';
import { SECURITY_MARK, securityTrailer, TRAILER_BYTES } from '../../mesh/frames/firmware';

/** A firmware file as it goes to a device. */
export class FirmwareImage {
  /** What only a device with the image's key accepts. */
  readonly security?: number[];
  /** Bytes that are sent as data: all but the end that holds `security`. */
  readonly size: number;

  /** Controllers know no keys: they get the whole file. */
  constructor(private readonly file: Uint8Array, isForController = false) {
    const trailer = isForController ? undefined : securityTrailer.read([...file.subarray(-TRAILER_BYTES)]);
    if (trailer && String(trailer.mark) === String(SECURITY_MARK)) this.security = trailer.security;
    this.size = file.length - (this.security ? TRAILER_BYTES : 0);
  }

  bytes(from: number, to: number): number[] {
    return [...this.file.subarray(from, Math.min(to, this.size))];
  }

  crc(): number {
    return new Crc32Util().update(this.file, 0, this.size).getValue();
  }
}
