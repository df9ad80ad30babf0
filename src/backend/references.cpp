#include "backend/references.h"

#include "backend/times.h"
#include "engine/core/fields.h"
#include "engine/core/text.h"
#include "foundation/values/string_extensions.h"
#include "match/model/match_type.h"
#include "metagame/model/clubs/club_roles.h"
#include "metagame/model/items/item_names.h"
#include "metagame/model/matches/metagame_bots_config.h"
#include "metagame/model/metagame_config_collection.h"
#include "metagame/model/seasons/quest_types.h"

namespace backend {
namespace {

using Configs = metagame::MetagameConfigCollection;
using metagame::BagRewardConfig;

// Ids that are known by their form

// Cards, boosters, outfits, signature moves and titles are known by the form of their ids:
// "53172691-7421-4652-81ea-b91be4bd8fe5".
bool HasFormOfId(std::string_view text) {
  constexpr size_t shortest = 30;
  constexpr int fewestDashes = 3;
  return text.size() >= shortest && std::ranges::count(text, '-') >= fewestDashes &&
         std::ranges::all_of(text, [](uint8_t c) { return std::isalnum(c) || c == '-'; });
}

// Names that operators choose freely may have this form, too. An empty document or member stands for any.
constexpr struct {
  std::string_view document, member;
} kFreeNames[] = {{"remote_config", ""}, {"redemption_codes", ""},
                  {"store", "id"},       {"featured_strings", "id"},
                  {"", "packId"},        {"", "UID"},
                  {"", "skinId"},        {"", "compensations"}};

bool IsFree(std::string_view document, std::string_view member) {
  return std::ranges::any_of(kFreeNames, [&](const auto& free) {
    return (free.document.empty() || free.document == document) &&
           (free.member.empty() || free.member == member);
  });
}

constexpr std::string_view kMatchBag = "match::";

// A bag of any tour ("gold", "match::gold") or of one ("match::gold::Tour1").
bool IsBag(const Configs& configs, std::string_view id) {
  if (!id.starts_with(kMatchBag)) return configs.BagsConfig->GetMatchBagConfigWithType(id);
  const std::string_view name = id.substr(kMatchBag.size());
  if (name.find("::") == name.npos) return configs.BagsConfig->GetMatchBagConfigWithType(name);
  const auto* const bag =
      configs.BagsConfig->GetMatchBagConfigWithType(BagRewardConfig::ExtractBagSubtype(id));
  return bag && bag->PrizePerTour.contains(BagRewardConfig::ExtractBagTourId(id));
}

bool IsTitle(const json::Value& titles, std::string_view id) { return titles["titlesConfig"].Contains(id); }

// Throws for an id that nothing has.
void CheckIsKnown(std::string_view id, const std::string& place, const Configs& configs,
                  const json::Value& titles) {
  if (id.starts_with(kMatchBag) && !IsBag(configs, id))
    throw core::Format(place + ": there is no bag " + std::string(id));
  if (!HasFormOfId(id) || foundation::IsEmptyUuid(id) || configs.ItemsConfig->HasItem(id) ||
      configs.BoostersConfig->IsValidBooster(id) || configs.SkinsConfig->HasSkin(id) ||
      configs.SignatureMovesConfig->SignatureMoveCollection().contains(id) || IsTitle(titles, id))
    return;
  throw core::Format(place + ": there is no card, booster, outfit, signature move or title " +
                     std::string(id));
}

// Ids that look like any other text: only the name of their member tells that they are ids

// What ids may refer to.
struct Known {
  const Configs& configs;
  const json::Value& titles;
};
struct Kind {
  std::string_view name;
  bool (*contains)(const Known&, std::string_view id);
  bool onlyAmounts = false;  // an object's key is an id only if its value is a number
};
constexpr Kind kTour{"tour", [](const Known& known, std::string_view id) {
                       const auto& tours = *known.configs.TourConfig;
                       if (tours.IsTournamentTour(id))
                         tours.GetTerrainTypeByTourId(id);  // throws with the reason if the id is wrong
                       return tours.IsListed(id) || tours.IsClubSlamTour(id) || tours.IsTournamentTour(id);
                     }};
constexpr Kind kCard{
    "card", [](const Known& known, std::string_view id) { return known.configs.ItemsConfig->HasItem(id); }};
constexpr Kind kCardOrRarity{"item", [](const Known& known, std::string_view id) {
                               return known.configs.ItemsConfig->HasItem(id) ||
                                      metagame::MetagameItemRarityExtensions::GetRarity(id) !=
                                          metagame::ItemRarity::UNKNOWN;
                             }};
constexpr Kind kBooster{"booster", [](const Known& known, std::string_view id) {
                          return known.configs.BoostersConfig->IsValidBooster(id);
                        }};
constexpr Kind kOutfit{
    "outfit", [](const Known& known, std::string_view id) { return known.configs.SkinsConfig->HasSkin(id); }};
constexpr Kind kTitle{"title",
                      [](const Known& known, std::string_view id) { return IsTitle(known.titles, id); }};
// In players' documents, "signatureMoves" holds a record that is also called "signatureMoves": no id.
constexpr Kind kSignatureMove{
    "signature move",
    [](const Known& known, std::string_view id) {
      return known.configs.SignatureMovesConfig->SignatureMoveCollection().contains(id);
    },
    /*onlyAmounts=*/true};
// In players' documents, "chests" also holds lists of bags, whose keys are no ids.
constexpr Kind kBag{"bag", [](const Known& known, std::string_view id) { return IsBag(known.configs, id); },
                    /*onlyAmounts=*/true};
constexpr Kind kTicket{"ticket", [](const Known& known, std::string_view id) {
                         return known.configs.TokensConfig->HasToken(id) ||
                                id == metagame::RewardIds::kBullseyeTicketRewardId ||
                                id == metagame::RewardIds::kTowerOfFortuneTicketRewardId;
                       }};
constexpr Kind kProduct{"product", [](const Known& known, std::string_view id) {
                          return known.configs.ShopConfig->Skus().contains(id);
                        }};
constexpr Kind kRarity{"rarity", [](const Known&, std::string_view id) {
                         return metagame::MetagameItemRarityExtensions::GetRarity(id) !=
                                metagame::ItemRarity::UNKNOWN;
                       }};
constexpr Kind kDifficulty{"difficulty of quests", [](const Known&, std::string_view id) {
                             return metagame::QuestUtils::StringToQuestDifficulty(id) !=
                                    metagame::QuestDifficulty::Null;
                           }};
constexpr Kind kQuestClass{"class of quests", [](const Known&, std::string_view id) {
                             return metagame::QuestUtils::StringToQuestType(id) != metagame::QuestType::Null;
                           }};
constexpr Kind kRank{"rank", [](const Known&, std::string_view id) {
                       return metagame::ClubMemberRoleExtensions::TryFromString(id).has_value();
                     }};
constexpr Kind kBotSkill{"skill of bots", [](const Known& known, std::string_view id) {
                           return std::ranges::count(known.configs.BotsConfig->GetBotSkills(), id) > 0;
                         }};
constexpr Kind kMatch{"kind of match", [](const Known&, std::string_view id) {
                        return std::ranges::count(match::MatchType::All, id) > 0;
                      }};

// What the ids in these members refer to, in any document. An id is a text, an item of a list, or an object's
// key.
constexpr std::pair<std::string_view, const Kind*> kMembers[] = {
    {"tour", &kTour},
    {"tourId", &kTour},
    {"tourID", &kTour},
    {"minTour", &kTour},
    {"maxTour", &kTour},
    {"MaxTour", &kTour},
    {"minTourId", &kTour},
    {"minTourID", &kTour},
    {"minTourIdToShowPopups", &kTour},
    {"notificationMinTour", &kTour},
    {"MinimumTourId", &kTour},
    {"TourIdToUnlock", &kTour},
    {"chestsTourId", &kTour},
    {"matchBagTourId", &kTour},
    {"arenaTourId", &kTour},
    {"perTour", &kTour},
    {"maxRerollsPerTour", &kTour},
    {"tours", &kTour},
    {"tourPacks", &kTour},
    {"hardCurrency", &kTour},  // an amount, or one for each tour
    {"items", &kCardOrRarity},
    {"champions", &kCardOrRarity},
    {"fixedItems", &kCard},
    {"playerCharacter", &kCard},
    {"playerString", &kCard},
    {"boosters", &kBooster},
    {"fixedBoosters", &kBooster},
    {"skins", &kOutfit},
    {"playerSkin", &kOutfit},
    {"titles", &kTitle},
    {"signatureMoves", &kSignatureMove},
    {"chests", &kBag},
    {"subType", &kBag},
    {"tickets", &kTicket},
    {"ticketId", &kTicket},
    {"ticketID", &kTicket},
    {"productSku", &kProduct},
    {"paidProductSku", &kProduct},
    {"iapToPiggyBankLevel", &kProduct},
    {"itemProbabilities", &kRarity},
    {"factorByRarity", &kRarity},
    {"Caps", &kRarity},
    {"claimValue", &kDifficulty},
    {"difficultyRewardsMapping", &kDifficulty},
    {"questChestPoints", &kDifficulty},
    {"questChestPointsDifficulty", &kDifficulty},
    {"class", &kQuestClass},
    {"classes", &kQuestClass},
    {"claimValueByClass", &kQuestClass},
    {"remove", &kRank},  // from a club
    {"skill", &kBotSkill},
    {"botSkillType", &kBotSkill},
    {"forfeitAllowed", &kMatch},
    {"disconnectionForfeitAllowed", &kMatch},
};

const Kind* KindIn(std::string_view member) {
  const auto* const named =
      std::ranges::find(kMembers, member, &std::pair<std::string_view, const Kind*>::first);
  return named == std::end(kMembers) ? nullptr : named->second;
}

// What the back end replaces, besides times.
constexpr std::string_view kPlaceholders[] = {"<character>", "<owned>", "<tour>"};

// Throws for a placeholder that nothing replaces, as "<onwed>". Other texts may have tags: "<b>Sale</b>".
void CheckPlaceholder(std::string_view text, const std::string& place) {
  if (text.starts_with('<') && text.find('>') == text.size() - 1 && !IsTime(text) &&
      !std::ranges::count(kPlaceholders, text))
    throw core::Format(place + ": there is no " + std::string(text) + ", only " +
                       core::Join(kPlaceholders, ", ") + ", <now>, <next day> and times like <+7d>");
}

void CheckKind(std::string_view id, const std::string& place, const Kind& kind, const Known& known) {
  const bool isLeftOpen = id.empty() || id.starts_with('<');  // a placeholder: "<character>"
  if (isLeftOpen) return;
  std::string why;
  try {
    if (kind.contains(known, id)) return;
  } catch (const core::Error& error) {
    why = std::string(" (") + error.what() + ")";
  }
  throw core::Format(place + ": there is no " + std::string(kind.name) + " " + std::string(id) + why);
}

class References {
 public:
  References(std::string_view document, const Configs& configs, const json::Value& titles)
      : _document(document), _configs(configs), _titles(titles) {}

