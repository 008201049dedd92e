/** An alert of the platform. It also works if the app itself can't render one. */
export const showSystemAlert = (text: string) => window.alert(text);
