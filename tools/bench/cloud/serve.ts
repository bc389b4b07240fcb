// node serve.ts <number of files>: a cloud service with one job, whose files have 16,000 samples each. Runs as a child
// process, and sends its address to the parent.
import { sorFile } from '#test/builders/sor-file';
import { SimulatedCloud } from '#test/cloud/simulated-cloud';

const count = Number(process.argv[2]);
const cloud = await new SimulatedCloud().start();
const files = Array.from({ length: count }, (_, seed) => {
  const name = `${seed}.sor`;
  return { _id: name, name, content: sorFile({ samples: 16_000, seed, serialNumber: name }) };
});
cloud.jobs = [{ _id: 'job', workOrderId: 'HM-0412', date: new Date(), files }];
process.send?.(cloud.url);
process.on('disconnect', () => process.exit());
