import { Component, type ReactNode } from 'react';

type ContainedProps = {
  /** What is drawn: when that changes, it gets another chance. */
  readonly record: unknown;
  /** Stands in its place when it cannot be drawn. */
  readonly instead: ReactNode;
  readonly children: ReactNode;
};

/** A row that takes nothing else with it when its record makes no sense. */
export class Contained extends Component<ContainedProps, { readonly hasFailed: boolean }> {
  override state = { hasFailed: false };

  static getDerivedStateFromError() {
    return { hasFailed: true };
  }

  override componentDidUpdate(before: ContainedProps) {
    if (this.state.hasFailed && before.record !== this.props.record) this.setState({ hasFailed: false });
  }

  override render() {
    return this.state.hasFailed ? this.props.instead : this.props.children;
  }
}
