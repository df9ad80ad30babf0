#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/vector.h"

namespace ui {

// Icons pop out where something was earned and fly to the counter that takes it, which goes up as each lands.
// Places are those of the canvases' world. For one burst; whoever made it destroys it.
//
//   auto& burst = CurrencyAnimationBehaviour::Create(depth);
//   burst.SetupWithTargetTransform(45, origin, counter, [this](int32_t share, auto) { Add(share); });
//   burst.RunCoins();
class CurrencyAnimationBehaviour : public core::Behaviour {
 public:
  using LandCallback = std::function<void(int32_t share, core::Vector2 place)>;
  static CurrencyAnimationBehaviour& Create(float depth);  // on a canvas of its own

  int32_t maxAmount = 20;                                    // of icons
  float firstAnimationTime = 0.5f, secondAnimationTime = 1;  // popping out, flying; seconds

  void SetupWithTargetPosition(int32_t amount, core::Vector2 origin, core::Vector2 destination,
                               LandCallback callback);
  void SetupWithTargetTransform(int32_t amount, core::Vector2 origin, core::Transform& destination,
                                LandCallback callback);  // also while it moves
  void SetCompletionCallback(std::function<void()> callback) { _completionCallback = std::move(callback); }
  void SetHapticsEnabled(bool enabled) { _hapticsEnabled = enabled; }
  void SetDepth(float depth);
  void SetDelay(float seconds) { _animationDelay = seconds; }

  void RunCoins() { Run("coin"); }
  void RunGems() { Run("gem"); }
  void RunQuestPoint() { Run("medal"); }
  void RunRewardTrackPoints() { Run("star"); }
  // `ticket3D`: a picture that turns in space; empty: a plain ticket.
  void RunTicket(core::Vector2 originOffset, std::string_view ticket3D = "");

  float GetAnimationTimeLeft() const;
  void Cleanup();  // stops it where it stands; nothing more is called

 private:
  void Run(std::string_view icon, core::Vector2 originOffset = {});
  void AddIcon(int32_t index, int32_t count, std::string_view icon, core::Vector2 from);
  void Land(core::SceneObject& icon);

  int32_t _amount = 0, _icons = 0, _landed = 0;
  core::Vector2 _origin;
  std::function<core::Vector2()> _destination;
  float _animationDelay = 0;
  bool _hapticsEnabled = true, _turns = false;
  std::shared_ptr<LandCallback> _callback;  // it may count
  std::function<void()> _completionCallback;
  double _end = 0;  // game time
};

}  // namespace ui
