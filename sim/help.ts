import type { Installation } from './installation';

const pages: Record<string, { title: string; text: string; links?: string[] }> = {
  skyfern: { title: 'Help center', text: 'How to set up a home, its rooms and its devices.', links: ['skyfernhelp/user.html', 'skyfernhelp/yinsi.html'] },
  'skyfernhelp/index.html': { title: '帮助中心', text: '如何设置家庭、房间和设备。', links: ['skyfernhelp/user.html', 'skyfernhelp/yinsi.html'] },
  'skyfernhelp/user.html': { title: 'User Agreement', text: 'What you and we can rely on when you use the app.', links: ['skyfernhelp/yinsi.html'] },
  'skyfernhelp/yinsi.html': { title: 'Privacy Policy', text: 'What the app knows about you, and who else learns of it.', links: ['skyfernhelp/user.html'] },
};
const tutorial = { title: 'Tutorial', text: 'How your speaker gets to know the devices of your home.' };

const STYLE = 'body{font:17px/1.5 system-ui,sans-serif;margin:24px}a{display:block;padding:12px 0}';

/** The host of the help pages; some lead to others. */
export function serveHelp(installation: Installation): void {
  installation.route('help', '/help/', ({ path }) => {
    const { title, text, links = [] } = pages[path.slice('/help/'.length)] ?? tutorial;
    const list = links.map(link => `<a href="/help/${link}">${pages[link].title}</a>`).join('');
    return {
      headers: { 'content-type': 'text/html;charset=UTF-8', 'cache-control': 'no-cache' },
      body: `<!doctype html><meta name="viewport" content="width=device-width"><meta name="color-scheme" content="light dark"><title>${title}</title><style>${STYLE}</style><h1>${title}</h1><p>${text}</p>${list}`,
    };
  });
}
