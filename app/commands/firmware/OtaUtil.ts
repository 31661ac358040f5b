import { AppGlobals } from '../../core/AppGlobals';
import { log } from '../../core/log';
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

/** Undefined unless the whole image has arrived. */
export async function downloadFirmware({ appId, versionMajor, versionMinor, uri }: OfferedFirmware): Promise<FirmwareFile | undefined> {
  const file = { folder: folder(), name: `${[appId, versionMajor, versionMinor].map(Number).join('_')}.bin` };
  const path = `file://${file.folder}${file.name}`;
  try {
    await files.download(uri, path, percent => log('OtaUtil', file.name, percent));
    return { ...file, image: await files.read(path) };
  } catch (error) {
    log('OtaUtil', file.name, String(error));
    return undefined;
  }
}

export const OtaUtil = {
  /** The next device on the phone's direct link gets this firmware. */
  getFirmwareFile: (offered: OfferedFirmware): LinkUpgrade => new LinkUpgrade(downloadFirmware(offered).then(file => file?.image)),
};
