/** Whether something is shown: an eye, crossed out while a tap hides it. */
export const EyeIcon = ({ isCrossed }: { isCrossed: boolean }) => (
  <svg
    width="24"
    height="24"
    viewBox="0 0 24 24"
    fill="none"
    stroke="currentColor"
    strokeWidth="1.8"
    strokeLinecap="round"
    strokeLinejoin="round"
    aria-hidden="true"
  >
    <path d="M2.5 12S6 5.5 12 5.5 21.5 12 21.5 12 18 18.5 12 18.5 2.5 12 2.5 12z" />
    <circle cx="12" cy="12" r="3" />
    {isCrossed && <path d="M4.5 4.5l15 15" />}
  </svg>
)
