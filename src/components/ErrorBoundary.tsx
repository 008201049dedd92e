import { Component, type ComponentType, type ReactNode } from 'react';
import { logFailure } from '~/core/log';
import { ErrorFallback } from './ErrorFallback';

export interface FallbackProps {
  error: Error;
  /** Draws the failed part again. */
  resetError: () => void;
  getName: () => string;
}

interface Props {
  /** Names what is drawn, with its record, for the error log: "a card of the order 4711". */
  getName: () => string;
  /** Takes the place of the children after a failure. */
  Fallback: ComponentType<FallbackProps>;
  children?: ReactNode;
}

interface State {
  error?: Error;
}

/** Shows an error in place of its children if they can't be drawn. Everything around it can still be used. */
export class ErrorBoundary extends Component<Props, State> {
  static defaultProps = { getName: () => 'the app', Fallback: ErrorFallback };

  override state: State = {};

  static getDerivedStateFromError = (error: unknown): State => ({
    error: error instanceof Error ? error : new Error(String(error)),
  });

  override componentDidCatch = (error: unknown) => logFailure(`Cannot draw ${this.props.getName()}: `, error);

  override render() {
    const { getName, Fallback, children } = this.props;
    const { error } = this.state;
    if (!error) return children;
    return (
      <Fallback error={error} getName={getName} resetError={() => this.setState({ error: undefined })} />
    );
  }
}
