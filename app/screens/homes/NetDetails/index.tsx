import { useState } from 'react';
import { GroupService } from '../../../cloud/services/GroupService';
import { Button } from '../../../components/Button';
import { Icon } from '../../../components/Icon';
import { ListRow } from '../../../components/ListRow';
import { Page } from '../../../components/Page';
import { Section } from '../../../components/Section';
import { UNREAD } from '../../../components/SettingRows';
import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo, sameMeshCheck } from '../../../core/conditions';
import { ConfigStore } from '../../../core/ConfigStore';
import { events } from '../../../core/events';
import { toastShort, withProgress } from '../../../core/feedback';
import { refuse } from '../../../core/guards';
import { LoadingKind } from '../../../core/LoadingKind';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { Screen, screen, type ViewProps } from '../../../core/Screen';
import { RoomDataUtil } from '../../../home/lists/RoomDataUtil';
import { MeshUtil } from '../../../home/MeshUtil';
import { HomeMeshService } from '../../../home/transports/HomeMeshService';
import { QxBleApi } from '../../../mesh/QxBleApi';
import { isOnBluetooth, useTransport } from '../../../mesh/transport/transport';
import { askWhenReached } from '../../askWhenReached';
import { RemovalQuestions } from '../RemovalQuestions';

interface Params {
  name: string;
  netId: string | number;
  password: string;
  homeUid: string;
  /** Route of the page that opened this one, if it must close when the network is deleted. */
  key?: string;
}

declare module '../../../core/routes' {
  interface RouteParams {
    NetDetails: Params;
  }
}

interface State {
  /** Undefined until the server has answered. */
  rooms?: number;
  isAsking: boolean;
  isJoined: boolean;
}

/** One network of a home. The one that the phone is in itself can be removed here. */
export class NetDetails extends Screen<State, Params> {
  override state: State = { isAsking: false, isJoined: false };
  private isRemoving = false;

  protected override mounted(): void {
    this.addCleanup(QxBleApi.on('onMeshNameChanged', () => events.emit('loading', LoadingKind.NONE)));
    askWhenReached(this, () => this.setState({ isJoined: this.isJoined }));
    void this.countRooms();
  }

  /** The group of all lamps is no room. */
  private async countRooms(): Promise<void> {
    const { error, groups } = await GroupService.getGroupList({ homeUid: this.params.homeUid, groupType: AppGlobals.GROUP_TYPE_LIGHT });
    if (!error && groups) this.setState({ rooms: groups.filter(({ groupId }) => Number(groupId) !== 0).length });
  }

  private get isJoined(): boolean {
    return AppGlobals.JOIN_MESH === 1 && String(ConfigStore.getValue('using')) === String(this.params.netId);
  }

  get isRemovable(): boolean {
    return AppGlobals.IS_THEME_IMAGE_LOCAL && isOnBluetooth() && this.isJoined && !isDemo();
  }

  /** Removes the network while the phone can still reach its devices. */
  async remove(): Promise<void> {
    // While the questions were open, the user may have lost the permission, and the phone may have left the network.
    if (this.isRemoving || !MeshUtil.authorityAdminOrUser()) return;
    if (!this.isRemovable) return void refuse('toast4');
    const isSameMesh = sameMeshCheck();
    this.isRemoving = true;
    const { netId, key } = this.params;
    const { error } = await withProgress(HomeMeshService.deleteMesh(AppGlobals.UUID, String(netId)));
    this.isRemoving = false;
    if (error) return toastShort(error);
    events.emit('delete_net', netId);
    // The command goes to all devices in reach, so the phone must still be in the same network.
    if (isSameMesh()) MeshUtil.deleteNet(netId);
    void RoomDataUtil.loadAreas();
    this.setState({ isAsking: false });
    this.navigation.pop(key ? 2 : 1);
  }
}

function NetDetailsView({ screen: page, state: { rooms, isAsking, isJoined } }: ViewProps<NetDetails>) {
  const { t } = MessageCatalog;
  const { name, netId, password } = page.params;
  const [isShown, setIsShown] = useState(false);
  const isRemovable = useTransport(() => isJoined && page.isRemovable);
  return (
    <Page
      title={t('home_details_txt1')} scrolls
      foot={isRemovable && <Button kind="warn" title={t('delete_area')} onPress={() => page.setState({ isAsking: MeshUtil.authorityAdminOrUser() })} />}
    >
      <Section>
        <ListRow title={t('networkID')} value={String(netId)} />
        <ListRow title={t('add_home_txt2')} value={name} />
        <ListRow
          title={t('add_home_txt4')} value={isShown ? password : '••••'}
          mark={<Icon name={isShown ? 'DISPLAY_ICON' : 'SECRECY_ICON'} size={20} />} onPress={() => setIsShown(!isShown)}
        />
        <ListRow title={t('home_details_txt3')} value={rooms === undefined ? UNREAD : `${rooms}${t('home_details_txt4')}`} />
      </Section>
      {isAsking && <RemovalQuestions onClose={() => page.setState({ isAsking: false })} onConfirm={() => void page.remove()} />}
    </Page>
  );
}

export default screen(NetDetails, NetDetailsView);
