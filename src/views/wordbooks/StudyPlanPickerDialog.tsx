import { useState } from 'react'
import { GroupPanel } from '#/ui/panel'
import { BottomSheetActions } from '#/ui/sheet'
import { getStudyPlan, StudyPlanWheels } from './StudyPlanWheels'

interface StudyPlanPickerDialogProps {
  wordsPerDay: number
  /** Without a number the old one stays. */
  onClose: (wordsPerDay?: number) => void
}

/** For a sheet: how many new words a day. */
export function StudyPlanPickerDialog({ wordsPerDay, onClose }: StudyPlanPickerDialogProps) {
  const [plan, setPlan] = useState(getStudyPlan(wordsPerDay))
  return (
    <>
      <GroupPanel padding="16px 8px 8px" radius={12}>
        <StudyPlanWheels title="Words per study session" plan={plan} onChange={setPlan} />
      </GroupPanel>
      <BottomSheetActions onCancel={() => onClose()} onConfirm={() => onClose(plan)} />
    </>
  )
}
