#pragma once

#include "engine/core/event.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

namespace assets {
struct Look;
}

namespace ui {

class CharacterPicture;

// A giant who rises behind the line between both players, lays a hand on it and speaks.
class GiantOpponent : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{1760, 1344};  // of the picture, at 1200 units a metre

  static GiantOpponent& Create(theme::Parent behind);
  // Creates what is in front of the line: the fingers around the middle of their parent, the speech bubble on
  // the screen.
  void SetFront(theme::Parent fingers, theme::Parent screen);

  core::Event<> Leaned;  // the hand has come down

  void Rise(const assets::Look& look, const LocalizedString& message);  // silent if `message` is empty
  void FallSilent();
  void SetScale(float scale);

 private:
  class Fingers;
  core::Ref<CharacterPicture> _body;
  core::Ref<Fingers> _fingers;
  core::Ref<Image> _bubble;
  core::Ref<Text> _words;
};

}  // namespace ui
