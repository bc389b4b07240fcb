// Does tasks in a process of its own, as `Processes` asks for them.
import { type Request, replyTo } from './worker.ts';

const loaded = import(process.argv[2] ?? '');
process.on('message', async (request: Request) => process.send?.(await replyTo(request, loaded)));
