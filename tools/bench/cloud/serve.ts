// A cloud service with one job of so many files, each with 16,000 samples: node serve.ts <number>, as a child process
import { sorFile } from '#test/builders/sor-file';
import { PlayedCloud } from '#test/cloud/played-cloud';

const count = Number(process.argv[2]);
const cloud = await new PlayedCloud().start();
const files = Array.from({ length: count }, (_, seed) => {
  const name = `${seed}.sor`;
  return { _id: name, name, content: sorFile({ samples: 16_000, seed, serialNumber: name }) };
});
cloud.jobs = [{ _id: 'job', workOrderId: 'HM-0412', date: new Date(), files }];
process.send?.(cloud.url);
process.on('disconnect', () => process.exit());
