import type { SignInReply } from '../accounts/sessions';
import type { BulkCard } from '../catalogue/bulk-card';
import { BackendProcess } from './backend-process';

const files = () => process.getBuiltinModule('node:fs/promises');

export interface TestBackendOptions {
  /** The whole catalogue; the sample when absent. */
  cards?: BulkCard[];
  /** Environment variables, such as APP_DIR or ADMIN_EMAILS. */
  settings?: Record<string, string>;
}

export interface TestAccount extends SignInReply {
  email: string;
  password: string;
}

export interface TestReply<Body> {
  status: number;
  /** Parsed where the reply is JSON, else its text. */
  body: Body;
  headers: Headers;
}

/** Whatever the developer has set for `npm start` must not reach a test. */
const NEUTRAL_SETTINGS = {
  PORT: '0',
  HOST: '127.0.0.1',
  CATALOGUE: '',
  RULINGS: '',
  PICTURES: '',
  ADMIN_EMAILS: '',
  BETA_EMAILS: '',
  SCRIPT_HOSTS: '',
  PUBLIC_URL: '',
};

/** A real back end on a free port, with a data folder of its own. */
export class TestBackend {
  /** The server's URL, without a trailing slash. */
  url = '';
  private process!: BackendProcess;
  private readonly takenLinks = new Set<string>();
  private accounts = 0;

  private constructor(
    readonly dataDir: string,
    private readonly settings: Record<string, string>,
  ) {}

  static async start({ cards, settings }: TestBackendOptions = {}): Promise<TestBackend> {
    const dataDir = await files().mkdtemp(
      `${process.getBuiltinModule('node:os').tmpdir()}/quivane-`,
    );
    const CATALOGUE = cards ? `${dataDir}/cards.json` : '';
    if (cards) await files().writeFile(CATALOGUE, JSON.stringify(cards));
    const backend = new TestBackend(dataDir, {
      ...NEUTRAL_SETTINGS,
      DATA_DIR: dataDir,
      CATALOGUE,
      ...settings,
    });
    try {
      await backend.launch({});
    } catch (error) {
      await backend.stop();
      throw error;
    }
    return backend;
  }

  /** The URL of the main back end. */
  get api(): string {
    return `${this.url}/api`;
  }

  get legacyApi(): string {
    return `${this.url}/api/v1`;
  }

  /** All that the back end has printed since it last started. */
  output(): string {
    return this.process.output;
  }

  /** Sends a request such as `POST /api/cards`, past the application's own clients. */
  async request<Body = unknown>(
    line: string,
    { body, token }: { body?: unknown; token?: string } = {},
  ): Promise<TestReply<Body>> {
    const [method, path] = line.split(/ (.*)/);
    const reply = await fetch(`${this.url}${path}`, {
      method,
      headers: {
        'content-type': 'application/json',
        ...(token && { authorization: `JWT ${token}` }),
      },
      body: JSON.stringify(body),
      redirect: 'manual',
    });
    const { status, headers } = reply;
    const isJson = headers.get('content-type')?.includes('json');
    return { status, headers, body: (await (isJson ? reply.json() : reply.text())) as Body };
  }

  /** Makes an account, with a new address unless one is given. */
  async signUp(
    email = `player${++this.accounts}@example.org`,
    password = 'a long password',
  ): Promise<TestAccount> {
    const { status, body } = await this.request<SignInReply>('POST /api/v1/auth/local/register', {
      body: { email, password },
    });
    if (status !== 200) throw new Error(`Could not sign up ${email}: ${JSON.stringify(body)}`);
    return { ...body, email, password };
  }

  /** Makes and confirms an account with an address of ADMIN_EMAILS or BETA_EMAILS. */
  async signUpConfirmed(email: string): Promise<TestAccount> {
    const { password } = await this.signUp(email);
    const form = new URLSearchParams({ password }).toString();
    await fetch(await this.mailLink(email, 'verify'), {
      method: 'POST',
      headers: { 'content-type': 'application/x-www-form-urlencoded' },
      body: form,
    });
    return this.signIn({ email, password });
  }

  /** Signs in on one more device. */
  async signIn({ email, password }: Pick<TestAccount, 'email' | 'password'>): Promise<TestAccount> {
    const { body } = await this.request<SignInReply>('POST /api/v1/auth/local/authenticate', {
      body: { email, password },
    });
    return { ...body, email, password };
  }

  /** Waits for a mail to the address, and gives its link. Each mail is given once, oldest first. */
  async mailLink(email: string, purpose: 'verify' | 'reset'): Promise<string> {
    const page = purpose === 'verify' ? '/verify?' : '/new_password?';
    const link = await this.process.waitFor((output) =>
      [...output.matchAll(/^Mail to (\S+): .*\n +(\S+)\n/gm)]
        .flatMap(([, to, link]) => (to === email.toLowerCase() && link ? link : []))
        .find((link) => link.includes(page) && !this.takenLinks.has(link)),
    );
    this.takenLinks.add(link);
    return link;
  }

  /** Kills the process and starts another on the same data. The URL changes. */
  async restart(settings: Record<string, string> = {}): Promise<void> {
    await this.process.kill();
    await this.launch(settings);
  }

  /** Asks the process to end, as a user or the system does. Its data folder stays. */
  end(signal: 'SIGINT' | 'SIGTERM'): Promise<void> {
    return this.process.kill(signal);
  }

  async stop(): Promise<void> {
    await this.process.kill();
    await files().rm(this.dataDir, { recursive: true, force: true });
  }

  private async launch(settings: Record<string, string>): Promise<void> {
    this.process = new BackendProcess({ ...this.settings, ...settings });
    this.url = await this.process.waitFor((output) => /running at (\S+)\n/.exec(output)?.[1]);
  }
}
