import type { IconName } from '../../components/Icon';
import { AppGlobals } from '../../core/AppGlobals';
import { sameMeshCheck } from '../../core/conditions';
import type { MessageKey } from '../../core/MessageCatalog';
import type { RouteName } from '../../core/routes';
import { Screen } from '../../core/Screen';
import { MeshUtil } from '../../home/MeshUtil';
import type { SceneTiming } from '../../home/scenes/sceneRows';
import type { Gesture } from '../../mesh/BleUtil/gestures';
import { driveCurtain, moveCurtain, stopCurtain } from '../curtains/control';
import { levelTile, toggleTile } from '../lights/tiles/control';
import { followUnits, keyOf, readTargets, targetState, type Named, type Target } from './targets';

export interface ValuesState<Own = never> {
  /** Undefined until the home's lists have come. */
  targets?: readonly (Target | Own)[];
}

const valueNames = ['onOff', 'level', 'temperature', 'hue', 'saturation', 'deltaUv'] as const;

/** The values that are set on a target. */
type TargetValue = Partial<Pick<Target, (typeof valueNames)[number]>>;

/** Further values of a scene's item. */
type TargetPart = SceneTiming & Pick<Target, 'angle'>;

const valuesOf = (record: TargetValue): TargetValue =>
  Object.fromEntries(valueNames.filter(name => record[name] !== undefined).map(name => [name, record[name]]));

export interface ValuesParams {
  /** The chosen targets, with the values that they already have. */
  devices?: readonly (Named & TargetValue)[];
}

interface Details {
  icon: IconName;
  name: MessageKey;
  open(): void;
}

/** Neither warm nor cold, and no offset. */
const MIDDLE = 32767;
const FULL = 65535;
/** The white between warm and cold, or a colour for lamps without white. */
const firstLight = ({ isHsl, isCtl }: Pick<Target, 'isHsl' | 'isCtl'>) =>
  (isHsl && !isCtl ? { temperature: -1, hue: MIDDLE, saturation: FULL, deltaUv: 0 } : { temperature: MIDDLE, hue: -1, saturation: FULL, deltaUv: MIDDLE });

/** If a sensor or a key only switches or dims a lamp, no colour is stored, but the lamp may have one. Adds the missing values. */
function missingLight(target: Target, { isHsl, isCtl, isLevel, onOff, hue, temperature }: TargetValue & Partial<Pick<Target, 'isHsl' | 'isCtl' | 'isLevel'>>): TargetValue {
  const isSwitched = isLevel === false && !isHsl && !isCtl;
  const hasColour = !isSwitched && (hue !== -1 || temperature !== -1);
  return { ...(isSwitched && onOff ? { level: 100 } : {}), ...(hasColour ? {} : firstLight(target)) };
}

/**
 * A page to set the state that chosen lamps and curtains will take. The devices follow at once,
 * and what they show in the end is stored.
 */
export abstract class TargetValues<Params extends ValuesParams, Own extends Named = never> extends Screen<ValuesState<Own>, Params> {
  state: ValuesState<Own> = {};
  /** Tells the colour page who opens it. */
  protected abstract readonly route: RouteName;
  /** The event whose list contains everything that can be chosen. */
  protected readonly list: Parameters<typeof followUnits>[1] = 'all_devices';
  protected home: ReadonlyMap<string, Target> = new Map();
  /** Keys of targets whose values only change here, whatever their devices report: targets set before or while out of reach, and curtains moved here. */
  protected readonly fixedKeys = new Set<string>();
  /** False if the devices themselves store what they show in the end. */
  protected readonly keepsUnreached: boolean = true;
  /** In another home, the same numbers belong to other scenes and groups. */
  protected isSameMesh = sameMeshCheck();

  protected override mounted(): void {
    this.isSameMesh = sameMeshCheck();
    this.on('create', () => this.isSameMesh() || this.navigation.goBack());
    this.on('delete_device', address => this.deleted(address));
    followUnits(this, this.list, async listed => {
      const home = await readTargets(listed);
      if (!home) return;
      this.home = home;
      if (!this.state.targets) this.start();
      this.setState({ targets: this.state.targets!.map(target => this.follow(target)) });
    });
  }

  /** Called when someone deletes a device while the page is open. */
  protected deleted(address: string): void {
    this.setState({ targets: this.state.targets?.filter(({ controlId }) => controlId !== address) });
  }

  /** Called when the home's lists have arrived. */
  protected start(): void {
    this.choose(this.params.devices ?? []);
  }

