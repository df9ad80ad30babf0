#pragma once

#include "engine/ui/button.h"

namespace support {

// A choice that opens below its own button. The first option is there from the start.
class DropdownField : public core::Behaviour {
 public:
  static DropdownField& Create(core::Transform& parent, std::string name);

  core::Event<int32_t> OnValueChanged;
  void SetOptions(const std::vector<std::string>& texts);
  int32_t Value() const { return _value; }
  void SetValue(int32_t index);  // tells nobody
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