  // Checks the value of a member, and all values in it.
  void Check(const json::Value& value, const std::string& place, std::string_view member) const {
    const Kind* const kind = KindIn(member);
    const bool isFree = IsFree(_document, member);
    const auto check = [&](std::string_view id, bool hasKind) {
      CheckPlaceholder(id, place);
      if (kind && hasKind) CheckKind(id, place, *kind, {_configs, _titles});
      if (!isFree) CheckIsKnown(id, place, _configs, _titles);
    };
    if (value.IsText()) check(value.Text(), true);
    if (value.IsArray())
      for (const json::Value& item : value.Items())
        item.IsText() ? check(item.Text(), true) : Check(item, place, "");
    if (value.IsObject())
      for (const auto& [key, inner] : value.Members()) {
        check(key, !kind || !kind->onlyAmounts || inner.IsNumber());
        const bool isId = kind && inner.IsText();  // in {"easy": "medium"}, both are difficulties
        Check(inner, place + "/" + key, isId ? member : key);
      }
  }

 private:
  const std::string_view _document;
  const Configs& _configs;
  const json::Value& _titles;
};

// What players may have

constexpr std::string_view kCards[] = {"characters", "coaches", "exercises", "grips",
                                       "racquets",   "shoes",   "strings",   "trainers"};
constexpr std::string_view kSignatureMoves = "signature_moves";

// Everything else that players may have or belong to. An entry's id is its key or, if `member` names one, the
// text of that member.
constexpr struct {
  std::string_view place, member;
} kLasting[] = {{"boosters", ""},           {"skins", ""},
                {kSignatureMoves, ""},      {"titles/titlesConfig", ""},
                {"bags/match/subType", ""}, {"club_league/divisions", ""},
                {"leagues/types", "type"},  {"tours/tours", "id"},
                {"tokens/tickets", "kind"}};

std::set<std::string> IdsAt(std::string_view place, std::string_view member, const json::Value& documents) {
  json::Value list = documents;
  for (const std::string_view name : core::Split(place, '/')) list = json::Value(list[name]);
  std::set<std::string> ids;
  if (list.IsObject())
    for (const auto& [key, entry] : list.Members())
      ids.insert(member.empty() ? key : json::ToText(entry[member]));
  if (list.IsArray())
    for (const json::Value& entry : list.Items()) ids.insert(json::ToText(entry[member]));
  return ids;
}

const json::Value* FindCard(std::string_view id, const json::Value& documents) {
  for (const std::string_view document : kCards)
    if (const json::Value* const card = documents[document].Find(id)) return card;
  return nullptr;
}

// "physics" has a row for each level that players see. A new card has the base level, and each upgrade adds one.
int64_t BaseLevel(const json::Value& card) {
  const json::Value& level = card["metagame"]["baseLevel"];
  return level.IsNull() ? 1 : json::Read<int64_t>(level);
}
int64_t PossibleUpgrades(const json::Value& card) {
  return static_cast<int64_t>(card["physics"].Size()) - BaseLevel(card);
}

[[noreturn]] void RefuseLoss(const std::string& place, const std::string& what) {
  throw core::Format(place + ": there is no " + what +
                     " any more, but players may have it. Read \"Take something out of the game\" in "
                     "docs/content.md");
}

// Prizes that can't be shown

enum PrizeTypes : uint8_t {
  kTitles = 1,
  kRandomCards = 2,  // cards of a rarity, drawn by chance
  kSingleCards = 4,
  kOutfits = 8,
  kShards = 16,
  kSpecials = 32,  // signature moves, and tickets for the bullseye or the tower
};

// What the screens for the prizes in each place can't show. The first row that matches counts.
constexpr struct {
  std::string_view place;
  int refused;
} kUnshown[] = {
    {"bullseye/rewards/items", kSingleCards},
    {"daily_quests/rewards", kTitles | kRandomCards | kOutfits | kSpecials},
    {"daily_quests/seasonal/rewards", kTitles | kRandomCards | kOutfits | kSpecials},
    {"economy/welcomeBack/rewards", kRandomCards | kSpecials},
    {"event_calendar/boss_mode/metadata/stages/reward", kTitles | kSpecials},
    {"grand_tour/markers/rewards", kSpecials},
    {"minigames/free_kick/pass/milestones", kTitles | kShards | kSpecials},
    {"minigames/pop_a_barrel", kSpecials},
    {"season/rewards", kTitles | kRandomCards | kSpecials},
    {"store/bullseyeTicketPacks", kTitles | kRandomCards},
    {"store/itemPacks", kTitles | kSpecials},
    {"store/popupPacks", kRandomCards},
    {"store", kTitles | kRandomCards | kSpecials},
    {"tower_of_fortune/prizes", kOutfits | kSpecials},
    {"trophy_road/markers/rewards", kSpecials},
};

int RefusedIn(std::string_view place) {
  const bool isOther = place.starts_with("store/") && place.find("/reward") == place.npos;  // no prize
  const auto* const found =
      std::ranges::find_if(kUnshown, [&](const auto& row) { return place.starts_with(row.place); });
  return isOther || found == std::end(kUnshown) ? 0 : found->refused;
}

struct PrizeType {
  int type = 0;
  const char* name = "";
};
PrizeType TypeOf(std::string_view id, const Configs& configs, const json::Value& titles) {
  using metagame::MetagameBoostersConfig;
  if (metagame::MetagameItemRarityExtensions::GetRarity(id) != metagame::ItemRarity::UNKNOWN)
    return {kRandomCards, "cards of a rarity"};
  if (id == "bullseyeTickets" || id == metagame::RewardIds::kBullseyeTicketRewardId ||
      id == metagame::RewardIds::kTowerOfFortuneTicketRewardId)
    return {kSpecials, "these tickets"};
  if (!HasFormOfId(id)) return {};
  if (configs.ItemsConfig->HasItem(id)) return {kSingleCards, "single cards"};
  if (configs.SkinsConfig->HasSkin(id)) return {kOutfits, "outfits"};
  if (MetagameBoostersConfig::IsSMShard(configs.BoostersConfig->GetBoosterTypeSafe(id)))
    return {kShards, "shards"};
  if (configs.SignatureMovesConfig->SignatureMoveCollection().contains(id))
    return {kSpecials, "signature moves"};
  return IsTitle(titles, id) ? PrizeType{kTitles, "titles"} : PrizeType();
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
                                               "tickets",
                                               "purchaseCountLimit",
                                               "prizeUnit",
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

// In these members, each row of a list says from where on it counts. Back end and games take the last row that a
// player has reached.
constexpr std::string_view kBorders[] = {"fromTrophies", "requiredXP", "requiredScore", "score"};

void CheckOrder(const json::Value& list, const std::string& place) {
  for (const std::string_view border : kBorders) {
    if (std::ranges::none_of(list.Items(), [&](const json::Value& row) { return row.Contains(border); }))
      continue;
    const json::Value* former = nullptr;
    for (const json::Value& row : list.Items()) {
      const json::Value& from = row[border];
      const std::string member = place + "/" + std::string(border);
      if (!from.IsNumber())
        throw core::Format(member + ": " +
                           (former ? "the row after " + json::ToText(*former) : "the first row") +
                           " needs a number");
      if (former && from.Real() <= former->Real())
        throw core::Format(member + ": " + json::ToText(from) + " comes after " + json::ToText(*former) +
                           ". The numbers must rise from row to row");
      former = &from;
    }
  }
}

// Throws for a prize that brings nothing. Of the academy's outfits and signature moves, players always get one.
void CheckPrize(const json::Value& value, const std::string& place) {
  const json::Value &type = value["prizeType"], &amount = value["amount"];
  const bool isPrize = value.Contains("prizeType") || value.Contains("rewardKind"),
             isSingle = type == json::Value("Skin") || type == json::Value("SignatureMove");
  if (isPrize && !isSingle && !(amount.IsNumber() && amount.Real() > 0))
    throw core::Format(place + "/amount: a prize needs a number above 0");
}

// Returns what tells an item of a list from the others, or an empty text.
std::string NameOf(const json::Value& item) {
  for (const json::Value& name : {item["id"], item["packInfo"]["packId"], item["prizeCode"]})
    if (!name.IsNull()) return json::ToText(name);
  for (const std::string_view border : kBorders)
    if (item.Contains(border)) return json::ToText(item[border]);
  return "";
}

void CheckAmounts(const json::Value& value, const std::string& place, bool isAmount, bool hasOrder) {
  if (isAmount && value.IsNumber() && value.Real() < 0)
    throw core::Format(place + ": " + json::ToText(value) + " is below zero");
  if (isAmount && value.IsText() && core::ParseNumber<double>(value.Text()))
    throw core::Format(place + ": \"" + value.Text() + "\" is a text, no number");
  if (value.IsArray()) {
    if (hasOrder) CheckOrder(value, place);
    for (const json::Value& item : value.Items()) {
      const std::string name = NameOf(item);
      CheckAmounts(item, name.empty() ? place : place + "/" + name, isAmount, hasOrder);
    }
  }
  if (value.IsObject()) {
    for (const auto& [key, member] : value.Members())
      CheckAmounts(member, place + "/" + key, isAmount || IsAmount(key), hasOrder);
    CheckPrize(value, place);
  }
}

}  // namespace

void CheckNothingIsGone(const json::Value& former, const json::Value& latest) {
  for (const std::string_view document : kCards)
    if (const json::Value& cards = former[document]; cards.IsObject())
      for (const auto& [id, card] : cards.Members()) {
        const json::Value* const now = FindCard(id, latest);
        if (!now) RefuseLoss(std::string(document), id);
        if (const int64_t upgrades = PossibleUpgrades(card); PossibleUpgrades(*now) < upgrades)
          RefuseLoss(std::string(document) + "/" + id + "/physics",
                     "row for level " + std::to_string(BaseLevel(*now) + upgrades));
      }
  for (const auto& [place, member] : kLasting) {
    const std::set<std::string> ids = IdsAt(place, member, latest);
    for (const std::string& id : IdsAt(place, member, former))
      if (!ids.contains(id)) RefuseLoss(std::string(place), id);
  }
  if (const json::Value& moves = former[kSignatureMoves]; moves.IsObject())
    for (const auto& [id, move] : moves.Members())
      if (const size_t levels = move["physics"].Size();
          latest[kSignatureMoves][id]["physics"].Size() < levels)
        RefuseLoss(std::string(kSignatureMoves) + "/" + id + "/physics",
                   "row for level " + std::to_string(levels));
}

// Throws if a move lacks at a higher level what it has at its first. The missing factor would count as 0, and
// players hit without any power.
static void CheckSignatureMoves(const json::Value& moves) {
  for (const auto& [id, move] : moves.Members()) {
    const json::Value& levels = move["physics"];
    for (size_t level = 1; level < levels.Size(); ++level)
      for (const auto& [factor, value] : levels[0].Members())
        if (!levels[level].Contains(factor))
          throw core::Format(std::string(kSignatureMoves) + "/" + id + "/physics: the row for level " +
                             std::to_string(level + 1) + " lacks " + factor);
  }
}

void CheckLevels(const std::string& document, const json::Value& content) {
  if (document == kSignatureMoves) CheckSignatureMoves(content);
  if (std::ranges::count(kCards, document) == 0) return;
  for (const auto& [id, card] : content.Members())
    if (const auto upgrades = static_cast<int64_t>(card["metagame"]["upgrades"].Size());
        PossibleUpgrades(card) < upgrades)
      throw core::Format(document + "/" + id + "/physics: there is no row for level " +
                         std::to_string(BaseLevel(card) + upgrades));
}

void CheckAmounts(const std::string& document, const json::Value& content) {
  const bool isPlayer =
      document == "new_player" || document == "seasoned_player";  // quests have a score, too
  CheckAmounts(content, document, false, !isPlayer);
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

void CheckReferences(const std::string& document, const json::Value& content, const Configs& configs,
                     const json::Value& titles) {
  References(document, configs, titles).Check(content, document, "");
}

static void CheckShownIn(const std::string& place, const json::Value& value, const Configs& configs,
                         const json::Value& titles) {
  const int refused = RefusedIn(place);
  const auto check = [&](std::string_view id) {
    const auto [type, name] = refused ? TypeOf(id, configs, titles) : PrizeType();
    if (type & refused)
      throw core::Format(place + ": the game can't show " + name + " there: " + std::string(id));
  };
  if (value.IsText()) check(value.Text());
  if (value.IsArray())
    for (const json::Value& item : value.Items()) CheckShownIn(place, item, configs, titles);
  if (value.IsObject())
    for (const auto& [key, member] : value.Members()) {
      check(key);
      CheckShownIn(place + "/" + key, member, configs, titles);
    }
}

void CheckShown(const std::string& document, const json::Value& content, const Configs& configs,
                const json::Value& titles) {
  CheckShownIn(document, content, configs, titles);
}

}  // namespace backend
