#pragma once

#include "engine/core/behaviour.h"
#include "presentation/hud/messages/message_views.h"

namespace presentation {

class RefereeMessageVFX;

class RefereeMessageView : public core::Behaviour, public IRefereeMessageView {
 public:
  void PointAt(core::Vector3 bounce) override { _bounce = bounce; }
  void PlayInAnimation() override { Call("referee_message_in"); }
  void PlayOutAnimation() override { Call("referee_message_out"); }
  void PlayMissAnimation() override { Call("referee_message_miss"); }
  void PlayFaultAnimation() override { Call("referee_message_fault"); }
  void PlayNetAnimation() override { Call("referee_message_net"); }
  void PlayLetAnimation() override { Call("let_text"); }

 private:
  friend class GameplayAssetsFactory;
  void Call(std::string_view key);

  core::Ref<RefereeMessageVFX> _refereeMessageVfx;
  std::optional<core::Vector3> _bounce;
};

}  // namespace presentation
