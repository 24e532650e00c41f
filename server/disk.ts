import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { rename, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { broughtUp, freshData } from './data';
import { diskFiles } from './files';
import type { Company, Data } from './tables';

/** The format of older servers, which stored all companies and files in server.json. */
interface OneFile {
  companies?: Company[];
  files?: Record<string, { base64: string }>;
}

const read = <T>(path: string): T => JSON.parse(readFileSync(path, 'utf8')) as T;

/** The data folder: server.json with the data that all companies share, a file for each company, and stored files. */
export class Disk {
  private readonly changed = new Set<Company>();
  private writing: Promise<void> = Promise.resolve();
  private next?: Promise<void>;

  private constructor(
    private readonly folder: string,
    readonly data: Data,
  ) {}

  static async open(folder: string): Promise<Disk> {
    mkdirSync(join(folder, 'companies'), { recursive: true });
    const files = diskFiles(join(folder, 'files'));
    const common = join(folder, 'server.json');
    const fresh = { ...freshData(), files };
    if (!existsSync(common)) return new Disk(folder, fresh).saveAll();
    const { companies, files: held = {}, ...shared } = read<Omit<Data, 'files' | 'companies'> & OneFile>(common);
    for (const [name, { base64 }] of Object.entries(held)) files.put(name, Buffer.from(base64, 'base64'));
    const own = readdirSync(join(folder, 'companies')).filter(name => name.endsWith('.json'));
    const saved = companies ?? own.map(name => read<Company>(join(folder, 'companies', name)));
    return new Disk(folder, broughtUp({ ...fresh, ...shared, companies: saved })).saveAll();
  }

  /** Replaces everything with new demo data. Logins and share links stay valid. */
  static async reset(folder: string): Promise<void> {
    const { data } = await Disk.open(folder);
    const { companies, ...fresh } = freshData();
    const known = companies.map(company => {
      const connusr = data.companies.find(({ tenant }) => tenant === company.tenant)?.connusr;
      return { ...company, connusr: connusr ?? company.connusr };
    });
    rmSync(join(folder, 'files'), { recursive: true, force: true });
    const { secret, handles, files } = data;
    await new Disk(folder, { ...fresh, companies: known, secret, handles, files }).saveAll();
  }

  private async saveAll(): Promise<this> {
    await Promise.all(this.data.companies.map(company => this.save(company)));
    return this;
  }

  /**
   * Writes the shared data and the given company to disk, and resolves when they are there. All calls during a write
   * share the next one.
   */
  save(company?: Company): Promise<void> {
    if (company) this.changed.add(company);
    this.next ??= this.writing
      .catch(() => undefined)
      .then(() => {
        this.next = undefined;
        this.writing = this.write();
        return this.writing;
      });
    return this.next;
  }

  private async write(): Promise<void> {
    const companies = [...this.changed];
    this.changed.clear();
    const { secret, handles, outbox } = this.data;
    // Waits for all files, even if one fails: if the next write began earlier, two writes could corrupt a file.
    const ends = await Promise.allSettled(
      companies.map(company => this.replace(join('companies', `${company.tenant}.json`), company)),
    );
    const failed = ends.find(end => end.status === 'rejected');
    if (failed) {
      for (const company of companies) this.changed.add(company);
      throw failed.reason;
    }
    // Written last: the server.json of an older server is the only copy of the companies until their files exist.
    await this.replace('server.json', { secret, handles, outbox });
  }

  /** Writes a new file and then renames it, so that a crash while writing doesn't damage the old one. */
  private async replace(name: string, content: object): Promise<void> {
    const path = join(this.folder, name);
    await writeFile(`${path}.new`, JSON.stringify(content), { flush: true });
    await rename(`${path}.new`, path);
  }
}
