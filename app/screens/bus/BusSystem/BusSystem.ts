import { readJson } from '../../../core/ConfigStore';
import { refuse } from '../../../core/guards';
import { Screen } from '../../../core/Screen';
import { addSystem } from '../busDocument';

declare module '../../../core/routes' {
  interface RouteParams {
    BusSystem: undefined;
  }
}

interface BusSystemState {
  names: string[];
  isAdding: boolean;
  /** Text of the dialog's field, kept after the dialog closes. */
  name: string;
}

/** The wired installations that the phone knows. */
export class BusSystem extends Screen<BusSystemState> {
  state: BusSystemState = { names: [], isAdding: false, name: '' };

  protected override mounted(): void {
    this.on('delete_system', () => this.load());
    this.load();
  }

  load(): void {
    this.setState({ names: readJson('busSystem')?.system.map(({ name }) => name) ?? [] });
  }

  add(): void {
    const { name, names } = this.state;
    if (names.includes(name)) return void refuse('bus_system_tips1');
    addSystem(name);
    this.setState({ isAdding: false });
    this.load();
  }
}
