/**
 * Keeps named JSON documents in memory and lets callers read, write and watch them. Requests enter
 * through `handle`, writes pass through `set`, which then checks the subscriptions, and answers
 * leave through `reply` on a channel that ends in the request's id.
 */
type Document = Record<string, unknown>;

export interface StoreRequest {
  id: string;
  name?: string;
  key?: string | null;
  value?: unknown;
}

/** The desktop shell's named stores, in memory. A key such as "user.account" is a path. */
export class TestStores {
  private readonly documents = new Map<string, Document>();
  private readonly subscriptions = new Map<string, StoreRequest & { last?: string }>();

  constructor(private readonly reply: (channel: string, value: unknown) => void) {}

  get(key?: string | null, name = ''): unknown {
    const steps = key?.split('.') ?? [];
    return steps.reduce<unknown>((at, step) => (at as Document)?.[step], this.documents.get(name));
  }

  /** Without a key it replaces the whole document, and without a value it deletes. */
  set(key: string | null | undefined, value: unknown, name = ''): void {
    // Copies each level on the path and creates missing ones: `a.b` set to 1 in an empty document
    // gives `{"a":{"b":1}}`. An undefined value vanishes in the JSON text, which is how a key is
    // deleted.
    const put = (at: unknown, [step, ...rest]: string[]): unknown =>
      step === undefined
        ? value
        : { ...(at as Document), [step]: put((at as Document)?.[step], rest) };
    // Through JSON, as on a disk.
    const text = JSON.stringify(put(this.documents.get(name), key?.split('.') ?? []) ?? {});
    this.documents.set(name, JSON.parse(text));
    for (const id of this.subscriptions.keys()) this.notify(id);
  }

  handle(channel: string, request: StoreRequest): void {
    const { id, key, name, value } = request;
    if (channel.endsWith('-unsubscribe')) return void this.subscriptions.delete(id);
    if (channel === 'store-subscribe') {
      // The new entry has no `last`, so subscribing again under the same id still gets an answer.
      this.subscriptions.set(id, { ...request });
      return this.notify(id);
    }
    if (channel !== 'store-get') this.set(key, value, name);
    this.reply(`${channel}-resp-${id}`, this.get(key, name));
  }

  private notify(id: string): void {
    const subscription = this.subscriptions.get(id)!;
    const value = this.get(subscription.key, subscription.name);
    // The array gives a missing value a text too, "[null]". Bare, it would be undefined, equal to
    // the unset `last`, and the first answer would never go out.
    const text = JSON.stringify([value]);
    if (text === subscription.last) return;
    subscription.last = text;
    this.reply(`store-subscribe-resp-${id}`, value);
  }
}
