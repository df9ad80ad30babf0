#pragma once

#include "ui/theme/widgets.h"

namespace ui {

// Coins or gems that shoot out of a bag in a fan, and rush to the place where their card appears.
class CoinFan : public core::Behaviour {
 public:
  static constexpr float Seconds = 0.8f;  // duration of the flight

  // Positions are relative to the parent's centre.
  static CoinFan& Create(theme::Parent parent, std::string_view icon, core::Vector2 from, core::Vector2 to);

  // Call when the card appears: a few coins keep drifting beside it. If there is a `ground`, others lie at
  // that height.
  void Rest(std::optional<float> ground);

 protected:
  void Update() override;

 private:
  void Fly(Image& coin, size_t index) const;
  void Drift(Image& coin, size_t index) const;

  std::vector<core::Ref<Image>> _coins;
  core::Vector2 _from, _to;
  float _elapsed = 0;
  bool _rests = false;
};

}  // namespace ui
