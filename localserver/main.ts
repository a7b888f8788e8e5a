/** `npm start` and `npm run dev`: the local server on PORT, with the demo household unless `--empty` is given. */
import { startLocalServer } from './server.ts';

const demo = !process.argv.includes('--empty');
const server = await startLocalServer({
  port: Number(process.env.PORT || 4400),
  demo,
  clientDir: 'dist/client',
});
server.outbox.onLetter = ({ to, subject, text }) => console.log(`E-mail to ${to}: ${subject}. ${text}`);

console.log(`Quorvel runs at ${server.origin}`);
