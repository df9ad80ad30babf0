#pragma once

#include "engine/core/behaviour.h"
#include "engine/core/vector.h"

namespace ui {

// Icons pop out where the player earned something and fly to the matching counter, which goes up as each icon
// lands. Positions are in the canvases' world space. Each instance runs one burst; its creator destroys it.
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
                                LandCallback callback);  // follows a moving `destination`
  void SetCompletionCallback(std::function<void()> callback) { _completionCallback = std::move(callback); }
  void SetHapticsEnabled(bool enabled) { _hapticsEnabled = enabled; }
  void SetDepth(float depth);
  void SetDelay(float seconds) { _animationDelay = seconds; }

  void RunCoins() { Run("coin"); }
  void RunGems() { Run("gem"); }
  void RunQuestPoint() { Run("medal"); }
  void RunRewardTrackPoints() { Run("star"); }
  // `ticket3D` is the icon of a ticket that spins as it flies. If empty, a plain ticket flies.
  void RunTicket(core::Vector2 originOffset, std::string_view ticket3D = "");

  float GetAnimationTimeLeft() const;
  void Cleanup();  // freezes the icons; no further callbacks

 private:
  void Run(std::string_view icon, core::Vector2 originOffset = {});
  void AddIcon(int32_t index, int32_t count, std::string_view icon, core::Vector2 from);
  void Land(core::SceneObject& icon);

  int32_t _amount = 0, _icons = 0, _landed = 0;
  core::Vector2 _origin;
  std::function<core::Vector2()> _destination;
  float _animationDelay = 0;
  bool _hapticsEnabled = true, _turns = false;
  // Shared, so that Land can keep the callback alive during the call. A copy of it would lose what it counts.
  std::shared_ptr<LandCallback> _callback;
  std::function<void()> _completionCallback;
  double _end = 0;  // game time
};

}  // namespace ui
