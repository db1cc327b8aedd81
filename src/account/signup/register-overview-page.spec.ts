import { render } from '#ui/testing';
import { accountBench, settle } from '../testing/account-bench';
import { RegisterOverviewPage } from './register-overview-page';

describe('RegisterOverviewPage', () => {
  it('goes on with Enter, but not with one held down since the step before', async () => {
    const { router } = await accountBench();
    render(RegisterOverviewPage);
    const press = (repeat: boolean) => {
      document.body.dispatchEvent(
        new KeyboardEvent('keydown', { key: 'Enter', bubbles: true, repeat }),
      );
      return settle();
    };
    await press(true);
    expect(router.url).toBe('/');
    await press(false);
    expect(router.url).toBe('/signup/account');
  });
});
