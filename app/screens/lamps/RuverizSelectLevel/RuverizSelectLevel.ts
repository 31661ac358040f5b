import { Screen } from '../../../core/Screen';

interface Params {
  /** Percent. */
  level: number;
  callback: (chosen: { level: number }) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    RuverizSelectLevel: Params;
  }
}

export const levels: readonly number[] = [0, 5, 10];

interface State {
  /** Undefined where none is chosen: then the light goes off. */
  level?: number;
}

/** How bright a part of a desk lamp stays when nobody is there. */
export class RuverizSelectLevel extends Screen<State, Params> {
  state: State = { level: levels.find(level => level === this.params.level) };

  choose(level: number): void {
    this.setState({ level: level === this.state.level ? undefined : level });
  }

  done(): void {
    this.params.callback({ level: this.state.level ?? 0 });
    this.navigation.goBack();
  }
}
