import { Component, type ReactNode } from 'react';

type ContainedProps = {
  /** What is drawn: when that changes, it gets another chance. */
  readonly record?: unknown;
  /** Stands in its place when it cannot be drawn, and may let it try again. */
  readonly instead: ReactNode | ((tryAgain: () => void) => ReactNode);
  readonly children: ReactNode;
};

/** A row, a column or an overlay that takes nothing else with it when its record makes no sense. */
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
