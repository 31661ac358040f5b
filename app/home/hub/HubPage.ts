import type { Screen } from '../../core/Screen';
import type { HomeNetItem, QuickOperationItem, SceneTile } from '../../core/types/home';
import type { UnitView } from '../../core/types/mesh';

/**
 * Where the home page and its hub meet. The page makes one `HomeHub` with itself, calls `listen()` when
 * it is mounted, and draws the state that the hub writes. Listeners and timers of the hub end with it.
 */

/** The page shows one dialog at a time. */
export type HomeDialog =
  /** The picker of homes and networks. */
  | 'homes'
  | 'deleteQuick'
  | 'joinFailed'
  | 'noPermission'
  | 'invitation'
  /** The account has no home yet. */
  | 'noHome'
  | 'newScene'
  /** Progress of a batch configuration. Only its end closes it. */
  | 'batch'
  | 'help'
  /** The home still belongs to its installer, and then the form that hands it over. */
  | 'transferOffer'
  | 'transfer'
  | 'loadFault'
  /** "Connect to ..."; closes itself after 10 s. */
  | 'connecting'
  /** How many devices have answered the first ping. */
  | 'dataSync'
  /** Asked once of everybody who is no provider; until it is answered no other dialog opens. */
  | 'personalVersion';

/** What the hub writes into the page's state. */
export interface HubState {
  /** Title: the home's name, or "No network". */
  useName: string;
  netName: string;
  isJoinMesh: boolean;
  /** Joined by the phone's own Bluetooth, not through a gateway or the cloud. */
  isConnectByBt: boolean;
  /** Rows of the dialog `homes`. */
  data: HomeNetItem[];
  sceneData: SceneTile[];
  quickData: QuickOperationItem[];

  /** For the dialog `invitation`. */
  inviteUid: string;
  inviteTips: string;
  /** What the home was called that somebody else has taken the person out of, or deleted, until they have read so. */
  lostHome: string;
  /** For `batch`: devices that have their room, of all. */
  configNum: number;
  allConfigNum: number;
  /** For `loadFault`. */
  hardName: string;
  hardRoomId: number;
  hardRoomName: string;
}

/** The parts of every screen that the hub uses. */
type ScreenParts = Pick<Screen<object>, 'navigation' | 'isFocused' | 'isMounted' | 'on' | 'endWith' | 'after' | 'cancel' | 'isPending'>;

/** What following the mesh needs of a page, also of one without a hub. */
export interface MeshPage extends ScreenParts {
  readonly state: { readonly dialog?: string };
  /** Opens a dialog by the page's opening rule. Its data are in the state by then. */
  showModal(dialog: HomeDialog): void;
  /** Closes the dialog by the closing rule; nothing happens without one. */
  onRequestClose(): void;
}

/** What the hub needs of the home page. */
export interface HubPage extends MeshPage {
  readonly params: { tag?: string };
  readonly state: Readonly<HubState> & {
    /** The dialog on screen. */
    readonly dialog?: HomeDialog;
    /** Where new devices are reported to stand. Empty until the position was read. */
    readonly place: string;
  };
  setState(change: Partial<HubState>): void;

  /** The home tab is in front and no screen that it opened covers it. The hub sets it at every change of tab. */
  isInFront: boolean;

  /** Closes the dialog `batch`, which nothing else does. */
  onRequestCloseAddAll(): void;

  /** Ask for the tiles anew; they come as `quick_data` and `scene_data`. The first does nothing while the tab is not in front. */
  showShortcuts(units?: UnitView[]): void;
  showScenes(): void;
  /** Reads the phone's position into the state. */
  geolocationInit(): void;
}
