#pragma once

#include "engine/core/date_time.h"
#include "engine/core/enumeration.h"

namespace json {
class Value;
}

namespace metagame {

ENUM(ClubCompetitionType, int32_t, NoCompetition, ClubLeagues, ClubSlam)

// What the back end announces beside a competition.
struct ClubSlamCurrentEvent {
  core::DateTime EndTime;
  std::string TitleKey, ContentKey;

  std::string EventIdentifier() const;  // remembers who has seen it
  int64_t EndTimeTicks() const { return EndTime.ToUtc().UnixSeconds(); }
  bool ShouldShow(int64_t now) const { return now < EndTimeTicks(); }
};

// Which competition all clubs are in. Times are Unix seconds.
struct ClubCompetitionStatus {
  ClubCompetitionType CurrentCompetitionType = ClubCompetitionType::NoCompetition,
                      PreviousCompetitionType = ClubCompetitionType::NoCompetition;
  int64_t CurrentCompetitionEndTime = 0;
  int64_t CurrentCompetitionRewardEligibilityTime = 0;  // who joins his club later gets no rewards
  std::optional<ClubSlamCurrentEvent> CurrentEvent;

  static ClubCompetitionStatus Read(const json::Value& data);  // of null: no competition
};

// Tells that a competition has begun. It has no texts when there is none, and never shows then.
struct ClubCompetitionAnnouncementPopup {
  static constexpr int32_t MinimumTour = 3;

  ClubCompetitionType Type = ClubCompetitionType::NoCompetition;
  int64_t EndTime = 0;

  std::string_view TabRedirectionKey() const;  // where its button leads: "Social", "MainMenu"
  std::string_view TitleKey() const;
  std::string_view ContentTextKey() const;
  std::string_view ButtonTextKey() const;
  std::string EventIdentifier() const { return std::string(core::Name(Type)) + std::to_string(EndTime); }
  bool ShouldShow(int64_t now, int32_t playerTour) const {
    return now < EndTime && playerTour >= MinimumTour;
  }
};

}  // namespace metagame
