/**
 * `npm start` and `npm run dev` start the local server on PORT, with the demo household and a catalog of movies and shows.
 * `--empty` leaves out the household, and `--no-catalog` the catalog. With `--large`, Maya knows two thousand people.
 */
import { DEMO_PASSWORD } from './demoData/addDemoData.ts';
import { addLargeDemoData } from './demoData/largeDemoData.ts';
import { demoPeople } from './demoData/people.ts';
import { startLocalServer } from './server.ts';

const demo = !process.argv.includes('--empty');
const { origin, outbox } = await startLocalServer({
  port: Number(process.env.PORT || 4400),
  demo,
  more: process.argv.includes('--large') ? addLargeDemoData : undefined,
  catalog: !process.argv.includes('--no-catalog'),
  clientDir: 'dist/client',
});
outbox.onLetter = ({ to, subject, text }) => console.log(`E-mail to ${to}: ${subject}. ${text}`);

console.log(`\nQuorvel runs at ${origin}`);
if (demo) {
  outbox.onAuthenticatorCode = (userName, code, from) =>
    console.log(
      `Authenticator code for ${userName}: ${code}${from > new Date() ? ` (from ${from.toTimeString().slice(0, 8)} on)` : ''}`,
    );
  const names = demoPeople.map(({ userName }) => userName);
  console.log(`Sign in as sam, or as ${names.filter(name => name !== 'sam').join(', ')}.`);
  console.log(`The password is ${DEMO_PASSWORD}. Maya owns the installation.\n`);
} else {
  console.log('There are no accounts yet. The first account you create owns the installation.');
  console.log('Leave the invite code empty: the first person does not need one.\n');
}
