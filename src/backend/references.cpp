#include "backend/references.h"

#include "engine/core/text.h"
#include "metagame/model/items/item_names.h"
#include "metagame/model/matches/metagame_bots_config.h"
#include "metagame/model/metagame_config_collection.h"

namespace backend {
namespace {

using Configs = metagame::MetagameConfigCollection;

struct Kind {
  std::string_view name;
  bool (*isKnown)(const Configs&, std::string_view id);
};
constexpr Kind kTour{"tour", [](const Configs& configs, std::string_view id) {
                       const auto& tours = *configs.TourConfig;
                       if (tours.IsTournamentTour(id))
                         tours.GetTerrainTypeByTourId(id);  // throws with the reason if the id is wrong
                       return tours.IsListed(id) || tours.IsClubSlamTour(id) || tours.IsTournamentTour(id);
                     }};
// An item, or a rarity, which stands for random items.
constexpr Kind kItem{"item", [](const Configs& configs, std::string_view id) {
                       return configs.ItemsConfig->HasItem(id) ||
                              metagame::MetagameItemRarityExtensions::GetRarity(id) !=
                                  metagame::ItemRarity::UNKNOWN;
                     }};
constexpr Kind kFirstForm{"card or move", [](const Configs& configs, std::string_view id) {
                            return configs.ItemsConfig->HasItem(id) ||
                                   configs.SignatureMovesConfig->SignatureMoveCollection().contains(id);
                          }};
constexpr Kind kBooster{"booster", [](const Configs& configs, std::string_view id) {
                          return configs.BoostersConfig->IsValidBooster(id);
                        }};
constexpr Kind kProduct{"product", [](const Configs& configs, std::string_view id) {
                          return configs.ShopConfig->Skus().contains(id);
                        }};
constexpr Kind kBotSkill{"skill of bots", [](const Configs& configs, std::string_view id) {
                           return std::ranges::count(configs.BotsConfig->GetBotSkills(), id) > 0;
                         }};

// What the ids in these members refer to, in any document. An id is a text, an item of a list, or an object's
// key.
constexpr std::pair<std::string_view, const Kind*> kMembers[] = {
    {"tour", &kTour},
    {"tourId", &kTour},
    {"minTour", &kTour},
    {"maxTour", &kTour},
    {"minTourId", &kTour},
    {"chestsTourId", &kTour},
    {"matchBagTourId", &kTour},
    {"perTour", &kTour},
    {"maxRerollsPerTour", &kTour},
    {"tours", &kTour},
    {"linkedTo", &kFirstForm},
    {"items", &kItem},
    {"fixedItems", &kItem},
    {"itemsLevel", &kItem},
    {"boosters", &kBooster},
    {"fixedBoosters", &kBooster},
    {"champions", &kItem},
    {"productSku", &kProduct},
    {"paidProductSku", &kProduct},
    {"skill", &kBotSkill},
    {"botSkillType", &kBotSkill},
};

void Check(const json::Value& value, const std::string& place, const Kind* kind, const Configs& configs) {
  const auto check = [&](std::string_view id) {
    const bool isLeftOpen = id.empty() || id.starts_with('<');  // a placeholder: "<character>"
    if (!kind || isLeftOpen) return;
    std::string why;
    try {
      if (kind->isKnown(configs, id)) return;
    } catch (const core::Error& error) {
      why = std::string(" (") + error.what() + ")";
    }
    throw core::Format(place + ": there is no " + std::string(kind->name) + " " + std::string(id) + why);
  };
  if (value.IsText()) check(value.Text());
  if (value.IsArray())
    for (const json::Value& item : value.Items()) Check(item, place, item.IsText() ? kind : nullptr, configs);
  if (!value.IsObject()) return;
  for (const json::Member& member : value.Members()) {
    check(member.key);
    const auto* named =
        std::ranges::find(kMembers, member.key, &std::pair<std::string_view, const Kind*>::first);
    Check(member.value, place + "/" + member.key, named == std::end(kMembers) ? nullptr : named->second,
          configs);
  }
}

// Members that their record's class doesn't read, but other code does. The first list names records in which
// this is true of all members, the second single members of any record.
constexpr std::string_view kOthersRecords[] = {"inventory/",           "offer/",
                                               "matchChest/",          "rewardsTrack/",
                                               "pop-a-barrel match/",  "customization/name",
                                               "customization/bundle", "customization/customOfferType"};
constexpr std::string_view kOthersMembers[] = {"skills",
                                               "numberOfDifferentItems",
                                               "tourId",
                                               "leagues",
                                               "gemsPerPointMultiplier",
                                               "weeklyPoints",
                                               "up",
                                               "down",
                                               "looks",
                                               "odds",
                                               "firstTickets",
                                               "firstPityDraws",
                                               "purchaseCountLimit",
                                               "lockedMultiplier"};

// If a member's name has one of these words, everything in it is a price or a prize.
constexpr std::string_view kAmounts[] = {"amount", "coin",   "copie", "cost",  "currency", "fee",
                                         "gem",    "gold",   "price", "prize", "quantity", "reward",
                                         "shard",  "ticket", "token", "winner"};

bool IsAmount(std::string_view member) {
  if (member == "earningsPerTourRange") return true;
  for (size_t begin = 0, end = 0; begin < member.size(); begin = end) {
    for (end = begin + 1; end < member.size() && !std::isupper(static_cast<uint8_t>(member[end]));) ++end;
    std::string word(member.substr(begin, end - begin));
    word[0] = static_cast<char>(std::tolower(word[0]));
    if (word.ends_with('s')) word.pop_back();  // "copies" becomes "copie"
    if (std::ranges::count(kAmounts, word)) return true;
  }
  return false;
}

void CheckAmounts(const json::Value& value, const std::string& place, bool isAmount) {
  if (isAmount && value.IsNumber() && value.Real() < 0)
    throw core::Format(place + ": " + json::ToText(value) + " is below zero");
  if (isAmount && value.IsText() && core::ParseNumber<double>(value.Text()))
    throw core::Format(place + ": \"" + value.Text() + "\" is a text, no number");
  if (value.IsArray())
    for (const json::Value& item : value.Items()) {
      const std::string id = json::ToText(item["id"].IsNull() ? item["packInfo"]["packId"] : item["id"]);
      CheckAmounts(item, id.empty() ? place : place + "/" + id, isAmount);
    }
  if (value.IsObject())
    for (const auto& [key, member] : value.Members())
      CheckAmounts(member, place + "/" + key, isAmount || IsAmount(key));
}

}  // namespace

void CheckAmounts(const std::string& document, const json::Value& content) {
  CheckAmounts(content, document, false);
}

void CheckMembers(const std::vector<std::string>& passedOver) {
  for (const std::string& place : passedOver) {
    const std::string_view member = std::string_view(place).substr(place.rfind('/') + 1);
    const bool isFree =
        member == "metadata" || place.find("/metadata/") != place.npos ||
        std::ranges::count(kOthersMembers, member) ||
        std::ranges::any_of(kOthersRecords, [&](auto record) { return place.starts_with(record); });
    if (!isFree) throw core::Format(place + ": there is no such member");
  }
}

void CheckReferences(const std::string& document, const json::Value& content, const Configs& configs) {
  Check(content, document, nullptr, configs);
}

}  // namespace backend
