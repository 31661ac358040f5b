import { CommonActions, StackActions, useNavigation, useRoute, type NavigationProp, type ParamListBase } from '@react-navigation/native';
import { createContext, memo, useEffect, useEffectEvent, useState, useSyncExternalStore, type ComponentType } from 'react';
import { AppGlobals } from './AppGlobals';
import { events, type AppEvents, type EventName } from './events';
import { toastShort } from './feedback';
import { MessageCatalog } from './MessageCatalog';
import { openAcrossHomes, type ParamsOf, type RouteName } from './routes';
import { Timers } from './Timers';

type Opened<Name extends RouteName> = undefined extends ParamsOf<Name> ? [route: Name, params?: ParamsOf<Name>] : [route: Name, params: ParamsOf<Name>];

export interface Navigator {
  /** Opens the screen, or goes back to it with the new parameters if it is below this one. Does nothing if it is already open above. */
  navigate<Name extends RouteName>(...opened: Opened<Name>): void;
  /** Opens another instance of the screen, even if there is one below. Does nothing if the screen in front is of this kind. */
  push<Name extends RouteName>(...opened: Opened<Name>): void;
  goBack(): void;
  /** Closes `count` screens, this one first. */
  pop(count: number): void;
  popToTop(): void;
}

/**
 * State and logic of one screen, without its view. Listeners and timers belong to the screen and end with it.
 * Tests create one with `new`, call `mount` and use its methods.
 */
export abstract class Screen<State extends object, Params extends object = object> {
  abstract state: State;

  private readonly watchers = new Set<() => void>();
  private readonly endings: (() => void)[] = [];
  private readonly timers = new Timers();
  private isOver = false;
  private isDeleted = false;
  isMounted = false;
  /** In front: no other screen covers it. */
  isFocused = false;

  constructor(
    public params: Params,
    readonly navigation: Navigator,
  ) {}

  /** The screen was opened. It may have been rendered before that, so everything it does starts here. */
  protected mounted(): void {}
  /** The screen was opened again while others covered it; `params` are the new ones. */
  protected reopened(): void {}
  /** The screen came to the front: after opening, and whenever one above it closed. */
  protected focused(): void {}
  /** Another screen covers it, or it closes. */
  protected blurred(): void {}
  /** The screen closes and restores what it had changed outside itself. */
  protected unmounted(): void {}

  /** The phone's back key. True when the screen has dealt with it. */
  onBack(): boolean {
    return false;
  }

  /** Values that the state already has cause no render. */
  setState(change: Partial<State>): void {
    const names = Object.keys(change) as (keyof State)[];
    if (names.every(name => change[name] === this.state[name])) return;
    this.state = { ...this.state, ...change };
    for (const watcher of [...this.watchers]) watcher();
  }

  on<Name extends EventName>(name: Name, handler: (payload: AppEvents[Name]) => void): void {
    this.addCleanup(events.on(name, handler));
  }

  /** Registers a clean-up for the end of the screen. Runs it at once if the screen has already closed, as after a late response. */
  addCleanup(ending: () => void): void {
    if (this.isOver) ending();
    else this.endings.push(ending);
  }

  /** Arming a slot again replaces the step that waits in it. A closed screen arms none. */
  after(slot: string, delayMs: number, step: () => void): void {
    if (!this.isOver) this.timers.after(slot, delayMs, step);
  }

  cancel(slot: string): void {
    this.timers.cancel(slot);
  }

  isPending(slot: string): boolean {
    return this.timers.isPending(slot);
  }

  readonly watch = (watcher: () => void): (() => void) => {
    this.watchers.add(watcher);
    return () => void this.watchers.delete(watcher);
  };

  mount(closesWithHome = false): void {
    this.isOver = false;
    this.isMounted = true;
    const home = AppGlobals.UUID;
    // Closes without the question that "back" may ask: in another home the same ids belong to other things.
    if (closesWithHome) this.on('create', () => void (AppGlobals.UUID === home || this.navigation.pop(1)));
    this.mounted();
  }

  reopen(params: Params): void {
    this.params = params;
    this.reopened();
  }

  focus(): void {
    this.isFocused = true;
    if (this.isDeleted) this.closeDeleted();
    else this.focused();
  }

  /** Closes the page with a message, as someone else has deleted its subject. If another page covers it, it closes after that one. */
  closeAsDeleted(): void {
    if (this.isDeleted) return;
    this.isDeleted = true;
    if (this.isFocused) this.closeDeleted();
  }

  /** Closes a page about one device when that device is deleted. */
  closeWithDevice(btAddr: string | number): void {
    this.on('delete_device', address => address === btAddr && this.closeAsDeleted());
  }

