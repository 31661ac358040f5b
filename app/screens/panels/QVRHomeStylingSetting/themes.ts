import { MessageCatalog, type MessageKey } from '../../../core/MessageCatalog';

/** The index of a name is the panel's number for the theme. */
export const themes: readonly MessageKey[] = ['theme1', 'theme2', 'theme3', 'theme4', 'theme5', 'theme6'];

export const themeName = (theme: number): string => MessageCatalog.t(themes[theme] ?? 'default');
