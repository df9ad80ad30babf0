#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/ref.h"

namespace core {
class Tween;
}
namespace ui {
class Image;
class Text;
struct LocalizedString;
namespace theme {
struct Tone;
}
}  // namespace ui

namespace presentation {

// The umpire's word on a reviewed ball, across the lower edge of the review's card.
class VerdictStamp : public core::Behaviour {
 public:
  static VerdictStamp& Create(core::Transform& parent);  // `parent` fills the screen
  void Show(const ui::LocalizedString& word, const ui::theme::Tone& tone, std::function<void()> landed);

 private:
  core::Ref<ui::Image> _plate;
  core::Ref<ui::Text> _word;
  core::Ref<core::Tween> _running;
};

}  // namespace presentation