  /** Closes without the question that "back" may ask, as there is nothing left to save. */
  private closeDeleted(): void {
    toastShort(MessageCatalog.t('deleted_elsewhere'));
    this.navigation.pop(1);
  }

  blur(): void {
    this.isFocused = false;
    this.blurred();
  }

  unmount(): void {
    this.isOver = true;
    this.isMounted = false;
    this.unmounted();
    for (const end of this.endings.splice(0)) end();
    this.timers.end();
  }
}

/** Re-renders the component whenever the screen's state changes. */
export function useScreenState<State extends object>(target: Screen<State>): State {
  return useSyncExternalStore(target.watch, () => target.state, () => target.state);
}

export interface ViewProps<Subject extends { state: object }> {
  screen: Subject;
  state: Subject['state'];
}

type StackNavigation = NavigationProp<ParamListBase>;

/** Closes this very screen, not the one in front: a late response may arrive while it already slides out or another one covers it. */
function ownNavigator(place: { current: StackNavigation }, key: string): Navigator {
  // Without a target, the stack would close the screen in front.
  const close = (action: object) => place.current.dispatch(({ key: stack }) => ({ ...action, target: stack }) as CommonActions.Action);
  return {
    navigate: (route, params?) => {
      const { routes, index } = place.current.getState();
      // A second tap on the list, before the new page covers it, would replace that page's parameters.
      const hasOpened = routes[index].name === route && routes.slice(0, index).some(below => below.key === key);
      if (!hasOpened) place.current.dispatch(CommonActions.navigate(route, params));
    },
    push: (route, params?) => {
      const { routes, index } = place.current.getState();
      // Ignores the second tap of a double tap.
      if (routes[index].name !== route) place.current.dispatch(StackActions.push(route, params));
    },
    goBack: () => close(CommonActions.goBack()),
    pop: count => close(StackActions.pop(count)),
    popToTop: () => place.current.dispatch(StackActions.popToTop()),
  };
}

/** Closes the screen that a component is rendered in. */
export const Close = createContext(() => {});

const watchLanguage = (watcher: () => void) => events.on('setLanguage', watcher);
const language = () => MessageCatalog.locale;

/** Returns the component of a route, which creates the screen, connects it to the navigation and renders its view. */
export function screen<Params extends object, Subject extends Screen<object, Params>>(
  Subject: new (params: Params, navigation: Navigator) => Subject,
  View: ComponentType<ViewProps<Subject>>,
): ComponentType {
  // Memoised: only a new state or language renders the page again, not navigation or a change of tab.
  const Drawn = memo(View as ComponentType<ViewProps<Subject> & { locale: string }>);
  return function ScreenRoute() {
    const navigation = useNavigation<StackNavigation>();
    const route = useRoute();
    const [place] = useState(() => ({ current: navigation }));
    const [subject] = useState(() => new Subject((route.params ?? {}) as Params, ownNavigator(place, route.key)));
    const state = useScreenState(subject);
    const locale = useSyncExternalStore(watchLanguage, language, language);

    const open = useEffectEvent(() => {
      // A preloaded screen had no place in the stack yet, and not the parameters that it is opened with.
      place.current = navigation;
      subject.params = (route.params ?? {}) as Params;
      subject.mount(!openAcrossHomes.includes(route.name));
      if (navigation.isFocused()) subject.focus();
    });

    useEffect(() => {
      const isOpen = () => navigation.getState().routes.some(({ key }) => key === route.key);
      if (!isOpen()) return;
      open();
      const close = () => {
        if (subject.isFocused) subject.blur();
        if (subject.isMounted) subject.unmount();
      };
      const endings = [
        navigation.addListener('focus', () => subject.isFocused || subject.focus()),
        // Closes at the start of the slide: the screen below can be used already, and needs what this one returns.
        navigation.addListener('blur', () => (isOpen() ? subject.blur() : close())),
        // Only "back" asks the screen first, be it the phone's key or the arrow.
        navigation.addListener('beforeRemove', event => {
          const kind = event.data.action.type;
          if (kind === 'GO_BACK' && subject.onBack()) event.preventDefault();
        }),
      ];
      return () => {
        for (const end of endings) end();
        close();
      };
    }, [subject, navigation, route.key]);

    useEffect(() => {
      const params = route.params as Params | undefined;
      if (params && params !== subject.params) subject.reopen(params);
    }, [subject, route.params]);

    return <Close value={subject.navigation.goBack}><Drawn screen={subject} state={state} locale={locale} /></Close>;
  };
}
