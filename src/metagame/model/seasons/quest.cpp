/*
 * Turns a quest document into a Quest and back, and derives what the UI shows for it: main reward,
 * remaining time, icon and text parameter. Read parses into QuestData, converts the texts to
 * enumerations and then looks up the points in the two configs by type and difficulty. Those
 * points are not written back, so a change of config takes effect at the next Read. The remaining
 * methods compute their answers from the stored fields and the configs passed in, and change
 * nothing.
 */
#include "metagame/model/seasons/quest.h"

#include "engine/core/date_time.h"
#include "engine/core/fields.h"
#include "engine/core/text.h"
#include "foundation/time/clock.h"
#include "metagame/model/items/item_config_collection.h"
#include "metagame/model/items/skin_config.h"
#include "metagame/model/seasons/metagame_quests_config.h"

namespace metagame {
namespace {

// Holds the fields whose form in the document differs from that in Quest: names instead of
// enumerations, and a date instead of seconds.
struct QuestData : Quest {
  std::string questClass, questDifficulty;
  PackReward reward;
  core::DateTime expiresAt;
};

}  // namespace
}  // namespace metagame

using enum json::Mark;

FIELDS(metagame::QuestData, {"id", &R::Id, Optional}, {"templateId", &R::TemplateId, Optional},
       {"seasonId", &R::SeasonId, Optional}, {"parameters", &R::Parameters},
       {"class", &R::questClass, Optional}, {"difficulty", &R::questDifficulty, Optional},
       {"score", &R::Score}, {"targetScore", &R::TargetScore}, {"claimed", &R::Claimed},
       {"rerolled", &R::Rerolled}, {"rewards", &R::reward}, {"expiresAt", &R::expiresAt})

namespace metagame {

// The order of the checks decides for mixed rewards: 50 hard and 200 soft currency count as
// HardCurrency, and GetMainRewardAmount then gives 50.
QuestRewardType QuestRewards::GetMainRewardType() const {
  if (Reward.HasHardCurrency()) return QuestRewardType::HardCurrency;
  if (Reward.HasSoftCurrency()) return QuestRewardType::SoftCurrency;
  if (!Reward.Items.empty()) return QuestRewardType::Items;
  if (!Reward.Chests.empty()) return QuestRewardType::Chests;
  return Reward.Tickets.empty() ? QuestRewardType::Null : QuestRewardType::Tickets;
}

int32_t QuestRewards::GetMainRewardAmount() const {
  switch (GetMainRewardType()) {
    case QuestRewardType::HardCurrency: return Reward.HardCurrency;
    case QuestRewardType::SoftCurrency: return Reward.SoftCurrency;
    case QuestRewardType::Items: return Reward.ItemReward().Quantity;
    case QuestRewardType::Chests: return Reward.ChestReward().Quantity;
    case QuestRewardType::Tickets: return Reward.TicketReward().Quantity;
    default: return 0;
  }
}

Quest Quest::Read(const json::Value& data, const MetagameQuestsConfig& quests,
                  const MetagameRewardTrackConfig& rewardTrack, std::string_view group) {
  auto quest = json::Read<QuestData>(data, json::Complete, "quest " + json::ToText(data["id"]));
  quest.Type = QuestUtils::StringToQuestType(quest.questClass);
  quest.Difficulty = QuestUtils::StringToQuestDifficulty(quest.questDifficulty);
  // Type and Difficulty must be set before this, as both lookups use them.
  quest.Rewards = {quests.GetQuestChestPoints(group, quest.Type, quest.Difficulty),
                   rewardTrack.GetQuestPoints(quest.Type, quest.Difficulty), std::move(quest.reward)};
  quest.ExpiresAtUnixTimestamp = quest.expiresAt.UnixSeconds();
  // Returning a Quest slices off the extra fields of QuestData, so anything needed later must have
  // been converted by now.
  return quest;
}

json::Value Quest::Write() const {
  return json::From(QuestData{*this, std::string(QuestUtils::QuestTypeToString(Type)),
                              std::string(QuestUtils::QuestDifficultyToString(Difficulty)), Rewards.Reward,
                              core::DateTime::FromUnixSeconds(ExpiresAtUnixTimestamp)});
}

// The view points into TemplateId, so it must not outlive the quest or a change of that field.
std::string_view Quest::BaseTemplateId() const {
  std::string_view id = TemplateId;
  if (id.starts_with(kSeasonalTemplatePrefix)) id.remove_prefix(kSeasonalTemplatePrefix.size());
  return id;
}

// A quest is expired from the very second of its timestamp, since the difference is 0 then.
int64_t Quest::RemainingTimeInSeconds(const foundation::IClock& clock) const {
  return std::max<int64_t>(ExpiresAtUnixTimestamp - clock.Now(), 0);
}

// If either season is unknown, the quest is not treated as an old one.
bool Quest::IsFromPreviousSeason(std::string_view currentSeasonId) const {
  return !SeasonId.empty() && !currentSeasonId.empty() && SeasonId != currentSeasonId;
}

std::string_view Quest::IconType(const MetagameQuestsConfig& quests, std::string_view tourId) const {
  const auto& icons = quests.QuestIconTypes(tourId);
  const auto icon = icons.find(BaseTemplateId());
  return icon == icons.end() ? std::string_view() : icon->second;
}

namespace {

// Turns "Quick Catch" into "quick_catch", as text keys have it.
std::string KeyPart(std::string_view text) {
  std::string key(text);
  // The cast to uint8_t is needed because std::tolower is undefined for negative values, which
  // bytes outside ASCII can have as char.
  for (char& c : key) c = c == ' ' ? '_' : static_cast<char>(std::tolower(static_cast<uint8_t>(c)));
  return key;
}

bool IsStroke(std::string_view text) {
  return text == "serve" || text == "forehand" || text == "backhand" || text == "volley";
}

}  // namespace

QuestParameter Quest::GetParameter(
    const ItemConfigCollection& items, const SkinConfigCollection& skins,
    const std::function<std::string(const std::string& itemId)>& itemNameKey) const {
  if (Parameters.empty()) return {};
  const auto& [kind, raw] = Parameters.AtIndex(0);
  // Strokes are tested first, so a stroke's name stays as it is even if an item has the same id.
  // For items, the branches below work on the name's key.
  const std::string value = !IsStroke(raw) && items.HasItem(raw) ? itemNameKey(raw) : raw;
  if (kind.find("Tour") != kind.npos && value.size() > 4) return {.Key = value.substr(4)};
  // Without a '-', find gives npos and substr keeps the whole value. "hero-2" becomes "hero".
  if (kind == "playerCharacter") return {.Key = KeyPart(value.substr(0, value.find('-')))};
  if (kind == "playerString") return {.Key = KeyPart(value)};
  if (kind == "playerItemType") return {.Key = "type_" + KeyPart(value) + "_string"};
  if (kind == "playerSkin" && skins.HasSkin(value)) {
    const SkinConfig& skin = skins.GetSkinConfig(value);
    return {.Key = KeyPart(skin.SkinLocalizationKey), .ItemId = skin.EquippableItemId};
  }
  // Skins that the collection doesn't know end up here too. "critical" gives
  // "attribute_critical_buff_label".
  if (kind == "playerStringSkill" || kind == "playerSkin")
    return {.Key = "attribute_" + KeyPart(value) + (value == "critical" ? "_buff" : "") + "_label"};
  if (IsStroke(value)) return {.Key = "attribute_" + value + "_label"};
  // Uses raw because value may be a text key by now, while Text is shown unchanged.
  return {.Text = raw};
}

}  // namespace metagame
