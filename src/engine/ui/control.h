#pragma once

#include "engine/ui/pointers.h"

namespace ui {

// A widget that answers touches, unless it or a group around it is switched off.
class Control : public core::Behaviour, public PressHandler {
 public:
  ~Control() override;
  bool IsInteractable() const;
  void SetInteractable(bool interactable);

 protected:
  virtual void InteractableChanged() {}  // called by SetInteractable, to look different

 private:
  bool _interactable = true;
};

}  // namespace ui
