#include "engine/ui/toggle.h"

namespace ui {

void Toggle::SetOn(bool on) {
  if (on == _isOn) return;
  _isOn = on;
  ShowState();
  const core::Ref<Toggle> self = this;
  if (const auto* group = GetObject().GetInParents<ToggleGroup>(); group && on)
    for (Toggle* other : group->GetObject().GetAllInChildren<Toggle>(core::Including::Inactive))
      if (other != this && other->IsAlive()) other->SetOn(false);
  if (self) Changed(on);
}

void Toggle::OnClick(const Pointer&) {
  if (!IsInteractable()) return;
  const auto* group = GetObject().GetInParents<ToggleGroup>();
  if (!_isOn || !group || group->allowsNone) SetOn(!_isOn);
}

void Toggle::ShowState() {
  if (mark) mark->SetEnabled(_isOn);
}

}  // namespace ui
