import { KorrantUtil } from '../../../commands/KorrantUtil';
import { LightModeUtil } from '../../../commands/LightModeUtil';
import type { MessageKey } from '../../../core/MessageCatalog';
import { observable } from '../../../core/observable';
import type { Screen } from '../../../core/Screen';
import { MeshUtil } from '../../../home/MeshUtil';
import { DeviceFunctionByPidCidUtil } from '../../../mesh/devices/DeviceFunctionByPidCidUtil';
import { profileVersion, ProfileVerUtil } from '../../../mesh/devices/ProfileVerUtil';
import { unitsNow } from '../../../mesh/devices/units';
import { QxBleApi } from '../../../mesh/QxBleApi';
import type { Lamp, LampKind } from '../colour/Lamp';

const { LIGHT_MODE_ID1, LIGHT_MODE_ID2, LIGHT_MODE_ID3, LIGHT_MODE_ID4, LIGHT_MODE_ID5, LIGHT_MODE_ID6, LIGHT_MODE_ID7, LIGHT_MODE_ID8, LIGHT_MODE_ID9, LIGHT_MODE_ID10 } = LightModeUtil;
const { isLightMode, isRGBCW, isRGB2, isRGB, isCTL, isHslCtl, isKorrant } = DeviceFunctionByPidCidUtil;

/** Programmes that run inside lamps. */

interface Theme {
  id: number;
  name: MessageKey;
  /** Only for lamps that have colours too. */
  needsColour?: true;
}

const themes: readonly Theme[] = [
  { id: LIGHT_MODE_ID1, name: 'get_up_in_the_morning' },
  { id: LIGHT_MODE_ID2, name: 'good_night' },
  { id: LIGHT_MODE_ID9, name: 'night_light_theme' },
  { id: LIGHT_MODE_ID3, name: 'warm_and_cold_breathing' },
  { id: LIGHT_MODE_ID4, name: 'cool_and_warm_gradient' },
  { id: LIGHT_MODE_ID5, name: 'cool_breath' },
  { id: LIGHT_MODE_ID6, name: 'warm_color_breathing' },
  { id: LIGHT_MODE_ID7, name: 'rgb_loop_theme', needsColour: true },
  { id: LIGHT_MODE_ID8, name: 'rgbcw_loop_theme', needsColour: true },
  { id: LIGHT_MODE_ID10, name: 'romantic_mode', needsColour: true },
];

/** Programmes of older firmware, by the number in its frame. Newer firmware has a theme for each. */
const loops = {
  rgb: { frame: 1, theme: LIGHT_MODE_ID7 },
  both: { frame: 2, theme: LIGHT_MODE_ID8 },
  white: { frame: 0, theme: LIGHT_MODE_ID4 },
} as const;

export type Loop = keyof typeof loops;

type Offer = { what: 'themes'; themes: readonly Theme[] } | { what: 'loops'; loops: readonly Loop[] } | { what: 'rgb2' | 'scenes' };

/** Which programmes a lamp has; undefined for one without any. */
function offerFor({ pid, cid }: LampKind['product'], isGroup: boolean, version: number): Offer | undefined {
  const is = (test: (pid: number, cid: number) => boolean) => test(pid, cid);
  if (is(isLightMode) && version >= ProfileVerUtil.THEME_MODE_PROFILE_VERSION) {
    return { what: 'themes', themes: themes.filter(({ needsColour }) => !needsColour || isGroup || is(isRGBCW)) };
  }
  if (is(isRGB2)) return { what: 'rgb2' };
  if (is(isCTL) || is(isHslCtl) || is(isRGB)) {
    if (is(isHslCtl) || isGroup) return { what: 'loops', loops: ['rgb', 'both', 'white'] };
    return { what: 'loops', loops: [is(isCTL) ? 'white' : 'rgb'] };
  }
  return is(isKorrant) ? { what: 'scenes' } : undefined;
}

/** Light values of the scenes that the app sends; the lamp knows the others by their numbers. */
const korrantScenes: readonly (readonly [level: number, temperature: number, deltaUv: number])[] = [
  [100, 37602, 39321], [50, 12892, 39321], [100, 5371, 0], [20, 0, 0], [100, 21486, 65535], [100, 65535, 39321],
];

