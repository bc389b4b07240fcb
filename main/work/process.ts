// Does one task in a process of its own, as `Processes` asks for it.
import { type Request, replyTo } from './worker.ts';

process.once('message', async (request: Request) => {
  const reply = await replyTo(request, import(process.argv[2] ?? ''));
  process.send?.(reply, () => process.disconnect());
});
