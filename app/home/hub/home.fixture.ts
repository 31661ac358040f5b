import { lakeside } from '../../../sim/data/homes';
import { phoneBridge } from '../../../sim/mesh/inProcess';
import type { Phone } from '../../../sim/mesh/Phone';
import { startInstallation, type InstallationOptions, type RunningInstallation } from '../../../sim/start';
import { MqttClientUtil } from '../../cloud/MqttClientUtil';
import { encrypt } from '../../cloud/tokenCipher';
import { AppGlobals } from '../../core/AppGlobals';
import { feedback, hideToast } from '../../core/feedback';
import type { Navigator } from '../../core/Screen';
import { settings } from '../../core/settings';
import { storeKeys } from '../../core/store.fixture';
import type { AppKey } from '../../core/storedKeys';
import { loadProducts } from '../../mesh/devices/PidCidCache';
import { replaceBridge } from '../../mesh/QxBleApi';
import { cancelPendingJoin } from '../../mesh/transport/join';
import { network } from '../../platform/network';
import { HomeTab } from '../../screens/home/HomeTab/HomeTab';
import { Welcome } from '../../screens/start/Welcome/Welcome';
import { settled } from '../cloudHome.fixture';
import { MultiMqttClientUtil } from '../transports/MultiMqttClientUtil';

export const SESSION = 'phone';

/** For tests: the app from its start screen to the home tab, with lamps, cloud, brokers and gateways behind it. */
export interface OpenedHome {
  running: RunningInstallation;
  phone: Phone;
  page: HomeTab;
  /** Every message that the user has read. */
  toasts: string[];
  close(): Promise<void>;
}

/** The URLs in `AppGlobals` were built when the module loaded, so their base is replaced. */
function moveAddresses(moved: Partial<typeof settings>): void {
  const bases = (['baseUrl', 'catalogueUrl'] as const).map(name => [settings[name], moved[name]!]);
  for (const [name, value] of Object.entries(AppGlobals)) {
    const base = bases.find(([old]) => typeof value === 'string' && value.startsWith(old));
    if (base) Object.assign(AppGlobals, { [name]: base[1] + String(value).slice(base[0].length) });
  }
  Object.assign(settings, moved);
}

/** `prepare` changes the installation before the app opens. */
export async function openHome(
  stored: Partial<Record<AppKey, string>> = { homeUid: lakeside.uid, using: lakeside.meshes[0].meshId },
  { prepare, ...options }: InstallationOptions & { prepare?: (running: RunningInstallation) => void } = {},
): Promise<OpenedHome> {
  const running = await startInstallation({ paceMs: 5, ...options });
  prepare?.(running);
  moveAddresses(running.settings);
  running.cloud.data.sessions[SESSION] = 'demo@lumeno.example';
  loadProducts(AppGlobals.APPERANCE);

  AppGlobals.SKYFERN_ID = encrypt(SESSION);
  storeKeys({ phone: 'demo@lumeno.example', token: AppGlobals.SKYFERN_ID, customer: 'owner', goToHomeApp: '1', firstUsing: '1', ...stored });

  jest.spyOn(network, 'onChange').mockReturnValue(() => {});

  let phone!: Phone;
  replaceBridge(phoneBridge(running.world, taken => (phone = taken)));
  const toasts: string[] = [];
  let last = 0;
  const endToasts = feedback.watch(() => {
    const { toast } = feedback.get();
    if (toast && toast.id !== last) toasts.push(toast.text);
    last = toast?.id ?? last;
  });

  let opened: (page: HomeTab) => void;
  const page = new Promise<HomeTab>(resolve => (opened = resolve));
  const navigation = {
    navigate(route: string) {
      if (route !== 'Main') return;
      const home = new HomeTab({}, navigation);
      home.mount();
      opened(home);
    },
    goBack: () => {},
    popToTop: () => {},
  } as Navigator;
  const start = new Welcome(undefined as never, navigation);
  start.mount();
  start.focus();
  const home = await page;
  start.blur();
  home.focus();
  return {
    running, phone, page: home, toasts,
    async close() {
      endToasts();
      hideToast();
      home.unmount();
      start.unmount();
      cancelPendingJoin();
      MqttClientUtil.mqttClose();
      MultiMqttClientUtil.mqttClose();
      await settled();
      await running.installation.stop();
    },
  };
}

export async function until(isSo: () => boolean, mostMs = 4000): Promise<void> {
  const latest = Date.now() + mostMs;
  while (!isSo()) {
    if (Date.now() > latest) throw new Error(`not in time: ${isSo}`);
    await new Promise(resolve => setTimeout(resolve, 5));
  }
}
