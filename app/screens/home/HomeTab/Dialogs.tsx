import { ActivityIndicator, StyleSheet } from 'react-native';
import { ActionSheet } from '../../../components/ActionSheet';
import { Dialog, type DialogButton } from '../../../components/Dialog';
import { HelpDialog } from '../../../components/HelpDialog';
import { LoadFaultDialog } from '../../../components/LoadFaultDialog';
import { theme } from '../../../components/look';
import { PlacePicker } from '../../../components/PlacePicker';
import { ProgressBar } from '../../../components/ProgressBar';
import { Text } from '../../../components/Text';
import { AppGlobals } from '../../../core/AppGlobals';
import { MessageCatalog } from '../../../core/MessageCatalog';
import { useObservable } from '../../../core/observable';
import type { HomeHub } from '../../../home/hub/HomeHub';
import { awaitsPersonalVersion } from '../../../home/transports/opening';
import { isIos } from '../../../platform/os';
import { HandOverDialog } from '../../homes/HandOverDialog';
import type { HomeTab, HomeTabState } from './HomeTab';

interface Props {
  page: HomeTab;
  state: HomeTabState;
}

const MESH_SEARCHES = 2;

/** The tab's dialogs, one at a time. */
export function Dialogs({ page, state }: Props) {
  const t = MessageCatalog.t;
  const { answers } = page;
  const close = () => page.onRequestClose();
  const closeButton: DialogButton = { name: t('close'), onPress: close };
  // The user reads it before they can touch the lamps of another home, which may open behind it.
  if (state.lostHome && !awaitsPersonalVersion()) {
    const read = () => page.setState({ lostHome: '' });
    return <Dialog title={state.lostHome} message={t('home_lost')} onClose={read} buttons={[{ name: t('close'), onPress: read }]} />;
  }
  switch (state.dialog) {
    case 'homes':
      return <Homes page={page} state={state} />;
    case 'deleteQuick':
      return <Dialog title={page.tiles.toDelete?.name} message={t('modal_txt1')} isWarning onClose={close} onConfirm={() => void answers.deleteQuick()} />;
    case 'joinFailed':
      return state.meshStatus === MESH_SEARCHES
        ? <Dialog message={t('modal_txt4')} onClose={close} buttons={[{ name: t('modal_txt2'), onPress: close, kind: 'main' }]} />
        : <Dialog message={t('modal_txt5')} onClose={close} onConfirm={() => answers.joinAgain()} />;
    case 'noPermission':
      return (
        <Dialog message={t('authority_tips1')} onClose={close} buttons={[closeButton]}>
          <Text style={[styles.centred, { color: theme().text.prompt }]}>{t('authority_tips2')}</Text>
        </Dialog>
      );
    case 'invitation':
      return (
        <Dialog
          message={`${state.inviteTips}\n${t('invite_tips')}`}
          onClose={close}
          buttons={[
            { name: t('refuse'), onPress: () => void answers.invited('refuse') },
            { name: t('accept'), onPress: () => void answers.invited('accept'), kind: 'main' },
          ]}
        />
      );
    case 'noHome':
      return <Dialog message={t('no_net_tips1')} onClose={close} buttons={[closeButton]} />;
    case 'newScene':
      return (
        <ActionSheet
          title={t('page1_txt4')}
          onClose={close}
          actions={[
            { name: t('scene_txt2'), onPress: () => void page.tiles.editScene('EditScene', { roomId: 0, router: 0 }) },
            { name: t('dynamic_scene'), onPress: () => void page.tiles.editScene('EditDynamicScene') },
          ]}
        />
      );
    case 'batch':
      return (
        <Dialog message={`${t('loading_tip5')} (${state.configNum}/${state.allConfigNum})`} buttons={[]}>
          <ActivityIndicator aria-hidden color={theme().text.prompt} />
        </Dialog>
      );
    case 'help':
      return <HelpDialog lines={helpLines} onClose={close} />;
    case 'transferOffer':
      return (
        <Dialog
          message={t('home_management_tips1').trimEnd()}
          onClose={close}
          buttons={[{ name: t('modal_txt3'), onPress: close }, { name: t('next_step'), onPress: () => page.showModal('transfer'), kind: 'main' }]}
        />
      );
    case 'transfer':
      return <HandOverDialog onClose={close} onConfirm={(name, account) => void answers.transferHome(name, account)} />;
    case 'loadFault':
      return <LoadFaultDialog roomName={state.hardRoomName} deviceName={state.hardName} onClose={close} onConfirm={() => answers.followFault()} />;
    case 'connecting':
      return (
        <Dialog message={`${t('connect_to')} ${AppGlobals.USING_HOME_NAME}`} onClose={close} buttons={[]}>
          <ActivityIndicator aria-hidden size="large" color={theme().text.prompt} />
        </Dialog>
      );
    case 'dataSync':
      return <DataSync ping={page.hub.ping} />;
    case 'personalVersion':
      return (
        <Dialog
          title={t('app_lumeno_tips1')}
          message={t('app_lumeno_tips2').trimEnd()}
          onClose={close}
          buttons={[
            { name: t('modal_txt3'), onPress: () => answers.keepThisVersion() },
            ...(isIos ? [{ name: t('app_lumeno_tips3'), onPress: () => void answers.openPersonalVersion(), kind: 'main' as const }] : []),
          ]}
        />
      );
    default:
      return null;
  }
}

/** The homes, with the networks of the current one indented. */
function Homes({ page, state }: Props) {
  return (
    <PlacePicker
      places={state.data.map(row => ({
        key: `${row.uuid} ${row.netId} ${row.isHome}`,
        name: row.isHome ? row.name : row.netName,
        isCurrent: page.homes.isCurrent(row),
        isPart: !row.isHome,
        onPress: () => page.homes.choose(row),
      }))}
      manage={{ name: MessageCatalog.t('home_management'), onPress: () => page.homes.manage() }}
      onClose={() => page.onRequestClose()}
    />
  );
}

function DataSync({ ping }: { ping: HomeHub['ping'] }) {
  return (
    <Dialog title={MessageCatalog.t('loading_tip2')} closesOutside onClose={() => ping.endProgress()} buttons={[]}>
      <PingBar progress={ping.progress} />
    </Dialog>
  );
}

function PingBar({ progress }: Pick<HomeHub['ping'], 'progress'>) {
  const { pingNum, pingProgress } = useObservable(progress);
  return <ProgressBar name={MessageCatalog.t('loading_tip2')} share={pingProgress} text={`${Math.max(pingNum, 0)}/${AppGlobals.ALL_DEVICES_NUM}`} />;
}

const helpLines = ['page1_tips1', 'page1_tips2', 'page1_tips4', 'page1_tips5', 'page1_tips6', 'page1_tips7', 'page1_tips8'] as const;

const styles = StyleSheet.create({
  centred: { textAlign: 'center' },
});
