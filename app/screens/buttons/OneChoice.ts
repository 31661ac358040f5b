import { Screen } from '../../core/Screen';

/** A page on which a touch chooses and closes. Its opener gets the choice however it closes. */
export abstract class OneChoice<Chosen, Params extends { callback: (chosen: Chosen) => void }> extends Screen<{ chosen: Chosen }, Params> {
  protected override unmounted(): void {
    this.params.callback(this.state.chosen);
  }

  choose(chosen: Chosen): void {
    this.setState({ chosen });
    this.navigation.goBack();
  }
}
