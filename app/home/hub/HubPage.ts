import type { Screen } from '../../core/Screen';
import type { HomeNetItem, QuickOperationItem, SceneTile } from '../../core/types/home';
import type { UnitView } from '../../core/types/mesh';

/**
 * The interface between the home page and its hub. The page creates one `HomeHub`, calls `listen()` when it is mounted,
 * and renders the state that the hub writes. Listeners and timers of the hub end with the page.
 */

/** The page shows one dialog at a time. */
export type HomeDialog =
  /** The picker of homes and networks. */
  | 'homes'
  | 'deleteQuick'
  | 'joinFailed'
  | 'noPermission'
  | 'invitation'
  | 'noHome'
  | 'newScene'
  /** Progress of a batch configuration. Only its end closes it. */
  | 'batch'
  | 'help'
  /** Offers to transfer a home that still belongs to its installer; then the form for the transfer. */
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
  /** Name of a home that was deleted, or from which someone else has removed the user. Kept until the user has seen the notice. */
  lostHome: string;
  /** For `batch`: number of devices that are in their room, and of all devices. */
  configNum: number;
  allConfigNum: number;
  /** For `loadFault`. */
  hardName: string;
  hardRoomId: number;
  hardRoomName: string;
}

/** The parts of every screen that the hub uses. */
type ScreenParts = Pick<Screen<object>, 'navigation' | 'isFocused' | 'isMounted' | 'on' | 'addCleanup' | 'after' | 'cancel' | 'isPending'>;

/** The parts of a page that are needed to follow the mesh, with or without a hub. */
export interface MeshPage extends ScreenParts {
  readonly state: { readonly dialog?: string };
  /** Opens a dialog, unless the page blocks it. Its data must be in the state by then. */
  showModal(dialog: HomeDialog): void;
  /** Closes the open dialog, if there is one and the page allows it. */
  onRequestClose(): void;
}

/** What the hub needs of the home page. */
export interface HubPage extends MeshPage {
  readonly params: { tag?: string };
  readonly state: Readonly<HubState> & {
    readonly dialog?: HomeDialog;
    /** The location that is reported for new devices. Empty until the phone's position is known. */
    readonly place: string;
  };
  setState(change: Partial<HubState>): void;

  /** The home tab is in front and no screen that it opened covers it. The hub sets it at every change of tab. */
  isInFront: boolean;

  /** Closes the dialog `batch`, which nothing else does. */
  onRequestCloseAddAll(): void;

  /** Request the tiles again, which arrive as `quick_data` and `scene_data`. The first does nothing while the tab is not in front. */
  showShortcuts(units?: UnitView[]): void;
  showScenes(): void;
  /** Reads the phone's position into the state. */
  geolocationInit(): void;
}
