#pragma once

#include "ui/screens/signaturemoves/move_attributes.h"
#include "ui/theme/widgets.h"

namespace ui {

// Creates three dots, of which `count` are filled.
Image& CreateDots(theme::Parent parent, int32_t count, float size);

// An attribute that a move raises: its icon, names and value, which can also be shown for another level. A
// touch explains the attribute.
class SignatureMoveAttributeViewController : public core::Behaviour {
 public:
  static SignatureMoveAttributeViewController& Create(theme::Parent parent, core::Transform& tooltipHolder);

  void Setup(const SignatureMoveAttributeData& current);
  void Show(const SignatureMoveAttributeData* other);  // the value at another level; null: at the current one
  void ShowStrength(int32_t strength);                 // 1 to 3 dots, compared with other moves

 private:
  void ShowTooltip();

  std::optional<ItemAttributeData> _attribute;
  core::Ref<core::Transform> _tooltipHolder;
  core::Ref<Image> _icon;
  core::Ref<Text> _title, _subtitle, _value;
  std::string _currentValue;
};

}  // namespace ui
