import { isDemo, sameMeshCheck } from '../../../core/conditions';
import { observable } from '../../../core/observable';
import { knowPosition } from '../../../home/data/findPosition';
import { readRhythm } from '../../../home/data/readRhythm';
import { recordGroups, recordLights } from '../../../home/data/rhythmRecords';
import { MeshUtil } from '../../../home/MeshUtil';
import { readSunTimes } from '../../../home/sensors/sunTimes';
import { senderAddress } from '../../../mesh/control/sender';
import { type Light, lightNode, moveNode, type Rhythm } from '../../../mesh/day/nodes';
import { astroPoints } from '../../../mesh/day/rhythm';
import { hasPosition } from '../../../mesh/day/rhythmNow';
import { RhythmSender, type RhythmTarget, speaksFor } from '../../../mesh/day/RhythmSender';
import { sunTimesOfYear } from '../../../mesh/day/sunTimes';
import { unitsAt } from '../../../mesh/devices/units';
import { ANSWER_ACCEPTED } from '../../../mesh/frames/setting';
import { QxBleApi } from '../../../mesh/QxBleApi';
import type { BridgeEvents } from '../../../mesh/QxBleApi/types';
import { changeDemoHome } from '../../choice/demoHome';
import { SettingScreen } from '../../SettingScreen';
import { LoopTest } from './LoopTest';
import { Preview } from './Preview';

/** Wait until the whole rhythm is set: the on/off state is sent first, then the nodes. */
const SETTLED_MS = 1000;
const OWN_ANSWERS_MS = 10_000;

interface RhythmNewParams {
  isGroup: boolean;
  /** A lamp's address, or a group's id. */
  controlId: string;
  unitIndex: number;
}

declare module '../../../core/routes' {
  interface RouteParams {
    RhythmNew: RhythmNewParams;
  }
}

/** How a lamp, or a group of them, changes its light through the day. */
export class RhythmNew extends SettingScreen<Rhythm, RhythmNewParams> {
  readonly target: RhythmTarget = this.params.isGroup
    ? { isGroup: true, controlId: Number(this.params.controlId), index: 0 }
    : { isGroup: false, controlId: this.params.controlId, index: this.params.unitIndex };
  readonly loopTest = new LoopTest(this, this.target);
  /** Asks whether to leave without saving. */
  readonly isLeaving = observable(false);
  private readonly preview = new Preview(this.target);
  private readonly sender = new RhythmSender(this.target);
  /** The rhythm of the lamps, apart from what is being tried on them here. */
  private kept?: Rhythm;
  private isTried = false;
  private readonly isSameMesh = sameMeshCheck();

  protected override mounted(): void {
    super.mounted();
    if (!hasPosition()) void this.followSun();
    this.followTarget();
  }

  /** Nodes without a time of their own follow the sun, once the home's position is known. */
  private async followSun(): Promise<void> {
    if (await knowPosition()) await this.readAgain();
  }

  /** Another phone may set a new rhythm, which is then the one to restore. Lamps report that, and groups have a record of it. */
  private followTarget(): void {
    const { target } = this;
    const readSoon = () => this.isPending('ownAnswers') || this.after('setElsewhere', SETTLED_MS, () => void this.readAgain());
    if (target.isGroup) return this.on('home_group', readSoon);
    const hear = (reply: BridgeEvents['onDynamicStatus'] | BridgeEvents['onAstroRegStatus']) => {
      if (reply.status === ANSWER_ACCEPTED && speaksFor(target.index, reply.unitIndex) && senderAddress(reply) === target.controlId) readSoon();
    };
    this.addCleanup(QxBleApi.on('onDynamicStatus', hear));
    this.addCleanup(QxBleApi.on('onAstroRegStatus', hear));
  }

