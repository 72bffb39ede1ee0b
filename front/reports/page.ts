/** What the load report does once it is open. */
import { bindBudget } from './budget.ts';

bindBudget(document.querySelector<HTMLFormElement>('#budget')!);
