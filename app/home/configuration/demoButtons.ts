import { AppGlobals } from '../../core/AppGlobals';
import type { LocalDevice } from '../../core/types/localHome';
import type { ButtonSetting } from '../../core/types/vendor';
import { editMesh } from '../../mesh/demo/demoControl';
import { openLocalMesh } from '../../mesh/demo/localMesh';

/** What the panels of the demo home store. Their loads are devices with the same address. */

const isPanel = (btAddr: string) => (device: LocalDevice) => device.btAddr === btAddr && device.apperanceType === AppGlobals.SWITCH_TYPE;

const panelOf = (btAddr: string) => openLocalMesh()?.mesh.devices.find(isPanel(btAddr));

export const demoButtonNames = (btAddr: string): string[] => panelOf(btAddr)?.buttonNames ?? [];

/** Undefined for a button that was never set, which only has its number stored. */
export function demoButton(btAddr: string, button: number): ButtonSetting | undefined {
  const stored = panelOf(btAddr)?.buttonSettings?.[button];
  return typeof stored === 'object' ? stored : undefined;
}

export function keepDemoButton(btAddr: string, setting: ButtonSetting): void {
  editMesh(({ devices }) => {
    const settings = devices.find(isPanel(btAddr))?.buttonSettings;
    if (settings && setting.btn < settings.length) settings[setting.btn] = setting;
  }, false);
}

export function keepDemoButtonName(btAddr: string, button: number, name: string): undefined {
  editMesh(({ devices }) => {
    for (const { btAddr: own, buttonNames } of devices) if (own === btAddr && buttonNames) buttonNames[button] = name;
  }, false);
}
