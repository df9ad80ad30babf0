#pragma once

#include "engine/core/date_time.h"
#include "engine/core/enumeration.h"

namespace json {
class Value;
}

namespace metagame {

ENUM(ClubCompetitionType, int32_t, NoCompetition, ClubLeagues, ClubSlam)

// An event that the back end announces together with the competition.
struct ClubSlamCurrentEvent {
  core::DateTime EndTime;
  std::string TitleKey, ContentKey;

  std::string EventIdentifier() const;  // key for remembering who has seen the event
  int64_t EndTimeTicks() const { return EndTime.ToUtc().UnixSeconds(); }
  bool ShouldShow(int64_t now) const { return now < EndTimeTicks(); }
};

// Which competition all clubs are in. Times are Unix seconds.
struct ClubCompetitionStatus {
  ClubCompetitionType CurrentCompetitionType = ClubCompetitionType::NoCompetition,
                      PreviousCompetitionType = ClubCompetitionType::NoCompetition;
  int64_t CurrentCompetitionEndTime = 0;
  int64_t CurrentCompetitionRewardEligibilityTime = 0;  // players who join a club later get no rewards
  std::optional<ClubSlamCurrentEvent> CurrentEvent;

  static ClubCompetitionStatus Read(const json::Value& data);  // null: no competition
};

// Announces that a competition has begun. If there is none, all texts are empty and the popup never shows.
struct ClubCompetitionAnnouncementPopup {
  static constexpr int32_t MinimumTour = 3;

  ClubCompetitionType Type = ClubCompetitionType::NoCompetition;
  int64_t EndTime = 0;

  std::string_view TabRedirectionKey() const;  // the tab that its button opens: "Social" or "MainMenu"
  std::string_view TitleKey() const;
  std::string_view ContentTextKey() const;
  std::string_view ButtonTextKey() const;
  std::string EventIdentifier() const { return std::string(core::Name(Type)) + std::to_string(EndTime); }
  bool ShouldShow(int64_t now, int32_t playerTour) const {
    return now < EndTime && playerTour >= MinimumTour;
  }
};

}  // namespace metagame
