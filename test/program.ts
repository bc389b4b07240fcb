import { mkdtemp, readdir, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { startProgram, type Program, type ProgramOptions } from '../main/program.ts';
import { Page } from './page.ts';

const examples = join(import.meta.dirname, '../examples');

/** The whole program over a folder of its own, its window unseen, operated like a user would. */
export class TestProgram {
  page: Page;
  program: Program;
  readonly folder: string;
  private readonly options: ProgramOptions;

  private constructor(folder: string, program: Program, options: ProgramOptions) {
    this.folder = folder;
    this.program = program;
    this.options = options;
    this.page = new Page(program.window);
  }

  /** Works over a temporary folder, a new one unless `options` name it; it goes with `close`. */
  static async start(options: ProgramOptions = {}): Promise<TestProgram> {
    const folder = options.folder ?? (await mkdtemp(join(tmpdir(), 'lumatrace-test-')));
    const settings = { port: 0, visible: false, ...options, folder };
    return new TestProgram(folder, await run(settings), settings);
  }

  /** Starts the program again over the same folder, once the browser has written what the screens remember. */
  async restart() {
    await wait(1500);
    await this.restartAtOnce();
  }

  async restartAtOnce() {
    await this.program.stop();
    this.program = await run(this.options);
    this.page = new Page(this.program.window);
  }

  /** It is open afterwards. */
  async createProject(name: string) {
    await this.page.click('button', 'New');
    await this.page.fill('textbox', 'Project Name', name);
    await this.page.press('Enter');
    await this.page.see(`They are added to ${name}`);
  }

  /** Drops the example files whose names start so on the empty table, or the whole folder. */
  async importExamples(start = '') {
    const names = start ? (await readdir(examples)).filter((name) => name.startsWith(start)) : [''];
    const paths = names.map((name) => join(examples, name));
    await this.page.dropFiles(paths, 'heading', 'Drop result files here');
    await this.page.see('Completed');
    await this.page.click('button', 'Ok');
    await this.page.seeNoMore('Importing files');
  }

  /** Keeps calls of this operation waiting, as a busy host would, until the answer is called. */
  async hold(operation: string): Promise<() => Promise<void>> {
    await this.page.evaluate(`{
      const call = lumatraceCall;
      const heldCalls = [];
      lumatraceCall = (line) => {
        if (line.includes('${operation}')) heldCalls.push(line);
        else call(line);
      };
      window.letGo = () => {
        lumatraceCall = call;
        heldCalls.forEach((line) => call(line));
      };
    }`);
    return () => this.page.evaluate('letGo()');
  }

  async screenshot(file: string) {
    await writeFile(file, await this.page.picture());
  }

  async close() {
    await this.program.stop();
    await rm(this.folder, { recursive: true, force: true, maxRetries: 5 });
  }
}

async function run(options: ProgramOptions): Promise<Program> {
  const program = await startProgram(options);
  if (!program) throw new Error(`The program already runs over ${options.folder}`);
  return program;
}
