/*
 * Translates each of the umpire's calls into a text key and a stamp color, which all go through
 * Call. PointAt only stores a position, so it must come before the Play method whose word belongs
 * there.
 */
#pragma once

#include "engine/core/behaviour.h"
#include "presentation/hud/messages/message_views.h"
#include "ui/theme/colors.h"

namespace presentation {

class RefereeMessageVFX;
class VerdictStamp;

class RefereeMessageView : public core::Behaviour, public IRefereeMessageView {
 public:
  void PointAt(core::Vector3 bounce) override { _bounce = bounce; }
  // The only call stamped in green; the others take the default, red.
  void PlayInAnimation() override { Call("referee_message_in", ui::theme::Tone::Green); }
  void PlayOutAnimation() override { Call("referee_message_out"); }
  void PlayMissAnimation() override { Call("referee_message_miss"); }
  void PlayFaultAnimation() override { Call("referee_message_fault"); }
  void PlayNetAnimation() override { Call("referee_message_net"); }
  void PlayLetAnimation() override { Call("let_text"); }

 private:
  friend class GameplayAssetsFactory;
  // While a line review shows, its card gets the word as a stamp.
  void Call(std::string_view key, const ui::theme::Tone& stamp = ui::theme::Tone::Red);

  core::Ref<RefereeMessageVFX> _refereeMessageVfx;
  core::Ref<VerdictStamp> _stamp;
  // Set by PointAt and taken by the next Call, whichever way that shows its word.
  std::optional<core::Vector3> _bounce;
};

}  // namespace presentation
