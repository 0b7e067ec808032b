import { Component, type ReactNode } from 'react'

interface RouteBoundaryProps {
  /** What takes the place of that which can't be drawn. */
  fallback?: (error: unknown) => ReactNode
  children: ReactNode
}

/** A page that breaks stands alone: the others live on, and the way back works. */
export class RouteBoundary extends Component<RouteBoundaryProps, { broken?: { readonly error: unknown } }> {
  override state: { broken?: { readonly error: unknown } } = {}

  static getDerivedStateFromError(error: unknown) {
    return { broken: { error } }
  }

  override render() {
    const { broken } = this.state
    return broken ? this.props.fallback?.(broken.error) : this.props.children
  }
}
