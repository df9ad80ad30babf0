#pragma once

#include "ui/screens/signaturemoves/move_attributes.h"
#include "ui/theme/widgets.h"

namespace ui {

// So many of three dots.
Image& CreateDots(theme::Parent parent, int32_t count, float size);

// What a move raises: icon, names and value, which may show as it will be at another level. A touch explains it.
class SignatureMoveAttributeViewController : public core::Behaviour {
 public:
  static SignatureMoveAttributeViewController& Create(theme::Parent parent, core::Transform& tooltipHolder);

  void Setup(const SignatureMoveAttributeData& current);
  void Show(const SignatureMoveAttributeData* other);  // at another level; null: as it is
  void ShowStrength(int32_t strength);                 // beside other moves': 1 to 3

 private:
  void ShowTooltip();

  std::optional<ItemAttributeData> _attribute;
  core::Ref<core::Transform> _tooltipHolder;
  core::Ref<Image> _icon;
  core::Ref<Text> _title, _subtitle, _value;
  std::string _currentValue;
};

}  // namespace ui
