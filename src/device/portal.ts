/** Draws elements into another place of the page, while they keep the contexts of where they stand. */
export { createPortal } from 'react-dom';
