import { DEFAULT_THEME_COLOR as colors } from '../../../app/core/AppGlobals/theme';
import type { ProductInfo } from '../../../app/core/types/cloud';
import { firmwareInfo, SECURITY_MARK, TRAILER_BYTES } from '../../../app/mesh/frames/firmware';
import { FIRMWARE } from '../../data/homes';
import { OLDER_SENSOR } from '../../data/models';
import type { Installation } from '../../installation';

export interface Firmware {
  appId: number;
  versionMajor: number;
  versionMinor: number;
  /** "prod" unless it is for a test, a gateway's module or a second controller. */
  env?: string;
  descriptions: string[];
  force?: boolean;
  /** If set, only devices with this 16-byte key accept the image. */
  key?: number[];
}

interface AppUpgrade {
  exists: boolean;
  downloadUrl?: string;
  force?: boolean;
  major?: number;
  minor?: number;
  revision?: number;
  contents?: { lang: string; contents: string }[];
}

/** What the catalogue service offers; tests put in what they need. */
export interface Catalogue {
  products: ProductInfo[];
  firmwares: Firmware[];
  appUpgrade: AppUpgrade;
  /** Device kinds whose tab the theme hides. */
  hiddenTabs: string[];
  /** Firmware application ids in use. */
  appIds: () => Iterable<number>;
}

const ONE_COMMAND = 'oneCmdMultiDevices';
const FEATURES = [ONE_COMMAND, 'sceneAddWithParameters', 'syncControl', 'sensorSetting'];

/** The older sensors support the command for several devices only from their next major version. */
const firstMajor = (appId: number, feature: string) => (appId === OLDER_SENSOR && feature === ONE_COMMAND ? FIRMWARE.major + 1 : 0);

const isNewer = (one: Firmware, other: Firmware) =>
  one.versionMajor > other.versionMajor || (one.versionMajor === other.versionMajor && one.versionMinor > other.versionMinor);

const IMAGE_BYTES = 4096;

/** Theme, products, firmware features, firmware images and upgrades of the app: open to everybody. */
export function serveCatalogue(installation: Installation, catalogue: Catalogue): void {
  const on = (path: string, answer: (query: URLSearchParams, rest: string) => object | undefined) =>
    installation.route('catalogue', `/catalogue${path}`, ({ path: asked, query }) => {
      const body = answer(query, asked.slice(`/catalogue${path}`.length));
      return body && { body };
    });

  const latest = (query: URLSearchParams) => {
    const environments = query.has('env') ? query.getAll('env') : ['prod'];
    return query.getAll('appId').flatMap(appId => {
      const images = catalogue.firmwares.filter(firmware => firmware.appId === Number(appId) && environments.includes(firmware.env ?? 'prod'));
      const [newest] = images.sort((one, other) => (isNewer(one, other) ? -1 : 1));
      if (!newest) return [];
      const { versionMajor, versionMinor } = newest;
      return [{ force: false, ...newest, uri: `${installation.url}/catalogue/images/${appId}_${versionMajor}_${versionMinor}.bin` }];
    });
  };

  // Higher than the version of the app's built-in theme, so that the app keeps using its built-in pictures.
  on('/v3/theme/', (_, uid) => ({ uid, version: 1, colors, functions: { notSupportS: catalogue.hiddenTabs } }));
  on('/v3/productInfos', query => {
    if (!catalogue.products.length) return { error: 'no products' };
    const isAsked = (name: string, id: number) => [null, String(id)].includes(query.get(name));
    return { productInfoS: catalogue.products.filter(({ companyId, productId }) => isAsked('companyId', companyId) && isAsked('productId', productId)) };
  });
  on('/v3/deviceFunction', () => ({
    deviceFunctionS: [...new Set(catalogue.appIds())].flatMap(appid => FEATURES.map(feature => ({
      appid, function: feature, startVersionMajor: firstMajor(appid, feature), startVersionMinor: 0, endVersionMajor: 255, endVersionMinor: 255,
    }))),
  }));
  on('/v3/appInfo', () => ({}));
  on('/v3/appUpgrade', () => catalogue.appUpgrade);
  // A PUT request sets the app upgrade that is offered.
  installation.route('page', '/sim/appUpgrade', ({ method, body }) => {
    if (method === 'PUT') catalogue.appUpgrade = body as AppUpgrade;
    return { body: catalogue.appUpgrade };
  });
  on('/firmwareOta/v1/firmwareOtas', query => ({ result: true, body: latest(query) }));
  on('/api-metadata/v1/firmwareOta', query => {
    const [body] = latest(query);
    return body ? { result: true, body } : { result: false, error: 'firmware not found' };
  });
  /** Serves an image for any name. It starts with the firmware's id and version, followed by ascending bytes. */
  on('/images/', (_, name) => {
    const [appId, ...version] = name.split(/[_.]/).map(Number);
    const { key } = catalogue.firmwares.find(firmware => firmware.appId === appId && !firmware.env) ?? {};
    const end = key ? [...new Array<number>(TRAILER_BYTES - SECURITY_MARK.length - key.length).fill(0), ...SECURITY_MARK, ...key] : [];
    const head = firmwareInfo.make({ appId, version: version.slice(0, 2) });
    return Uint8Array.from([...Array.from({ length: IMAGE_BYTES }, (_byte, index) => head[index] ?? index & 0xff), ...end]);
  });
}
