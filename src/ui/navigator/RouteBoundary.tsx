import { Component, type ReactNode } from 'react'

interface RouteBoundaryProps {
  /** Takes the place of what can't be drawn. */
  fallback: ReactNode
  children: ReactNode
}

/** A page that breaks stands alone: the others live on, and the way back works. */
export class RouteBoundary extends Component<RouteBoundaryProps, { isBroken: boolean }> {
  override state = { isBroken: false }

  static getDerivedStateFromError() {
    return { isBroken: true }
  }

  override render() {
    return this.state.isBroken ? this.props.fallback : this.props.children
  }
}
