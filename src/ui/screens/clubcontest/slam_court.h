#pragma once

#include "metagame/clubs/club_slam.h"
#include "ui/kit/animated_button.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

namespace assets {
struct CourtTypeCustomization;
}

namespace ui {

// One of the day's courts in the slam's park. Its flag shows the court's prize, or that it was won, and the
// court's attribute.
class ClubSlamCourtView : public AnimatedButton {
 public:
  // The court is 440 times `scale` wide. The flag above it always has the same size.
  static ClubSlamCourtView& Create(theme::Parent parent, metagame::ClubSlamCourt court,
                                   const assets::CourtTypeCustomization& look, const LocalizedString& name,
                                   float scale);

  metagame::ClubSlamCourt Court() const { return _court; }
  void SetupCourt(const metagame::ClubSlamCourtData& court, int64_t now);

 private:
  metagame::ClubSlamCourt _court{};
  core::Ref<Image> _flag;
  core::Ref<Text> _header, _type, _attribute;
  std::string _attributeKey;
};

// A box with the rewards of a match on a court.
class ClubSlamRewardHolderView : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{420, 236};
  static ClubSlamRewardHolderView& Create(theme::Parent parent, std::string name,
                                          std::string_view captionKey);

  void SetupView(const metagame::ClubSlamMatchReward& reward, bool softCurrencyRewardEnabled);
  void SetSpBooster(bool isDoubled);

 private:
  core::Ref<Image> _coins, _doubled;
  core::Ref<Text> _points;
  int32_t _slamPoints = 0;
};

}  // namespace ui
