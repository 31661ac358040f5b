import type { AirUnitView } from '../app/core/types/mesh';
import { pause, until } from './clock';
import type { App, Person } from './Person';
import type { SeededRandom } from './SeededRandom';

type Pages = { [Name in keyof App as App[Name] extends abstract new (...values: never) => unknown ? Name : never]: App[Name] };
/** A page, from the copy of the app that runs on a phone. */
export type Page<Name extends keyof Pages> = InstanceType<Pages[Name]>;

/** Longer than the answers of a device are lost on a random day. */
const SILENT_MS = 30_000;

/** Makes random choices on the front page, and on those that follow it, until it is back at the page that needs the choice. */
export async function chooses({ pages, read, app: { SceneDetails, SwitchChooseScene, TargetChoice, TargetValues, TimerDetails } }: Person, random: SeededRandom, most = 3): Promise<void> {
  for (let page = pages.top; ; page = pages.top) {
    let confirm: () => unknown;
    if (page instanceof TargetChoice) {
      const choice = page;
      await until(() => !!choice.state.rooms);
      if (random.once(2)) choice.setState({ tab: random.below(choice.kinds.length) });
      const rooms = choice.state.rooms!.filter(({ kind }) => kind === choice.kinds[choice.state.tab]);
      for (const row of random.some(rooms.flatMap(({ items }) => items), most)) choice.tickItem(row);
      const room = random.one(rooms.filter(({ isSingle }) => !isSingle));
      if (room && most > 1 && random.once(6)) choice.tickRoom(room);
      confirm = () => choice.confirm();
    } else if (page instanceof TargetValues) {
      const values = page;
      await until(() => !!values.state.targets);
      for (const target of values.state.targets!) {
        if ('level' in target) values.level(target, 50, 1);
        else if (values instanceof TimerDetails || values instanceof SceneDetails) {
          values.openAir(target as AirUnitView);
          pages.takeParams<{ callback(set: object): void }>('AirSetting').callback({ onOff: true, mode: 2, settingTemperature: 24, windSpeed: 2 });
        }
      }
      await pause(1000);
      confirm = () => values.done();
    } else if (page instanceof SwitchChooseScene) {
      const scenes = page;
      await until(() => !!scenes.state.rooms);
      scenes.choose(random.one(scenes.state.rooms!.flatMap(room => room.scenes))?.sceneId ?? -1);
      confirm = () => scenes.done();
    } else return;
    const said = read.length;
    // The page can't be left while it sends to lamps.
    await confirm();
    // A device whose answers were lost may have stored its part of the scene, which the server's record lacks. Users try again.
    for (const end = Date.now() + SILENT_MS; page instanceof SceneDetails && page.failed.get().length && Date.now() < end; await pause(1000)) await page.done();
    // The page closes, or shows why it doesn't.
    await until(() => pages.top !== page || read.length > said);
    if (pages.top === page) page.navigation.pop(1);
  }
}

/** Returns the messages that the user sees during `step`. */
export async function readDuring({ read }: Person, step: () => unknown): Promise<string[]> {
  const before = read.length;
  await step();
  return read.slice(before);
}

export const SUCCESS = 'Successful operation';
