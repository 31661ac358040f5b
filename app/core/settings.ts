/**
 * Everything that a build or an installation may set: server addresses, built-in codes, keys.
 * A value comes from the page that serves the web app (`window.LUMENO_SETTINGS`), else from the
 * build's environment (`EXPO_PUBLIC_LUMENO_SETTINGS`, one JSON text), else from the defaults below.
 */
const defaults = {
  /** Older cloud service, ends in "/". */
  baseUrl: 'https://cloud.lumeno.example/',
  /** Home resources of the newer cloud service, without a trailing "/". */
  baseUrlNewV5: 'https://cloud.lumeno.example',
  baseUrlNew: 'https://cloud.lumeno.example',
  catalogueUrl: 'https://catalogue.lumeno.example',
  /** With `mqtts:` the certificate's common name has to be the host's; `wss:` takes the other names of a certificate too. */
  mqttUrl: 'mqtts://cloud.lumeno.example:1443',
  /** Host name of the broker for gateways with their own network connection, without scheme and port. */
  gatewayBrokerHost: 'cloud.lumeno.example',
  /** Object storage with the fonts of panels, and the firmware of some. */
  storageUrl: 'https://storage.lumeno.example',
  /** The simulated installation's phone link; empty where there is none. */
  bridgeUrl: '',
  /** Where a browser, which cannot search the LAN itself, asks for announced services. */
  discoveryUrl: '',
  helpUrl: 'https://help.lumeno.example/',
  homekitHelpUrl: 'https://help.lumeno.example/homekit',
  geocodingUrl: 'https://geocoding.lumeno.example',
  geocodingKeys: { web: '', ios: '', android: '' },
  applicationId: 'com.lumeno.home',
  /** LAN gateway ports by their usual number, for gateways that stand behind other ports. */
  lanPorts: {} as Record<string, string>,
  /** Encrypts the session token and the password while the app holds them; the store has a key of its own. */
  storeKey: 'lumeno-local-store',
  demoMeshPassword: '9572',
  /** Password of the meshes that are controlled through Apple Home. It must be the same on all phones that control one. */
  homekitMeshPassword: '6283',
  /** Password of the temporary mesh in which a new device replaces an old one. */
  replacementMeshPassword: '9572',
  /** Four digits with which the phone logs in to a device that it is linked to directly. */
  linkAccessCode: '4926',
  /** An account that opens the virtual experience without a server; none while empty. */
  reviewAccount: '',
  reviewPassword: '',
  /** The platform that the app assumes in a browser. */
  platform: 'android' as 'android' | 'ios',
  /** Further features of the phone in the simulated installation: Apple Home on an iPhone, an NFC reader on an Android phone. */
  hasHomekit: false,
  hasNfc: false,
  /** A browser cannot tell which Wi-Fi it is in. */
  wifiName: '',
};

export type Settings = typeof defaults;

const given = {
  ...(JSON.parse(process.env.EXPO_PUBLIC_LUMENO_SETTINGS || '{}') as Partial<Settings>),
  ...(globalThis as { LUMENO_SETTINGS?: Partial<Settings> }).LUMENO_SETTINGS,
};

export const settings: Settings = { ...defaults, ...given };
