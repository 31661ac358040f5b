import { Screen } from '../../../core/Screen';

export interface LoopChoice {
  /** The opener's value of the choice: a loop mode or the id of a light mode. */
  key: number | string;
  name: string;
  isChecked: boolean;
  /** Further fields of the opener are returned unchanged. */
  [other: string]: unknown;
}

interface LoopParams {
  data: LoopChoice[];
  /** Gets the list when the screen closes, by whichever way. */
  callback: (data: LoopChoice[]) => void;
}

declare module '../../../core/routes' {
  interface RouteParams {
    Loop: LoopParams;
  }
}

/** Which of its loops a lamp runs, in a scene or at the touch of a key. */
export class Loop extends Screen<{ data: LoopChoice[] }, LoopParams> {
  state = { data: this.params.data };

  protected override unmounted(): void {
    this.params.callback(this.state.data);
  }

  choose(index: number): void {
    this.setState({ data: this.state.data.map((choice, other) => ({ ...choice, isChecked: other === index })) });
  }
}
