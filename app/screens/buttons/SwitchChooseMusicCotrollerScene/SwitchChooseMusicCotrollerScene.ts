import type { ParamsOf } from '../../../core/routes';
import { Screen } from '../../../core/Screen';
import { cachedCloudUnits } from '../../../home/data/cloudUnits';
import { ServerUtil } from '../../../home/data/ServerUtil';
import { trackNames } from '../../../home/data/trackNames';
import { ask } from '../../../mesh/control/ask';
import { controllerTracks } from '../../../mesh/frames/music';
import type { Music } from '../pickers';

interface State {
  /** Undefined until the controller has reported them. */
  tracks?: Music[];
  /** The ticked one's index; -1 for none. */
  ticked: number;
}

const RETRY_MS = 1000;

/** What a music controller plays at the touch of a key. */
export class SwitchChooseMusicCotrollerScene extends Screen<State, ParamsOf<'SwitchChooseMusicCotrollerScene'>> {
  state: State = { ticked: this.params.musicIndex };
  private readonly btAddr = String(this.params.item.controlId);
  private result: Music = { musicIndex: this.params.musicIndex, musicSceneName: this.params.musicSceneName };

  protected override mounted(): void {
    void this.load();
  }

  protected override unmounted(): void {
    this.params.callback(this.result);
  }

  private async load(): Promise<void> {
    const [told] = await Promise.all([ask(this.btAddr, controllerTracks), cachedCloudUnits() ?? ServerUtil.loadHomeUnits()]);
    if (!told) return this.after('reading', RETRY_MS, () => void this.load());
    const names = trackNames(this.btAddr);
    this.setState({ tracks: told.tracks.map(({ track }) => ({ musicIndex: track, musicSceneName: names[track] ?? '' })) });
  }

  tick(musicIndex: number): void {
    this.setState({ ticked: musicIndex === this.state.ticked ? -1 : musicIndex });
  }

  done(): void {
    const { tracks, ticked } = this.state;
    this.result = tracks!.find(({ musicIndex }) => musicIndex === ticked) ?? { musicIndex: -1, musicSceneName: '' };
    this.navigation.goBack();
  }
}
