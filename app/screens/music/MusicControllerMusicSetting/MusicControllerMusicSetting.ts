import { writeTrackNumber } from '../../../commands/musicScenes';
import { Screen } from '../../../core/Screen';
import { cachedCloudUnits } from '../../../home/data/cloudUnits';
import { ServerUtil } from '../../../home/data/ServerUtil';
import { trackNames } from '../../../home/data/trackNames';
import { ask } from '../../../mesh/control/ask';
import { senderAddress } from '../../../mesh/control/sender';
import { controllerTracks, trackScenes } from '../../../mesh/frames/music';
import { LiveSettings } from '../../LiveSettings';

interface Params {
  btAddr: string;
  pid: number;
  cid: number;
}

declare module '../../../core/routes' {
  interface RouteParams {
    MusicControllerMusicSetting: Params;
  }
}

interface State {
  names: Readonly<Record<number, string>>;
}

interface Tracks {
  count: number;
  /** The controller's own track numbers. */
  tracks: readonly number[];
}

/** The pieces of music on a controller, each with scenes of its own. */
export class MusicControllerMusicSetting extends Screen<State, Params> {
  state: State = { names: {} };
  private readonly btAddr = this.params.btAddr;
  readonly settings = new LiveSettings<{ list: Tracks }>(this, this.btAddr, {
    list: {
      read: async () => {
        const reported = await ask(this.btAddr, controllerTracks);
        return reported && { count: reported.tracks.length, tracks: reported.tracks.map(({ track }) => track) };
      },
      write: ({ count }) => writeTrackNumber(this.btAddr, count),
    },
  });

  protected override mounted(): void {
    this.closeWithDevice(this.params.btAddr);
    this.on('home_device_unit_group', () => this.readNames());
    // After a change to the number of tracks, also by another phone, only the controller knows which tracks exist.
    this.on('music_controller_info', reply => {
      if (senderAddress(reply) === this.btAddr && trackScenes.verdict(reply.data)) this.settings.load();
    });
    if (!cachedCloudUnits()) void ServerUtil.loadHomeUnits();
    this.settings.load();
  }

  /** A track may have been named on its own page. */
  protected override focused(): void {
    this.readNames();
  }

  private readNames(): void {
    this.setState({ names: trackNames(this.btAddr) });
  }

  open(track: number): void {
    const { btAddr, pid, cid } = this.params;
    this.navigation.navigate('MusicControllerSettingScene', { btAddr, pid, cid, name: this.state.names[track] ?? '', musicIndex: track });
  }
}
