import type { AppStateStatus } from 'react-native';
import type { AppKey } from '../app/core/storedKeys';
import type { NetworkInfo } from '../app/platform/network';
import type { HomeTab } from '../app/screens/home/HomeTab/HomeTab';
import { phoneBridge } from '../sim/mesh/inProcess';
import type { Phone } from '../sim/mesh/Phone';
import type { RunningInstallation } from '../sim/start';
import { until } from './clock';
import { PhoneNetwork } from './PhoneNetwork';
import { Pages } from './Pages';

export type App = typeof import('./app');

/** Modules that the app loads on demand. */
const loadLate = () => [
  [require.resolve('../app/home/deletions/tellKeys'), require('../app/home/deletions/tellKeys')],
  [require.resolve('../app/home/deletions/sendDeletions'), require('../app/home/deletions/sendDeletions')],
  [require.resolve('../app/home/scenes/endTimers'), require('../app/home/scenes/endTimers')],
  [require.resolve('../app/home/scenes/endMusic'), require('../app/home/scenes/endMusic')],
  [require.resolve('../app/home/configuration/finishRecords'), require('../app/home/configuration/finishRecords')],
  [require.resolve('../app/home/adding/newBatteryDevices'), require('../app/home/adding/newBatteryDevices')],
] as const;

const BERLIN = { longitude: 13, latitude: 52 };

/** A user who lives in the home, and the phone with the app. */
export class Person {
  app!: App;
  readonly line: PhoneNetwork;
  /** The phone's Bluetooth. */
  radio!: Phone;
  readonly pages = new Pages();
  home!: HomeTab;
  /** Every message that the app has shown. */
  readonly read: string[] = [];
  private readonly stored = new Map<string, string>();
  reads: (text: string) => void = () => {};
  networkChanged: (info: NetworkInfo) => void = () => {};
  appChanged: (state: AppStateStatus) => void = () => {};

  constructor(readonly name: string, readonly account: string, private readonly running: RunningInstallation, number: number) {
    this.line = new PhoneNetwork(running, number);
    running.cloud.data.sessions[name] = account;
  }

  get network(): NetworkInfo {
    return { type: this.line.isInWifi ? 'WIFI' : 'CELLULAR', isConnected: true };
  }

  /** Leaves the home, from where only the cloud leads to the lamps, or comes back. */
  goes(isHome: boolean): void {
    const { line, radio } = this;
    line.isInWifi = isHome;
    line.lose('lan', false);
    line.lose('cloud', true);
    radio.setInRange(isHome);
    this.networkChanged(this.network);
  }

  /** Loads the app as a restart does: only data that the phone has stored are kept. */
  private load(): void {
    const late = new Map<string, unknown>([[require.resolve('mqtt'), { connect: this.line.connect }]]);
    const requireLate = (path: string) => {
      if (!late.has(path)) throw new Error(`loadLate lacks ${path}`);
      return late.get(path);
    };
    const settings = { LUMENO_SETTINGS: this.line.settings, requireLate };
    const before = Object.fromEntries(Object.keys(settings).map(name => [name, (globalThis as Record<string, unknown>)[name]]));
    Object.assign(globalThis, settings);
    jest.isolateModules(() => {
      // Comes first, as some modules subscribe to the bridge while they are loaded.
      const { replaceBridge } = require('../app/mesh/QxBleApi') as typeof import('../app/mesh/QxBleApi');
      replaceBridge(phoneBridge(this.running.world, phone => (this.radio = phone)));
      this.app = require('./app') as App;
      for (const [path, module] of loadLate()) late.set(path, module);
    });
    Object.assign(globalThis, before);
  }

  /** Starts the app and waits for the home tab. */
  async opensApp(stored: Partial<Record<AppKey, string>> = {}): Promise<void> {
    const { isBluetoothOn = true, isInRange = true } = this.radio ?? {};
    this.load();
    Object.assign(this.radio, { isBluetoothOn, isInRange });
    const { AppGlobals, AppState, ConfigStore, encrypt, feedback, loadProducts, network, position, storeKeys, HomeTab, known, Welcome } = this.app;
    AppState.addEventListener = ((_: string, changed: typeof this.appChanged) => {
      this.appChanged = changed;
      return { remove: () => {} };
    }) as typeof AppState.addEventListener;
    network.onChange = changed => {
      this.networkChanged = changed;
      return () => {};
    };
    network.state = async () => this.network;
    position.read = async () => BERLIN;
    await ConfigStore.open({
      open: async () => ({ entries: this.stored, secretKey: new Uint8Array(32) }),
      write: async (key, value) => void this.stored.set(key, value),
    }, () => {});
    AppGlobals.SKYFERN_ID = encrypt(this.name);
    if (!this.stored.size) storeKeys({ phone: this.account, token: AppGlobals.SKYFERN_ID, customer: 'owner', goToHomeApp: '1', firstUsing: '1', ...stored });
    loadProducts(AppGlobals.APPERANCE);
    let last = 0;
    feedback.watch(() => {
      const { toast } = feedback.get();
      if (toast && toast.id !== last) {
        this.read.push(toast.text);
        this.reads(toast.text);
      }
      last = toast?.id ?? last;
    });
    this.pages.known = known;
    this.pages.open('Welcome', Welcome, undefined as never);
    this.radio.tell('bluetoothState', isBluetoothOn ? 'on' : 'off');
    await until(() => this.pages.top instanceof HomeTab);
    this.home = this.pages.top as HomeTab;
  }

  closesApp(): void {
    this.pages.close();
    const { cancelPendingJoin, MqttClientUtil, MultiMqttClientUtil } = this.app;
    cancelPendingJoin();
    MqttClientUtil.mqttClose();
    MultiMqttClientUtil.mqttClose();
    this.radio.switchOff();
  }
}
