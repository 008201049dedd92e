/** Grows with each input that registers. */
// biome-ignore lint/suspicious/noEmptyInterface: the inputs fill it
export interface InputsByName {}

/** Every input by its name. */
export const FormInputs = {} as InputsByName;

/**
 * Enters inputs by their names. A feature enters its own beside the common ones:
 *
 *     declare module '~/components/form/FormInputs' {
 *       interface InputsByName {
 *         StockInput: typeof StockInput;
 *       }
 *     }
 *     registerInputs({ StockInput });
 */
export const registerInputs = (inputs: Partial<InputsByName>) => Object.assign(FormInputs, inputs);