const FINAL = 1;
const [NIGHT_LEVEL, ROMANTIC_LEVEL, ROMANTIC_HUE, FULL_SATURATION] = [5, 88, 63715, -1];
const LOOP_MS = 3000;
const NONE = -1;

export class Programs {
  /** The theme that the lamp plays; -1 for none. */
  readonly running = observable<number>(NONE);

  constructor(private readonly page: Pick<Screen<object>, 'addCleanup'>, private readonly lamp: Lamp) {}

  open(): void {
    const { page, lamp } = this;
    page.addCleanup(QxBleApi.on('onLightModeRunningStatus', ({ running, index }) => running === 1 && this.running.set(index)));
    page.addCleanup(lamp.light.watch(() => this.compare()));
    this.compare();
    // Any change by the user ends a programme.
    lamp.onSet = () => this.running.set(NONE);
    const btAddr = lamp.target.isGroup ? unitsNow().group(lamp.target.controlId)[0]?.controlId : lamp.target.controlId;
    if (btAddr) LightModeUtil.getLightMode(btAddr);
  }

  /** Two themes are plain light values. Lamps don't report them as running, so their values are compared. A lamp that is off runs none. */
  private compare(): void {
    const { onOff, level, temperature, hue } = this.lamp.light.get();
    const now = level === NIGHT_LEVEL && temperature === 0 ? LIGHT_MODE_ID9 : level === ROMANTIC_LEVEL && hue === ROMANTIC_HUE ? LIGHT_MODE_ID10 : NONE;
    const before = this.running.get();
    if (now !== before && (now !== NONE || !onOff || before === LIGHT_MODE_ID9 || before === LIGHT_MODE_ID10)) this.running.set(now);
  }

  get offer(): Offer | undefined {
    const { target, kind } = this.lamp;
    return offerFor(kind.get().product, target.isGroup, profileVersion(target));
  }

  lightMode(id: number): void {
    const { target } = this.lamp;
    if (id === LIGHT_MODE_ID9) {
      if (target.isGroup) MeshUtil.temperatureGroup(target.controlId, NIGHT_LEVEL, 0, FINAL);
      else MeshUtil.temperature(target.controlId, 0, NIGHT_LEVEL, 0, FINAL);
    } else if (id === LIGHT_MODE_ID10) {
      if (target.isGroup) MeshUtil.hSLGroup(target.controlId, ROMANTIC_LEVEL, ROMANTIC_HUE, FULL_SATURATION, FINAL);
      else MeshUtil.hSL(target.controlId, 0, ROMANTIC_LEVEL, ROMANTIC_HUE, FULL_SATURATION, FINAL);
    } else {
      if (target.isGroup) LightModeUtil.lightModeGroupControl(target.controlId, 1, id);
      else LightModeUtil.lightModeControl(target.controlId, 1, id);
      MeshUtil.showAsOn(target.isGroup ? MeshUtil.groupDevices(target.controlId) : [target.controlId]);
    }
    this.running.set(id);
  }

  startLoop(loop: Loop): void {
    const { target } = this.lamp;
    const { frame, theme } = loops[loop];
    if (profileVersion(target) > ProfileVerUtil.THEME_MODE_PROFILE_VERSION) this.lightMode(theme);
    else if (target.isGroup) MeshUtil.lumenoLoopGroup(target.controlId, 1, frame, LOOP_MS);
    else MeshUtil.lumenoLoop(target.controlId, 1, frame, LOOP_MS);
  }

  startRgb2(): void {
    const { target } = this.lamp;
    if (target.isGroup) MeshUtil.lumenoLoopGroup2(target.controlId);
    else MeshUtil.lumenoLoop2(target.controlId);
  }

  /** Shows how a scene will look, if the app knows its light values. The lamp's own modes are not previewed. */
  preview(scene: number): void {
    if (scene <= korrantScenes.length) this.showKorrantScene(scene);
  }

  /** Scene 1 to 9. */
  showKorrantScene(scene: number): void {
    const { target } = this.lamp;
    const light = korrantScenes[scene - 1];
    if (light) this.lamp.setWhite(light[1], light[2], FINAL, light[0]);
    else KorrantUtil.setSceneMode(target.isGroup, target.controlId, target.isGroup ? 0 : target.index, scene - korrantScenes.length);
  }
}