  /** Reads the rhythm again. The user's changes are kept. */
  private async readAgain(): Promise<void> {
    const { kept } = this;
    const told = kept && (await readRhythm(this.target));
    // Meanwhile this page may have sent the lamp another rhythm.
    if (!told || this.kept !== kept || this.isPending('ownAnswers')) return;
    const { isOn, nodes } = this.state.value!;
    this.kept = told;
    this.setState({ value: { isOn: isOn === kept.isOn ? told.isOn : isOn, nodes: nodes === kept.nodes ? told.nodes : nodes } });
  }

  /** For some seconds, what the lamp accepts was sent from here. */
  private expectAnswers(): void {
    this.isTried = true;
    this.after('ownAnswers', OWN_ANSWERS_MS, () => {});
  }

  protected async read(): Promise<Rhythm | undefined> {
    this.kept = await readRhythm(this.target);
    return this.kept;
  }

  protected async write(rhythm: Rhythm): Promise<boolean | undefined> {
    if (isDemo()) return true;
    const sunTimes = await readSunTimes();
    if (!sunTimes || !this.isMounted) return undefined;
    this.expectAnswers();
    return (await this.sender.give(rhythm, sunTimes)) && this.isSameMesh();
  }

  protected override accepted(rhythm: Rhythm): void {
    const { target } = this;
    this.kept = rhythm;
    this.isTried = false;
    if (isDemo()) changeDemoHome([target], { rhythmData: [...rhythm.nodes], isRhythmOpen: rhythm.isOn });
    else if (target.isGroup) recordGroups(rhythm, [target.controlId]);
    else recordLights(rhythm, unitsAt(target.controlId, target.index).map(({ controlId: bdAddr, index: unit }) => ({ bdAddr, unit })));
  }

  /** The page stays open, as the rhythm can now be given to others. */
  protected override saved = (): void => {};

  giveToOthers(): void {
    const { isOn: isCircle, nodes: data } = this.kept!;
    const [sunRiseTime1, sunSetTime1, sunRiseTime2, sunSetTime2, sunRiseTime3, sunSetTime3] = sunTimesOfYear();
    this.setState({ isSaved: false });
    this.navigation.navigate('RhythmSyncDevices', {
      isCircle, data, astroList: astroPoints(data), sunRiseTime1, sunSetTime1, sunRiseTime2, sunSetTime2, sunRiseTime3, sunSetTime3,
    });
  }

  move(key: number, minute: number): void {
    this.change({ nodes: moveNode(this.state.value!.nodes, key, minute) });
  }

  light(key: number, light: Light): void {
    this.change({ nodes: lightNode(this.state.value!.nodes, key, light) });
  }

  /** Previews the light on the lamps. */
  show(light: Light, part: 'level' | 'temperature', gesture: 0 | 1): void {
    this.isTried = true;
    this.preview.show(light, part, gesture);
  }

  async test(): Promise<void> {
    const { loopTest, state: { value } } = this;
    const isRunning = () => loopTest.progress.get() !== undefined;
    if (!value || isRunning() || !MeshUtil.authorityAdminOrUser() || !this.requireReachable()) return;
    const sunTimes = await readSunTimes();
    if (!sunTimes || !this.isMounted || isRunning()) return;
    this.expectAnswers();
    this.preview.begin();
    this.sender.send({ ...value, isOn: true }, sunTimes);
    loopTest.start();
  }

  override onBack(): boolean {
    const hasChanged = JSON.stringify(this.state.value) !== JSON.stringify(this.kept);
    this.isLeaving.set(hasChanged);
    return hasChanged;
  }

  leave(): void {
    this.setState({ value: this.kept });
    this.navigation.goBack();
  }

  /** Restores the lamps, unless they are just getting the new rhythm. Another home may have a group with the same number. */
  protected override unmounted(): void {
    const { kept, state: { isSaving, value } } = this;
    if (!this.isSameMesh()) return;
    this.loopTest.end();
    this.preview.end(isSaving ? value : kept);
    if (this.isTried && !isSaving && kept && hasPosition()) this.sender.send(kept, sunTimesOfYear());
  }
}
