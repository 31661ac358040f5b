import { existsSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';

const SAVE_DELAY_MS = 100;

export interface SaveOptions {
  /** Where the data survive a restart; without it they live as long as the process. */
  file?: string;
  /** Deletes the saved data first. */
  fresh?: boolean;
}

/** A JSON document that survives a restart, and stays intact if the process is killed while writing. */
export class SavedFile<Content> {
  private saving?: NodeJS.Timeout;

  constructor(private readonly content: () => Content, private readonly options: SaveOptions) {}

  /** Returns the saved document, or undefined if there is none. */
  read(): Content | undefined {
    const { file, fresh } = this.options;
    if (file && fresh) rmSync(file, { force: true });
    return file && existsSync(file) ? (JSON.parse(readFileSync(file, 'utf8')) as Content) : undefined;
  }

  saveSoon(): void {
    if (this.options.file) this.saving ??= setTimeout(() => this.save(), SAVE_DELAY_MS);
  }

  save(): void {
    clearTimeout(this.saving);
    this.saving = undefined;
    const { file } = this.options;
    if (!file) return;
    writeFileSync(`${file}.new`, JSON.stringify(this.content()));
    renameSync(`${file}.new`, file);
  }
}
