/** What the journey needs of a browser, and every browser's remote control can do. */
export interface RemoteBrowser {
  /** Name and version. */
  readonly name: string;
  /** Goes to a URL as if it were typed into the address bar, and doesn't wait for the page. */
  open(url: string): Promise<void>;
  reload(): Promise<void>;
  back(): Promise<void>;
  /** Runs the body of a function in the page, which must return a JSON value. */
  run(body: string): Promise<unknown>;
  /** Plays mouse and keys, as the WebDriver standard's "Perform Actions" takes them. */
  perform(sources: object[]): Promise<void>;
  close(): Promise<void>;
}
