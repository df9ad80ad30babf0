#pragma once

#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

namespace ui {

class AnimatedClock;

// The heading of a section.
struct ShopHeading {
  LocalizedString Title, Subtitle;  // if Title is empty, there is no heading
  std::string Picture, Background;  // before the title; behind the whole heading; may be empty
  theme::Tone Tone = theme::Tone::Player;
  core::Color Ink = core::Color::White, SubtitleInk = theme::Pale;
  std::function<int64_t()> TimeLeft;  // in seconds; null: no end
};

// A section's name in the section's colour, with a subtitle. Clock and subtitle disappear when time is up.
class ShopSectionHeader : public core::Behaviour {
 public:
  static constexpr float Height = 104;
  static ShopSectionHeader& Create(theme::Parent parent);

  core::Event<> Ended;  // the time has run out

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
