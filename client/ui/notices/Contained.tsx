import { Component, type ReactNode } from 'react';

type ContainedProps = {
  /** The data that the content shows. After an error, the content renders again when this data changes. */
  readonly record?: unknown;
  /** Shown if rendering fails. May offer to try again. */
  readonly instead: ReactNode | ((tryAgain: () => void) => ReactNode);
  readonly children: ReactNode;
};

/**
 * Error boundary for a row, column or overlay. If rendering fails, for example because of invalid data, the rest
 * of the page keeps working.
 */
export class Contained extends Component<ContainedProps, { readonly hasFailed: boolean }> {
  override state = { hasFailed: false };

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  override componentDidUpdate(before: ContainedProps) {
    if (this.state.hasFailed && before.record !== this.props.record) this.tryAgain();
  }

  private readonly tryAgain = () => this.setState({ hasFailed: false });

  override render() {
    const { instead, children } = this.props;
    if (!this.state.hasFailed) return children;
    return typeof instead === 'function' ? instead(this.tryAgain) : instead;
  }
}
