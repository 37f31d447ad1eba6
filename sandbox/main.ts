/*
 * Starts the sandbox from the command line and prints how to use it. The port and the wish for a
 * fresh state go to `startSandbox`, and the URL, folder and showcase it returns fill the printed
 * guide.
 */
import { parseArgs } from 'node:util';
import { smsCode } from './methods/auth.ts';
import { startSandbox } from './server.ts';
import { standingInvitation } from './world/teams.ts';

const { values } = parseArgs({
  options: { port: { type: 'string' }, fresh: { type: 'boolean' } },
});

/**
 * The option wins over the variable, and 8787 is left when neither is set. `??` skips only missing
 * values, so an empty SANDBOX_PORT counts as 0.
 */
const port = Number(values.port ?? process.env.SANDBOX_PORT ?? 8787);

const { url, folder, showcase } = await startSandbox({
  port,
  fresh: values.fresh,
  isLively: true,
}).catch((error) => {
  // Any failure but a taken port is thrown on with its stack. `process.exit` never returns, so the
  // destructuring above sees only a started sandbox.
  if (error.code !== 'EADDRINUSE') throw error;
  console.error(`Port ${port} is taken. Choose another one: SANDBOX_PORT=8788 npm start`);
  process.exit(1);
});

console.log(`
  Peltra is ready: open ${url}

  Any 11-digit number logs in with the code ${smsCode}; an unknown one becomes a new person.
    13800000001  陈屿    runs one club and helps to run another
    13800000002  林小满  has every kind of ticket, and pets in every mood
    13800000003  苏禾    her club's professional edition is about to end
    13800000004  周野    has applications to answer, and left a workout open on an old phone
    13800000005  钱塘老王  runs a club of 3,000 members, and collects pets
    13800000006  夏至    runs a brand's club

  A campaign for each label of the join button, at /post_detail?postId=…
    ${showcase.join('\n    ')}
  sandbox/world/campaignShowcase.ts explains them.

  陈屿 and 林小满 share the chat of 千岛湖两日骑行, which shows every kind of message; 陈屿 and 周野
  have written 10,000. People answer while nobody is logged in as them.

  ${url}/pages/login.html shows a code for those who run a club to scan.
  ${url}/pages/walk.html takes your phone along a route, to record a workout at your desk.
  People come along then; ${url}/route-team-invitation?token=${standingInvitation}
  brings you into a team that is always on its way.

  State lives in ${folder}; npm start -- --fresh begins anew.
`);
