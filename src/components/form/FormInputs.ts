/** The type of `FormInputs`. Each registered input adds itself. */
// biome-ignore lint/suspicious/noEmptyInterface: the inputs fill it
export interface InputsByName {}

/** All form inputs by name. */
export const FormInputs = {} as InputsByName;

/**
 * Adds inputs to `FormInputs`. A feature adds its own like this:
 *
 *     declare module '~/components/form/FormInputs' {
 *       interface InputsByName {
 *         StockInput: typeof StockInput;
 *       }
 *     }
 *     registerInputs({ StockInput });
 */
export const registerInputs = (inputs: Partial<InputsByName>) => Object.assign(FormInputs, inputs);
