#pragma once

#include "engine/ui/button.h"

namespace support {

// A button that opens a list of options below itself. At first, the first option is chosen.
class DropdownField : public core::Behaviour {
 public:
  static DropdownField& Create(core::Transform& parent, std::string name);

  core::Event<int32_t> OnValueChanged;
  void SetOptions(const std::vector<std::string>& texts);
  int32_t Value() const { return _value; }
  void SetValue(int32_t index);  // doesn't raise OnValueChanged
  void SetInteractible(bool interactible);

 private:
  void Toggle();

  core::Ref<ui::Button> _head;
  core::Ref<core::SceneObject> _list;
  std::vector<std::string> _texts;
  std::vector<core::Connection> _clicks;
  int32_t _value = 0;
};

}  // namespace support
