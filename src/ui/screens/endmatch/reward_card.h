#pragma once

#include "ui/theme/widgets.h"

namespace ui {

// A reward of the match: a picture, the amount, and below it whose it is or where it comes from.
class RewardCard : public core::Behaviour {
 public:
  static RewardCard& Create(theme::Parent parent, std::string name, std::string_view icon,
                            const theme::Tone& tone);

  void SetTone(const theme::Tone& tone);
  Image& Icon() const { return *_icon; }
  Text& Amount() const { return *_amount; }
  Text& Foot() const { return *_foot; }
  void HideFoot();

 private:
  core::Ref<Image> _icon;
  core::Ref<Text> _amount, _foot;
};

}  // namespace ui
