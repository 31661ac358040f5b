import type { ReactNode } from 'react';
import { Button } from '../components/Button';
import { Page } from '../components/Page';
import { Inert } from '../core/Inert';
import { MessageCatalog, type MessageKey } from '../core/MessageCatalog';
import { useScreenState } from '../core/Screen';
import { CopyQuestion } from './CopyQuestion';
import type { DeviceParams, SettingScreen } from './SettingScreen';

interface SettingPageProps {
  page: SettingScreen<object, DeviceParams>;
  title: string;
  /** What the button says. */
  action?: MessageKey;
  /** A `NavButton`. */
  right?: ReactNode;
  children: ReactNode;
}

/** The rows of a `SettingScreen`, above the button that writes them. */
export function SettingPage({ page, title, action = 'add_home_txt1', right, children }: SettingPageProps) {
  const { value, isSaving = false, isSaved } = useScreenState(page);
  const close = () => page.navigation.goBack();
  const save = <Button title={MessageCatalog.t(action)} disabled={!value} isBusy={isSaving} onPress={() => void page.save()} />;
  return (
    <Page title={title} right={right} scrolls foot={save}>
      <Inert when={isSaving}>{children}</Inert>
      {isSaved && page.copy && <CopyQuestion close={close} copy={() => page.copy!()} onClose={() => page.setState({ isSaved: false })} />}
    </Page>
  );
}
