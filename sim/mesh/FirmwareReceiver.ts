import { gatt } from '../../app/core/AppGlobals/gatt';
import { Crc32Util } from '../../app/core/Crc32Util';
import { firmwareInfo, mcuUpgrade, quellinUpgrade, zorvikUpgrade } from '../../app/mesh/frames/firmware';
import { PROFILE_CHARACTERISTIC } from '../../app/mesh/frames/profilePackets';

/** How a device accepts new firmware, and which errors it simulates. */
export interface FirmwareHabits {
  /** Only supports the older protocol. */
  isOlder?: boolean;
  /** Only accepts images that end with this key. */
  key?: number[];
  refusesImage?: boolean;
  /** Number of the microcontroller block that gets lost the first time. */
  losesBlock?: number;
  /** The link is lost after this many bytes. */
  losesLinkAfter?: number;
  /** The complete image that is installed now. */
  installed?: number[];
  /** Version of the device's microcontroller. */
  controller?: string;
}

const {
  UUID_ZORVIK_UPGRADE_CMD, UUID_ZORVIK_UPGRADE_DATA, UUID_ZORVIK_UPGRADE_FW_INFO, UUID_QUELLIN_UPGRADE_CMD, UUID_QUELLIN_UPGRADE_DATA, UUID_QUELLIN_UPGRADE_FW_INFO,
} = gatt;

const ACCEPTED = 0;
const INVALID_IMAGE = 4;
const SECURITY_WANTED = 11;
const YES = 1;
const NO = 0;

/** The firmware update on one link, in any of the three protocols. */
export class FirmwareReceiver {
  private image: number[] = [];
  private size = 0;
  private wantedBlock = 0;
  private hasLostBlock = false;

  constructor(private readonly habits: FirmwareHabits, private readonly link: { tell(uuid: string, data: number[]): void; lose(): void; installed(image: readonly number[]): void }) {}

  get offered(): string[] {
    return [this.habits.isOlder ? UUID_ZORVIK_UPGRADE_CMD : UUID_QUELLIN_UPGRADE_CMD].map(uuid => uuid.toUpperCase());
  }

  /** The characteristic from which the phone reads the installed version. */
  get readable(): string[] {
    return [this.habits.isOlder ? UUID_ZORVIK_UPGRADE_FW_INFO : UUID_QUELLIN_UPGRADE_FW_INFO].map(uuid => uuid.toUpperCase());
  }

  take(uuid: string, packet: readonly number[]): void {
    switch (uuid) {
      case UUID_ZORVIK_UPGRADE_CMD: return this.zorvik(packet);
      case UUID_QUELLIN_UPGRADE_CMD: return this.quellin(packet);
      case PROFILE_CHARACTERISTIC: return this.mcu(packet);
      case UUID_ZORVIK_UPGRADE_DATA: return this.add(packet);
      case UUID_QUELLIN_UPGRADE_DATA: {
        const { HEADER_BYTES, WINDOW_BYTES } = quellinUpgrade;
        const left = WINDOW_BYTES - ((this.image.length - HEADER_BYTES) % WINDOW_BYTES);
        // Data beyond the window is lost.
        this.add(packet.slice(0, left));
        if (packet.length >= left) this.link.tell(UUID_QUELLIN_UPGRADE_CMD, [17]);
      }
    }
  }

  private add(content: readonly number[]): void {
    this.image.push(...content);
    if (this.image.length >= (this.habits.losesLinkAfter ?? Infinity)) this.link.lose();
  }

  private isWhole(crc: number): boolean {
    return this.image.length === this.size && new Crc32Util().update(this.image).getValue() >>> 0 === crc;
  }

  private install(): void {
    this.habits.installed = this.image;
    this.link.installed(this.image);
  }

  private zorvik(packet: readonly number[]): void {
    const { key, refusesImage } = this.habits;
    const answer = (status: number) => this.link.tell(UUID_ZORVIK_UPGRADE_CMD, [status]);
    const secure = zorvikUpgrade.secure.read(packet);
    const announced = zorvikUpgrade.download.read(packet);
    const verified = zorvikUpgrade.verify.read(packet);
    if (announced) this.size = announced.size;
    const isRight = secure ? String(secure.security) === String(key) : !verified || this.isWhole(verified.crc);
    if (refusesImage || !isRight) return answer(INVALID_IMAGE);
    if (verified && key) return answer(SECURITY_WANTED);
    if (verified || secure) this.install();
    answer(ACCEPTED);
  }

  private quellin(packet: readonly number[]): void {
    const { key = [], refusesImage } = this.habits;
    const answer = (command: number, isYes: boolean) => this.link.tell(UUID_QUELLIN_UPGRADE_CMD, quellinUpgrade.answer.make({ command, status: isYes ? YES : NO }));
    const prepared = quellinUpgrade.prepare.read(packet);
    const verified = quellinUpgrade.verify.read(packet);
    if (prepared) this.image = prepared.header;
    if (prepared) answer(packet[0], !refusesImage);
    else if (verified) answer(packet[0], String(verified.security) === String(key));
    else if (quellinUpgrade.activate.read(packet)) this.install();
  }

  private mcu(packet: readonly number[]): void {
    const prepared = mcuUpgrade.prepare.read(packet);
    const block = mcuUpgrade.block.read(packet);
    const verified = mcuUpgrade.verify.read(packet);
    if (prepared) Object.assign(this, { size: prepared.size, image: [], wantedBlock: 0 });
    if (block) this.block(block);
    if (!verified || !this.isWhole(verified.crc) || this.habits.refusesImage) return;
    const { version = [] } = firmwareInfo.read(this.image) ?? {};
    Object.assign(this.habits, { installed: this.image, controller: [...version, 0].join('.') } satisfies FirmwareHabits);
  }

  private block({ number, content }: { number: number; content: number[] }): void {
    if (number === this.habits.losesBlock && !this.hasLostBlock) {
      this.hasLostBlock = true;
    } else if (number === this.wantedBlock) {
      this.wantedBlock++;
      this.add(content);
    } else if (number > this.wantedBlock) {
      this.link.tell(PROFILE_CHARACTERISTIC, mcuUpgrade.again.make({ number: this.wantedBlock }));
    }
  }
}
