import type { ReactNode } from 'react';
import { Button } from '../../components/Button';
import { Page } from '../../components/Page';
import { Section } from '../../components/Section';
import { WaitingRows } from '../../components/WaitingRows';
import { toastShort } from '../../core/feedback';
import { MessageCatalog } from '../../core/MessageCatalog';
import { useObservable } from '../../core/observable';
import { Screen } from '../../core/Screen';
import { type Access, LiveSettings } from '../LiveSettings';

/** A panel's lights, which take their colour as soon as the finger leaves the slider. */
export abstract class LightColours<Colours extends object, Params extends { btAddr: string } = { btAddr: string }> extends Screen<object, Params> {
  state = {};

  readonly settings = new LiveSettings<{ colours: Colours }>(this, this.params.btAddr, { colours: this.access() });

  protected abstract access(): Access<Colours>;
  /** Called when the panel has accepted the colours, even if the user has left the page. */
  protected accepted(_colours: Colours): void {}

  protected override mounted(): void {
    this.closeWithDevice(this.params.btAddr);
    this.settings.load();
  }

  async change(colours: Colours): Promise<void> {
    if (!await this.settings.change('colours', colours)) return;
    this.accepted(colours);
    if (this.isMounted) toastShort(MessageCatalog.t('toast28'));
  }
}

interface LightColoursPageProps<Colours extends object> {
  page: LightColours<Colours, { btAddr: string }>;
  title: string;
  /** Renders the sliders, once the panel has reported its colours. */
  children: (colours: Colours) => ReactNode;
}

export function LightColoursPage<Colours extends object>({ page, title, children }: LightColoursPageProps<Colours>) {
  const { colours } = useObservable(page.settings.values);
  const close = () => page.navigation.goBack();
  return (
    <Page title={title} scrolls foot={<Button title={MessageCatalog.t('add_home_txt1')} onPress={close} />}>
      {colours ? <Section>{children(colours)}</Section> : <WaitingRows count={2} />}
    </Page>
  );
}
