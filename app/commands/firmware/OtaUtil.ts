import { AppGlobals } from '../../core/AppGlobals';
import { log } from '../../core/log';
import { QxBleApi } from '../../mesh/QxBleApi';
import { files } from '../../platform/files';
import { isIos } from '../../platform/os';
import { LinkUpgrade } from './LinkUpgrade';

/** An entry of the firmware catalogue, which may write its numbers as text. */
export interface OfferedFirmware {
  appId: number | string;
  versionMajor: number | string;
  versionMinor: number | string;
  uri: string;
}

export interface FirmwareFile {
  /** For the mesh bridge, which reads the file itself. */
  folder: string;
  name: string;
  image: Uint8Array;
}

const folder = () => (isIos ? `${files.documents.replace(/^file:\/\//, '')}/` : `${AppGlobals.ANDROID_SAVE_FILE_BASE_URI}/ota/`);

export const firmwareName = ({ appId, versionMajor, versionMinor }: Omit<OfferedFirmware, 'uri'>): string =>
  `${[appId, versionMajor, versionMinor].map(Number).join('_')}.bin`;

/** Undefined unless the whole image has arrived. */
export async function downloadFirmware(offered: OfferedFirmware, onProgress = () => {}): Promise<FirmwareFile | undefined> {
  const file = { folder: folder(), name: firmwareName(offered) };
  const path = `file://${file.folder}${file.name}`;
  try {
    await files.download(offered.uri, path, percent => {
      log('OtaUtil', file.name, percent);
      onProgress();
    });
    return { ...file, image: await files.read(path) };
  } catch (error) {
    log('OtaUtil', file.name, String(error));
    return undefined;
  }
}

const ANSWERS = 251;

export const OtaUtil = {
  /** The mesh data channel of an upgrade that someone else has started. */
  OTHER_OTA_ING: 253,

  /** The bridge then reports messages about upgrades with `onChannelDataReceived`. */
  registerMeshDataChannel(): void {
    for (const channel of [ANSWERS, OtaUtil.OTHER_OTA_ING]) QxBleApi.API_register_mesh_data_channel(channel);
  },

  /** The next device on the phone's direct link gets this firmware. */
  getFirmwareFile: (offered: OfferedFirmware, onProgress?: () => void): LinkUpgrade =>
    new LinkUpgrade(downloadFirmware(offered, onProgress).then(file => file?.image)),
};
