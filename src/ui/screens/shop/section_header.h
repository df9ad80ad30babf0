#pragma once

#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

namespace ui {

class AnimatedClock;

// What stands over a section.
struct ShopHeading {
  LocalizedString Title, Subtitle;  // without a title there is none
  std::string Picture, Background;  // before the title, and behind it all; empty: none
  theme::Tone Tone = theme::Tone::Player;
  core::Color Ink = core::Color::White, SubtitleInk = theme::Pale;
  std::function<int64_t()> TimeLeft;  // seconds; null: it doesn't end
};

// The name of a section on its colour, and what there is to say of it. A clock runs until it is over, and then hides
// with the words beside it.
class ShopSectionHeader : public core::Behaviour {
 public:
  static constexpr float Height = 104;
  static ShopSectionHeader& Create(theme::Parent parent);

  core::Event<> Ended;  // the clock

  void Setup(ShopHeading heading);

 protected:
  void Update() override;

 private:
  void ShowTime(int64_t seconds);

  ShopHeading _heading;
  int64_t _shownTime = -1;
  core::Ref<Image> _background, _plate, _picture;
  core::Ref<Text> _title, _description, _time;
  core::Ref<AnimatedClock> _clock;
};

}  // namespace ui
