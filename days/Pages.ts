import type { Navigator, Screen } from '../app/core/Screen';

type AnyScreen = Screen<object>;
export type PageClass<Page = AnyScreen, Params = never> = new (params: Params, navigation: Navigator) => Page;

interface Opened {
  route: string;
  params: unknown;
  /** Missing if the test doesn't create the page, but makes the user's choice itself. */
  page?: AnyScreen;
}

/** The open pages of a phone, the last one in front. They run as in the app, but aren't rendered. */
export class Pages {
  private readonly stack: Opened[] = [];
  /** Pages that others open, by their routes. */
  known: Readonly<Record<string, PageClass>> = {};

  get top(): AnyScreen | undefined {
    return this.stack.findLast(({ page }) => page)?.page;
  }

  isOpen(page: AnyScreen): boolean {
    return this.stack.some(entry => entry.page === page);
  }

  open<Page extends AnyScreen, Params>(route: string, Page: PageClass<Page, Params>, params: Params): Page {
    const entry: Opened = { route, params };
    const page = new Page(params, this.navigatorOf(entry));
    const before = this.top;
    entry.page = page;
    this.stack.push(entry);
    if (before?.isFocused) before.blur();
    page.mount(this.stack.length > 2);
    // The page may already have closed, or opened another one.
    if (this.top === page && !page.isFocused) page.focus();
    return page;
  }

  /** Closes a page that wasn't created, and returns its parameters, so that the test can make the user's choice itself. */
  takeParams<Params>(route: string): Params {
    const index = this.stack.findLastIndex(entry => entry.route === route && !entry.page);
    if (index < 0) throw new Error(`${route} is not open, but ${this.stack.map(entry => entry.route).join()}`);
    return this.stack.splice(index, 1)[0].params as Params;
  }

  /** Closes all pages but the first `left`. */
  close(left = 0): void {
    this.remove(left, this.stack.length);
  }

  private remove(from: number, to: number): void {
    for (const { page } of this.stack.splice(from, to - from).reverse()) {
      if (page?.isFocused) page.blur();
      if (page?.isMounted) page.unmount();
    }
    const { top } = this;
    if (top && !top.isFocused) top.focus();
  }

  private navigatorOf(entry: Opened): Navigator {
    const pop = (count: number) => {
      const index = this.stack.indexOf(entry);
      if (index >= 0) this.remove(Math.max(0, index - count + 1), index + 1);
    };
    const push = (route: string, params?: unknown) => {
      const Page = this.known[route];
      if (Page) this.open(route, Page, (params ?? {}) as never);
      else this.stack.push({ route, params });
    };
    return {
      push,
      navigate: (route: string, params?: unknown) => {
        const below = this.stack.findIndex(other => other.route === route && other.page);
        if (below < 0) return push(route, params);
        this.remove(below + 1, this.stack.length);
        if (params) this.stack[below].page!.reopen(params);
      },
      goBack: () => {
        if (this.stack.includes(entry) && !entry.page?.onBack()) pop(1);
      },
      pop,
      popToTop: () => this.remove(1, this.stack.length),
    } as Navigator;
  }
}