  /** Targets that remain chosen keep their values. Those that the home no longer has are left out. */
  choose(chosen: readonly (Named & TargetValue)[]): void {
    const before = new Map((this.state.targets ?? []).map(target => [keyOf(target), target]));
    this.setState({ targets: chosen.flatMap(one => before.get(keyOf(one)) ?? this.begin(one) ?? []) });
  }

  /** The first values of a newly chosen target. */
  protected begin(chosen: Named & TargetValue): Target | Own | undefined {
    const target = this.home.get(keyOf(chosen));
    return target && Object.assign({}, target, valuesOf(chosen));
  }

  /**
   * Sets a colour lamp to the middle of both ranges. It shows the white, which is stored unless a colour is chosen.
   * `chosen`: the values that were stored before.
   */
  protected showFirstColour(target: Target, chosen: TargetValue): Target {
    if (this.fixedKeys.has(keyOf(target))) return { ...target, ...missingLight(target, chosen) };
    const { isHsl, level } = target;
    if (!isHsl) return { ...target, deltaUv: MIDDLE };
    if (target.isGroup) {
      MeshUtil.hSLGroup(target.controlId, level, MIDDLE, FULL, 1);
      MeshUtil.temperatureGroup(target.controlId, level, 50, 1);
    } else {
      MeshUtil.hSL(target.controlId, target.index, level, MIDDLE, FULL, 1);
      MeshUtil.temperature(target.controlId, target.index, level, 50, 1);
    }
    return { ...target, ...firstLight(target) };
  }

  /** Takes over what the target's devices report. Until they have answered, the values that were set here are shown. */
  protected follow(target: Target | Own): Target | Own {
    const now = this.home.get(keyOf(target));
    if (!now?.isLine) return target;
    // It may have been chosen while it was offline.
    const isBack = 'isLine' in target && target.isLine === 0;
    if (this.fixedKeys.has(keyOf(target))) return isBack ? { ...target, isLine: now.isLine } : target;
    const { onOff, level } = targetState(now);
    return { ...target, isLine: now.isLine, onOff, level };
  }

  protected change(target: Named, value: TargetValue | TargetPart | Partial<Own>): void {
    const key = keyOf(target);
    // A device that is out of reach hasn't received the value, and will report another one once it is back.
    const isUnreached = AppGlobals.JOIN_MESH !== 1 || this.home.get(key)?.isLine === 0;
    if (isUnreached && this.keepsUnreached) this.fixedKeys.add(key);
    this.setState({ targets: this.state.targets!.map(one => (keyOf(one) === key ? Object.assign({}, one, value) : one)) });
  }

  toggle(target: Target): void {
    // A device that is offline now can obey later.
    const onOff = toggleTile({ ...target, isLine: undefined }, 'icon');
    if (onOff === undefined) return;
    // Only the device knows how bright it is after that. Until it answers, its last level counts, if any.
    this.fixedKeys.delete(keyOf(target));
    this.change(target, { onOff, level: onOff ? targetState(target).level || 100 : 0 });
  }

  level(target: Target, level: number, type: Gesture, move = () => moveCurtain(target, level)): void {
    const isCurtain = target.apperanceType === AppGlobals.CURTAIN_TYPE;
    if (!isCurtain) levelTile(target, level, type);
    // A curtain would stop and start with every step.
    if (type === 0) return;
    if (isCurtain) {
      move();
      // On its way it reports where it is, not where it goes.
      this.fixedKeys.add(keyOf(target));
    }
    this.change(target, { level, onOff: level > 0 });
  }

  /** Opens or closes a curtain by its motor, whichever of its units is shown. */
  drive(target: Target, isOpen: boolean): void {
    this.level(target, isOpen ? 100 : 0, 1, () => driveCurtain(target, isOpen));
  }

  stop(target: Target): void {
    stopCurtain(target);
    this.fixedKeys.delete(keyOf(target));
  }

  /** Nothing can be set on the target now. */
  isFixed(_target: Target | Own): boolean {
    return false;
  }

  /** A page with more settings for targets without colour. */
  detailsOf(_target: Target): Details | undefined {
    return undefined;
  }

  openColour(target: Target): void {
    const { controlId, isGroup, name, isHsl, isCtl } = target;
    const callback = (set: TargetValue & { level: number }) => this.change(target, { ...valuesOf(set), onOff: set.level > 0 });
    this.navigation.navigate('ColorControl', { controlId, isGroup, name, isHsl, isCtl, ...valuesOf(target), router: this.route, item: target, callback });
  }

  /** Opens the page on which targets are added and taken away. */
  abstract openChoice(): void;
  abstract done(): void;
}
