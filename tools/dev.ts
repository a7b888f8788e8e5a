/** `npm run dev`: runs the local server and the client. Both reload when their files change. */
import { spawn } from 'node:child_process';

const running = [
  spawn('npx', ['--no-install', 'tsx', 'watch', '--clear-screen=false', 'localserver/main.ts'], {
    stdio: 'inherit',
  }),
  spawn('npx', ['--no-install', 'vite'], { stdio: 'inherit' }),
];
for (const one of running) {
  one.on('exit', code => {
    for (const other of running) other.kill();
    process.exitCode = code ?? 1;
  });
}
