import type { IconName } from '../../../components/Icon';
import { AppGlobals } from '../../../core/AppGlobals';
import { isDemo, isVisitor } from '../../../core/conditions';
import type { MessageKey } from '../../../core/MessageCatalog';
import type { MineTab, MineTabState } from './MineTab';

interface Entry {
  title: MessageKey;
  icon: IconName;
  onPress: () => void;
  /** Something new waits there. */
  hasNews?: boolean;
  news?: MessageKey;
}

/** The page's menu, block by block. */
export function entriesOf(page: MineTab, { isOta, isUpdateApk }: MineTabState): Entry[][] {
  const isLocal = AppGlobals.IS_THEME_IMAGE_LOCAL;
  const management: Entry = { title: 'home_management', icon: 'IE_ICON_HOME', onPress: () => page.openHomes() };
  const automation: Entry = { title: 'auto_scene', icon: 'ME_ICON_ZDHCJ', onPress: () => page.openAutomation() };
  const about: Entry = { title: 'page5_txt3', icon: 'SET_ICON_ABOUT', hasNews: isUpdateApk && isLocal, onPress: () => page.open('AboutUs') };
  const help: Entry = { title: 'page5_txt4', icon: 'SET_ICON_HELP', onPress: () => page.open('Help', { callback: () => {} }) };
  const setting: Entry = { title: 'page5_txt6', icon: 'SET_ICON_SET', hasNews: isOta, news: 'new_version_update', onPress: () => page.open('AppSetting') };
  const localLogin: Entry = { title: 'local_login', icon: 'ME_ICON_USER1', onPress: () => page.setState({ dialog: 'localLogin' }) };
  const virtual: Entry = { title: 'vr_demo', icon: 'ME_ICON_XN', onPress: () => page.enterVirtualHome() };
  if (!isLocal) return [[management], [about, help], [setting], [localLogin], [automation], [virtual]];

  const platforms: Entry = { title: 'connect_other_platform', icon: 'ME_ICON_CONNECT', onPress: () => page.openPlatforms() };
  const hasPlatforms = !isDemo() && !isVisitor();
  const cloning: Entry = { title: 'project_cloning', icon: 'ICO_CLONE', onPress: () => page.open('ProjectManagement', { type: 'Page5', tag: 'Page5' }) };
  const auxiliary: Entry = { title: 'auxiliary_functions', icon: 'CG_LMD_ICON', onPress: () => page.open('AuxiliaryFunctions') };
  return [[management, ...(hasPlatforms ? [platforms] : []), automation, cloning], [about, help, setting], [localLogin, virtual], [auxiliary]];
}
