/*
 * Checks that `lazyPlugin` puts off the import until a call, shares it between calls and tries
 * again after a failure.
 */
import { lazyPlugin } from './device-plugin';

describe('lazyPlugin', () => {
  const Echo = { say: async (text: string) => `${text}!` };

  it('loads once, with the first call and not when awaited', async () => {
    const load = vi.fn(async () => ({ Echo }));
    // Resolving looks for `then` on the proxy; it must find undefined, or this would already call
    // `load`.
    const plugin = await Promise.resolve(lazyPlugin<typeof Echo>('Echo', load));
    expect(load).not.toHaveBeenCalled();
    expect(await Promise.all([plugin.say('a'), plugin.say('b')])).toEqual(['a!', 'b!']);
    expect(load).toHaveBeenCalledOnce();
  });

  it('loads again after a failed load', async () => {
    // Just the first load rejects, so the second call passes only if the failed promise was
    // dropped.
    const load = vi.fn(async () => ({ Echo })).mockRejectedValueOnce(new Error('offline'));
    const plugin = lazyPlugin<typeof Echo>('Echo', load);
    await expect(plugin.say('a')).rejects.toThrow('offline');
    expect(await plugin.say('a')).toBe('a!');
  });
});
