import { join } from 'node:path';
import { startInstallation } from './start';

/** `npm start`: the built app and everything that it speaks to, on one port. */
async function main(): Promise<void> {
  const { installation } = await startInstallation({
    port: Number(process.env.PORT ?? 8080),
    folder: join(__dirname, '..'),
    fresh: process.argv.includes('--fresh'),
  });
  console.log(`Open ${installation.url}`);
  for (const signal of ['SIGINT', 'SIGTERM']) process.once(signal, () => void installation.stop().then(() => process.exit()));
}

void main();
