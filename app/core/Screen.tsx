import { CommonActions, StackActions, useNavigation, useRoute, type NavigationProp, type ParamListBase } from '@react-navigation/native';
import { createContext, memo, useEffect, useEffectEvent, useState, useSyncExternalStore, type ComponentType } from 'react';
import { AppGlobals } from './AppGlobals';
import { events, type AppEvents, type EventName } from './events';
import { toastShort } from './feedback';
import { MessageCatalog } from './MessageCatalog';
import { homeless, type ParamsOf, type RouteName } from './routes';
import { Timers } from './Timers';

type Opened<Name extends RouteName> = undefined extends ParamsOf<Name> ? [route: Name, params?: ParamsOf<Name>] : [route: Name, params: ParamsOf<Name>];

export interface Navigator {
  /** Opens the screen, or goes back to it with the new parameters when it lies below. One that lies above this screen stays as it is. */
  navigate<Name extends RouteName>(...opened: Opened<Name>): void;
  /** Opens the screen once more, wherever it lies below. One that is in front already stays alone. */
  push<Name extends RouteName>(...opened: Opened<Name>): void;
  goBack(): void;
  /** Closes so many screens, this one first. */
  pop(count: number): void;
  popToTop(): void;
}

/**
 * State and steps of one screen, without drawing. Listeners and timers belong to the screen and end
 * with it. Tests make one with `new`, call `mount` and drive it.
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

  /** The screen opened. It may have been drawn before; what it does begins here. */
  protected mounted(): void {}
  /** It was opened again while it lay below others; `params` are the new ones. */
  protected reopened(): void {}
  /** The screen came to the front: after opening, and whenever one above it closed. */
  protected focused(): void {}
  /** Another screen covers it, or it closes. */
  protected blurred(): void {}
  /** The screen closes. Puts back what it had switched. */
  protected unmounted(): void {}

  /** The phone's back key. True when the screen has dealt with it. */
  onBack(): boolean {
    return false;
  }

  /** What it says already draws nothing. */
  setState(change: Partial<State>): void {
    const names = Object.keys(change) as (keyof State)[];
    if (names.every(name => change[name] === this.state[name])) return;
    this.state = { ...this.state, ...change };
    for (const watcher of [...this.watchers]) watcher();
  }

  on<Name extends EventName>(name: Name, handler: (payload: AppEvents[Name]) => void): void {
    this.endWith(events.on(name, handler));
  }

  /** Anything else that ends with the screen; at once when an answer came after its end. */
  endWith(ending: () => void): void {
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
    // Without asking whether to leave, as "back" does: another home's things have the same numbers.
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

  /** Somebody else has deleted what the page is about: it closes, or as soon as the page above it has closed, and the person reads why. */
  leaveDeleted(): void {
    if (this.isDeleted) return;
    this.isDeleted = true;
    if (this.isFocused) this.closeDeleted();
  }

  /** For a page about one device. */
  closeWithDevice(btAddr: string | number): void {
    this.on('delete_device', address => address === btAddr && this.leaveDeleted());
  }

  /** Without asking whether to leave, as "back" does: there is nothing left to stay for. */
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

/** Redraws the component whenever the screen's state changes. */
export function useScreenState<State extends object>(target: Screen<State>): State {
  return useSyncExternalStore(target.watch, () => target.state, () => target.state);
}

export interface ViewProps<Subject extends { state: object }> {
  screen: Subject;
  state: Subject['state'];
}

type Place = NavigationProp<ParamListBase>;

/** Closes this very screen, not the one in front: a late answer may come while it slides out already, or lies below another. */
function ownNavigator(place: { current: Place }, key: string): Navigator {
  const close = (action: object) => place.current.dispatch(({ key }) => ({ ...action, target: key }) as CommonActions.Action);
  return {
    navigate: (route, params?) => {
      const { routes, index } = place.current.getState();
      // A tap on the next row, before the page has covered it, would give that page another subject.
      const hasOpened = routes[index].name === route && routes.slice(0, index).some(below => below.key === key);
      if (!hasOpened) place.current.dispatch(CommonActions.navigate(route, params));
    },
    push: (route, params?) => {
      const { routes, index } = place.current.getState();
      // The second tap of a double one has nothing to open any more.
      if (routes[index].name !== route) place.current.dispatch(StackActions.push(route, params));
    },
    goBack: () => close(CommonActions.goBack()),
    pop: count => close(StackActions.pop(count)),
    popToTop: () => place.current.dispatch(StackActions.popToTop()),
  };
}

/** Closes the screen that is drawn. */
export const Close = createContext(() => {});

const watchLanguage = (watcher: () => void) => events.on('setLanguage', watcher);
const language = () => MessageCatalog.locale;

/** The component of a route: makes the screen, ties it to the stack, and draws its view. */
export function screen<Params extends object, Subject extends Screen<object, Params>>(
  Subject: new (params: Params, navigation: Navigator) => Subject,
  View: ComponentType<ViewProps<Subject>>,
): ComponentType {
  // Only a new state or language is a reason to draw the page anew: not a move in the stack, nor a change of tab.
  const Drawn = memo(View as ComponentType<ViewProps<Subject> & { locale: string }>);
  return function ScreenRoute() {
    const navigation = useNavigation<Place>();
    const route = useRoute();
    const [place] = useState(() => ({ current: navigation }));
    const [subject] = useState(() => new Subject((route.params ?? {}) as Params, ownNavigator(place, route.key)));
    const state = useScreenState(subject);
    const locale = useSyncExternalStore(watchLanguage, language, language);

    const open = useEffectEvent(() => {
      // Drawn ahead, it had neither a place in the stack nor the parameters that it is opened with.
      place.current = navigation;
      subject.params = (route.params ?? {}) as Params;
      subject.mount(!homeless.includes(route.name));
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
        // While it still slides out, the screen below can be touched already, and has to know what it hands back.
        navigation.addListener('blur', () => (isOpen() ? subject.blur() : close())),
        // The phone's back key and every other way out ask the screen first.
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
