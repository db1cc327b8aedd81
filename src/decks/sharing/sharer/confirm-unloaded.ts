import { ignoreCancel, type PromptsService } from '#ui';

/** Whether an export may go on that lacks this many cards. The user is asked unless it lacks none. */
export async function confirmUnloaded(prompts: PromptsService, count: number): Promise<boolean> {
  if (count <= 0) return true;
  const [cards, them] = count === 1 ? ['card', 'it'] : ['cards', 'them'];
  const question = prompts.verifyProceed({
    header: 'Some cards are missing',
    message: `${count} ${cards} could not be loaded. Continue without ${them}?`,
    proceedLabel: 'Continue',
  });
  return !!(await question.then(() => true, ignoreCancel));
}
