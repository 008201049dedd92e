/**
 * Places on a screen for the parts that other features add to it. The screen's feature names all places, and the feature
 * that owns a part registers it in its `routes.ts`. The order of the names is the order on the screen. A place without
 * content isn't shown.
 */
export const createPlaces =
  <Content>() =>
  <Name extends string>(names: readonly Name[]) => {
    const contents: { [Place in Name]?: Content } = {};
    return {
      register: (given: { [Place in Name]?: Content }) => void Object.assign(contents, given),
      /** The registered contents of all places, or of the named ones. */
      get: (wanted = names) =>
        wanted.map(name => contents[name]).filter((content): content is Content => content !== undefined),
    };
  };
