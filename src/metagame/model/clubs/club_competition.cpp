/*
 * Reads which competition the clubs are in and supplies the texts that announce it. The JSON goes
 * into a private Status with plain names and dates, which ClubCompetitionStatus::Read turns into
 * enum values and Unix seconds. The popup's getters share one table, indexed by the competition's
 * type and the kind of text.
 */
#include "metagame/model/clubs/club_competition.h"

#include "engine/core/fields.h"

namespace metagame {
namespace {

struct Status {
  std::string currentCompetitionType, previousCompetitionType;
  core::DateTime currentCompetitionEndTime, currentCompetitionRewardEligibilityTime;
  std::optional<ClubSlamCurrentEvent> currentEvent;
};

}  // namespace
}  // namespace metagame

using json::Optional;

FIELDS(metagame::ClubSlamCurrentEvent, {"endTime", &R::EndTime}, {"titleKey", &R::TitleKey},
       {"contentKey", &R::ContentKey})
FIELDS(metagame::Status, {"currentCompetitionType", &R::currentCompetitionType, Optional},
       {"previousCompetitionType", &R::previousCompetitionType, Optional},
       {"currentCompetitionEndTime", &R::currentCompetitionEndTime},
       {"currentCompetitionRewardEligibilityTime", &R::currentCompetitionRewardEligibilityTime},
       {"currentEvent", &R::currentEvent, Optional})

namespace metagame {

namespace {

// An unknown or missing name counts as no competition, so a new kind of competition doesn't make
// reading fail.
ClubCompetitionType TypeNamed(std::string_view name) {
  if (name == "clubLeagues") return ClubCompetitionType::ClubLeagues;
  return name == "clubSlam" ? ClubCompetitionType::ClubSlam : ClubCompetitionType::NoCompetition;
}

// The order is that of the columns in the table of TextOf.
enum Text : uint8_t { Tab, Title, Content, Button };

std::string_view TextOf(ClubCompetitionType type, Text text) {
  // Rows follow the order of ClubCompetitionType, and the first one, for NoCompetition, has only
  // empty texts. The assertion catches a type without a row, but not rows in the wrong order.
  static constexpr std::string_view texts[][4] = {
      {},
      {"MainMenu", "club_leagues_is_back_title", "club_leagues_is_back_content",
       "clubslam_announcement_popup_got_it"},
      {"Social", "club_slam_new_cycle_popup_title", "club_slam_new_cycle_popup_text",
       "club_slam_new_cycle_popup_button"}};
  static_assert(std::size(texts) == core::MemberCount<ClubCompetitionType>());
  return texts[static_cast<size_t>(type)][text];
}

}  // namespace

// The end time is part of the key, so an event that returns under the same title but ends at
// another time counts as a new one.
std::string ClubSlamCurrentEvent::EventIdentifier() const {
  return TitleKey + EndTime.Format("MM/dd/yyyy HH:mm:ss");
}

ClubCompetitionStatus ClubCompetitionStatus::Read(const json::Value& data) {
  // Anything but an object, such as null, gives the default status: no competition, and times of
  // 0.
  if (!data.IsObject()) return {};
  auto status = json::Read<Status>(data, json::Complete, "the clubs' competition");
  return {.CurrentCompetitionType = TypeNamed(status.currentCompetitionType),
          .PreviousCompetitionType = TypeNamed(status.previousCompetitionType),
          .CurrentCompetitionEndTime = status.currentCompetitionEndTime.ToUtc().UnixSeconds(),
          .CurrentCompetitionRewardEligibilityTime =
              status.currentCompetitionRewardEligibilityTime.ToUtc().UnixSeconds(),
          .CurrentEvent = std::move(status.currentEvent)};
}

std::string_view ClubCompetitionAnnouncementPopup::TabRedirectionKey() const { return TextOf(Type, Tab); }
std::string_view ClubCompetitionAnnouncementPopup::TitleKey() const { return TextOf(Type, Title); }
std::string_view ClubCompetitionAnnouncementPopup::ContentTextKey() const { return TextOf(Type, Content); }
std::string_view ClubCompetitionAnnouncementPopup::ButtonTextKey() const { return TextOf(Type, Button); }

}  // namespace metagame
