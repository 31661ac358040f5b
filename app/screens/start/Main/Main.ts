import { AppGlobals } from '../../../core/AppGlobals';
import { events } from '../../../core/events';
import { applyLanguage } from '../../../core/language';
import { mainFrame, MainTab } from '../../../core/mainFrame';
import type { RouteName } from '../../../core/routes';
import { loadAhead } from '../../../core/RouteView';
import { Screen } from '../../../core/Screen';

/** In the order of `MainTab`. Icons are given as unselected and selected. */
const tabs = [
  { title: 'bottom1', page: 'Page1', icons: ['TAB_NOR1', 'TAB_PRE1'] },
  { title: 'bottom2', page: 'Page2', icons: ['TAB_NOR2', 'TAB_PRE2'], shownBy: 'IS_LIGHT_TAB_SHOW' },
  { title: 'bottom3', page: 'Page3', icons: ['TAB_NOR3', 'TAB_PRE3'], shownBy: 'IS_CURTAIN_TAB_SHOW' },
  { title: 'bottom4', page: 'Page4', icons: ['TAB_NOR4', 'TAB_PRE4'], shownBy: 'IS_SENSOR_TAB_SHOW' },
  { title: 'bottom5', page: 'Page5', icons: ['TAB_NOR5', 'TAB_PRE5'], otaIcons: ['TAB_NOR5_OTA', 'TAB_PRE5_OTA'] },
] as const;

/** By then the home tab has been rendered. */
const LOAD_AHEAD_MS = 1000;
/** By then its lamps have reported. */
const DRAW_AHEAD_MS = 1000;

interface MainState {
  selectedTab: string;
  /** Pages that have been opened, and the lights tab even before that. They stay mounted behind the others. */
  opened: readonly RouteName[];
  language: number;
  /** A firmware update waits; "Mine" wears a badge. */
  isOta: boolean;
}

/** The main frame: up to five tabs with a page each. */
export class Main extends Screen<MainState, { tag?: string }> {
  state: MainState = { selectedTab: 'page1', opened: ['Page1'], language: 0, isOta: false };

  protected override mounted(): void {
    Object.assign(mainFrame, { tab: MainTab.HOME, isAllChosen: false });
    this.on('setLanguage', language => {
      applyLanguage(language);
      this.setState({ language });
    });
    this.on('is_ota', isOta => this.setState({ isOta }));
    // Loaded in advance, as a page must receive events that are sent right after it is opened, such as a load fault.
    this.after('otherTabs', LOAD_AHEAD_MS, () => {
      tabs.forEach(({ page }) => void loadAhead(page));
      this.after('otherTabs', DRAW_AHEAD_MS, () => this.visibleTabs().some(({ number }) => number === MainTab.LIGHTS) && this.draw('Page2'));
    });
    // The number may be a string. It is passed on even if no tab has it.
    this.on('tab', tab => {
      this.select(Number(tab));
      events.emit('custom_tab_bar', tab);
    });
  }

  /** The visible tabs. Downloaded themes always show all of them. */
  visibleTabs() {
    return tabs.flatMap((tab, index) => {
      const isShown = !('shownBy' in tab) || !AppGlobals.IS_THEME_IMAGE_LOCAL || AppGlobals[tab.shownBy];
      const isSelected = this.state.selectedTab === `page${index + 1}`;
      const icons = this.state.isOta && 'otaIcons' in tab ? tab.otaIcons : tab.icons;
      return isShown ? [{ number: index + 1, title: tab.title, icon: icons[isSelected ? 1 : 0], isSelected }] : [];
    });
  }

  /** Pages receive the event before they come to the front. */
  press(tab: number): void {
    events.emit('custom_tab_bar', tab);
    this.select(tab);
  }

  private select(tab: number): void {
    const page = tabs[tab - 1]?.page;
    if (!page) return;
    mainFrame.tab = tab;
    this.setState({ selectedTab: `page${tab}` });
    this.draw(page);
  }

  private draw(page: RouteName): void {
    const { opened } = this.state;
    if (!opened.includes(page)) this.setState({ opened: [...opened, page] });
  }

  /** Removes a page that could not be loaded or rendered. It is tried again when it is next opened. */
  close(page: RouteName): void {
    this.setState({ opened: this.state.opened.filter(other => other !== page) });
    if (this.state.selectedTab === page.toLowerCase()) this.press(1);
  }
}
