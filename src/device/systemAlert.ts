/** The platform's own plain alert: it works also where the app can't draw one. */
export const showSystemAlert = (text: string) => window.alert(text);
