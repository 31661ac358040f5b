import { serveCloud } from './cloud/rest';
import { Installation } from './installation';
import { servePage } from './page';

/** `npm start`: the built app and everything that it speaks to, on one port. */
async function main(): Promise<void> {
  const installation = new Installation();
  serveCloud(installation, { file: '.sim-data.json', fresh: process.argv.includes('--fresh') });
  servePage(installation);
  const port = Number(process.env.PORT ?? 8080);
  await installation.listen(port);
  console.log(`Open ${installation.url}`);
}

void main();
