// The program of a separate process: does the tasks that `Processes` sends.
import '../v8-flags.ts';
import { type Request, replyTo } from './worker.ts';

const loaded = import(process.argv[2] ?? '');
process.on('message', async (request: Request) => process.send?.(await replyTo(request, loaded)));
