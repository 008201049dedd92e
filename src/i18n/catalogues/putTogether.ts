interface Screens {
  LoadingAuth?: object;
  Sync?: object;
}

/** The texts of one language, with those of all screens below `screens`. */
export const putTogether = <Texts extends object, OfScreens extends Screens>(
  texts: Texts,
  screens: OfScreens,
) => ({
  ...texts,
  screens: {
    ...screens,
    // The start-up bundle uses these names for the same texts.
    LoadingAuth_mainbundle: screens.LoadingAuth as OfScreens['LoadingAuth'],
    Sync_mainbundle: screens.Sync as OfScreens['Sync'],
  },
});
