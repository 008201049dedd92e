/*
 * Draws a user as a round picture, or as initials on a coloured disc when no picture data is
 * there. `Avatar` looks up the names by email and passes them to `AvatarCircle`, which looks up
 * the picture itself and draws. The email is the key to both lookups and to the colour.
 */
import { Image, StyleSheet, Text, View, type ViewProps } from 'react-native';
import { useSelector } from 'react-redux';
import { getFullBase64 } from '~/core/helpers/files';
import type { RootState } from '~/core/store';
import { isLight } from '~/device/colours';
import { getInitials, selectUser, selectUserAvatar } from '~/models/people/users';
import { stringToColour } from './stringToColour';
import { theme } from './theme';

interface AvatarProps extends ViewProps {
  email?: string;
  size: number;
}

/** The picture or the initials of a user. */
export function Avatar({ email, ...rest }: AvatarProps) {
  // The result is destructured at once, so the selector has to return an object even for an absent
  // or unknown email.
  const { FirstName, LastName } = useSelector((state: RootState) => selectUser(state, email));
  return <AvatarCircle email={email} name={FirstName} lastname={LastName} {...rest} />;
}

interface AvatarCircleProps extends AvatarProps {
  name?: string;
  lastname?: string;
}

function AvatarCircle({ email = '', name = '', lastname = '', size, style, ...rest }: AvatarCircleProps) {
  const picture = useSelector((state: RootState) => selectUserAvatar(state, email));
  // Stands below the hook, because React needs the same hooks to run on each render.
  if (!email) return null;
  const shape = [styles.circle, { width: size, height: size, borderRadius: size / 2 }];
  const colour = stringToColour(email);
  // Without both names the template is a single space, which `trim` empties, so that the email
  // becomes the label.
  const label = `${name} ${lastname}`.trim() || email;
  return (
    <View
      role="img"
      aria-label={label}
      {...rest}
      style={[shape, { backgroundColor: picture ? theme.colors.grey50 : colour }, style]}
    >
      {picture?.base64Data ? (
        <Image
          source={{ uri: getFullBase64(picture.base64Data, picture.mimeType ?? 'image/png') }}
          resizeMode="cover"
          style={StyleSheet.absoluteFill}
        />
      ) : (
        <Text style={[styles.initials, isLight(colour) && styles.onLight, { fontSize: size / 2.5 }]}>
          {getInitials({ FirstName: name, LastName: lastname, Email: email })}
        </Text>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  circle: {
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
    borderWidth: 1,
    borderColor: theme.colors.white,
  },
  initials: { color: theme.colors.white, fontWeight: 'bold' },
  onLight: { color: theme.colors.black },
});
