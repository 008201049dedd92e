/*
 * Catches what its children throw while they render, logs it and shows ErrorFallback until
 * resetError clears the error and the children are rendered again.
 */
import { Component, type ReactNode } from 'react';
import { logFailure } from '~/core/log';
import { ErrorFallback } from './ErrorFallback';

interface State {
  error?: Error;
}

/** Shows an error screen if its children fail to render. */
export class ErrorBoundary extends Component<{ children?: ReactNode }, State> {
  override state: State = {};

  /**
   * Code can throw any value, even undefined. Wrapped in an Error it is truthy, on which the check
   * in render relies.
   */
  static getDerivedStateFromError = (error: unknown): State => ({
    error: error instanceof Error ? error : new Error(String(error)),
  });

  override componentDidCatch = (error: unknown) => logFailure('Cannot draw the screen: ', error);

  override render() {
    const { error } = this.state;
    if (!error) return this.props.children;
    return <ErrorFallback error={error} resetError={() => this.setState({ error: undefined })} />;
  }
}
