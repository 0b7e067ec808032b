/*
 * Live examples of the dialogs and setting rows, each under the title that describes it. The
 * entries call hooks, so each has to be rendered as a component of its own. Those for dialogs draw
 * a button that opens one through the `Dialogs` service; the setting rows stand directly on the
 * page and share their state.
 */
import { useState } from 'react'
import { useService } from '#/base/react'
import { Button, TextField } from '#/ui/controls'
import styles from '#/ui/controls/specimens.module.css'
import { DialogPanel } from './DialogPanel'
import { Dialogs } from './Dialogs'
import { SliderOption } from './SliderOption'
import { SwitchOption } from './SwitchOption'
import { LoadingDialogTextNotifier } from './TextLoadingDialog'

export const specimens = {
  'Notice dialog': () => {
    const dialogs = useService(Dialogs)
    const [answer, setAnswer] = useState('')
    const ask = async () => {
      const isConfirmed = await dialogs.showNoticeDialog({
        title: 'Delete book',
        message: 'This cannot be undone.',
        positiveText: 'Delete',
        negativeText: 'Cancel',
        isDestructive: true,
      })
      setAnswer(isConfirmed ? 'Deleted' : 'Kept')
    }
    // With a single button there is nothing to decide, so the answer is dropped.
    const tell = () => dialogs.showNoticeDialog({ message: 'The dictionary is up to date.', positiveText: 'OK' })
    return (
      <div className={styles.row}>
        <Button onClick={ask}>{'Ask'}</Button>
        <Button onClick={tell}>{'Tell'}</Button>
        {answer}
      </div>
    )
  },

  'Operation tip': () => {
    const dialogs = useService(Dialogs)
    const tip = { title: 'Operation Tip', message: 'Swipe to the left or right to move through the article.' }
    return <Button onClick={() => dialogs.showOperationTipDialog(tip)}>{'Open'}</Button>
  },

  'Loading dialog with a changing text (leave with the back key)': () => {
    const dialogs = useService(Dialogs)
    // The function makes one notifier for the component's whole life. A new one on each render
    // would leave the open dialog listening to an old one.
    const [notifier] = useState(() => new LoadingDialogTextNotifier(''))
    const open = () => {
      // Set at each opening, because the notifier still holds the last text of the time before.
      notifier.value = 'Downloading...'
      dialogs.showLoading(notifier)
      setTimeout(() => {
        notifier.value = 'Downloading...\n3 MB of 5 MB'
      }, 1000)
    }
    return <Button onClick={open}>{'Open'}</Button>
  },

  'Bottom dialog that follows the keyboard': () => {
    const dialogs = useService(Dialogs)
    return (
      <Button onClick={() => dialogs.showAutoAdapterBottomDialog('Name', ({ close }) => <NameForm onSave={close} />)}>
        {'Open'}
      </Button>
    )
  },

  'Setting rows': () => {
    const [speed, setSpeed] = useState(1)
    const [isOn, setOn] = useState(true)
    // Both sliders get this object, so moving one moves the other. A step is 2 / 20 = 0.1.
    const slider = { value: speed, max: 2, divisions: 20, label: speed.toFixed(2), onChange: setSpeed }
    return (
      <DialogPanel>
        <SliderOption title="Speed" valueText={`${speed}x`} isMajor {...slider} />
        <SliderOption title="Pause" valueText={`${speed} s`} {...slider} />
        <SwitchOption title="Repeat" value={isOn} onChange={setOn} />
      </DialogPanel>
    )
  },
}

/**
 * The name lives as long as the form is mounted; `onSave` doesn't receive it and here just closes
 * the dialog.
 */
function NameForm({ onSave }: { onSave: () => void }) {
  const [name, setName] = useState('')
  return (
    <DialogPanel>
      <TextField hintText="Name" value={name} onChange={setName} />
      <Button onClick={() => onSave()}>{'Save'}</Button>
    </DialogPanel>
  )
}
