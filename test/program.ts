import { mkdtemp, readdir, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { startProgram, type Program, type ProgramOptions } from '../main/program.ts';
import { Page } from './page.ts';

const examples = join(import.meta.dirname, '../examples');

/** The whole program with a user folder of its own and an invisible window, which tests operate like a user. */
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

  /** Starts the program with the folder in `options`, or else a new temporary one. `close` removes the folder. */
  static async start(options: ProgramOptions = {}): Promise<TestProgram> {
    const folder = options.folder ?? (await mkdtemp(join(tmpdir(), 'lumatrace-test-')));
    const settings = { port: 0, visible: false, ...options, folder };
    return new TestProgram(folder, await run(settings), settings);
  }

  /** Restarts the program with the same folder. First gives the browser time to save what the screens remember. */
  async restart() {
    await wait(1500);
    await this.restartAtOnce();
  }

  async restartAtOnce() {
    await this.program.stop();
    this.program = await run(this.options);
    this.page = new Page(this.program.window);
  }

  /** Creates a project and leaves it open. */
  async createProject(name: string) {
    await this.page.click('button', 'New');
    await this.page.fill('textbox', 'Project Name', name);
    await this.page.press('Enter');
    await this.page.see(`They are added to ${name}`);
  }

  /**
   * Drops the example files whose names begin with `start` on the empty table. Without `start`, drops their whole
   * folder.
   */
  async importExamples(start = '') {
    const names = start ? (await readdir(examples)).filter((name) => name.startsWith(start)) : [''];
    const paths = names.map((name) => join(examples, name));
    await this.page.dropFiles(paths, 'heading', 'Drop result files here');
    await this.page.see('Completed');
    await this.page.click('button', 'Ok');
    await this.page.seeNoMore('Importing files');
  }

  /** Keeps all calls of an operation waiting, like a busy host. Call the returned function to let them go. */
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
