#pragma once

#include "engine/core/gradient.h"
#include "metagame/clubs/club_slam.h"
#include "ui/kit/animated_button.h"
#include "ui/theme/widgets.h"

namespace metagame {
struct ClubSummary;
}

namespace ui {

class DateCountdown;

// One club of the group on its step of the podium.
class ClubSlamPodiumClubView : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{92, 212};
  static ClubSlamPodiumClubView& Create(theme::Parent parent);

  void Setup(const metagame::ClubSlamPodiumClub& club, const core::Gradient* light);  // null: no light

 private:
  core::Ref<Image> _light, _step, _badge, _change;
  core::Ref<Text> _points, _rank;
};

// The top of the slam's tab: the player's club, the divisions that it may move to, the time left, and the
// podium.
class ClubSlamInfoTickerView : public core::Behaviour {
 public:
  static constexpr core::Vector2 Size{1045, 260};
  static ClubSlamInfoTickerView& Create(theme::Parent parent);

  core::Event<> PodiumClicked;

  RectTransform& Podium() const { return *_podium; }
  void SetupClub(const metagame::ClubSummary& club, std::string_view divisionKey, core::Gradient colors);
  // An empty key means that there is no such division.
  void SetupLevelling(std::string_view nextDivisionKey, std::string_view previousDivisionKey);
  void SetupCycle(const metagame::ClubSlamCycle& cycle, metagame::ClubSlamStatus status);
  void SetRemainingTime(int64_t seconds);

 private:
  core::Ref<Image> _badge, _promote, _demote;
  core::Ref<Text> _name, _division, _status, _noRankings;
  core::Ref<DateCountdown> _countdown;
  core::Ref<RectTransform> _podium;
  std::vector<core::Ref<ClubSlamPodiumClubView>> _clubs;
  std::string _clubId;
  core::Gradient _clubColors;
};

}  // namespace ui
