/*
 * Turns the back end's answer to a bag opening into a MetagameBagPrize. Read takes the currencies,
 * items, boosters, tickets and titles from the "reward" object and the reward list from the
 * response around it. ReadPrizes handles the shapes that items, boosters and tickets share, while
 * titles have their own readers because they also come as plain texts. The coins for surplus
 * wildcards are worked out from the reward list, which therefore has to be read first.
 */
#include "metagame/model/rewards/bag_prize.h"

#include "engine/core/fields.h"
#include "engine/core/ordered_map.h"
#include "engine/core/text.h"
#include "metagame/model/rewards/wildcard_cap_ceremony.h"

namespace metagame {
namespace {

// One entry of a prize list. The kind of list decides which of the three ids is filled, and
// ReadPrizes is told which one to take.
struct Prize {
  std::string itemId, boosterId, ticketId;
  int32_t quantity = 0;
};
struct Amounts {
  int32_t softCurrency = 0, hardCurrency = 0;
};

}  // namespace
}  // namespace metagame

using enum json::Mark;

FIELDS(metagame::Prize, {"itemId", &R::itemId, Optional}, {"boosterId", &R::boosterId, Optional},
       {"ticketId", &R::ticketId, Optional}, {"quantity", &R::quantity})
FIELDS(metagame::Amounts, {"softCurrency", &R::softCurrency, Optional},
       {"hardCurrency", &R::hardCurrency, Optional})

namespace metagame {

namespace {

using Prizes = std::vector<BagItemPrize>;

// `id` selects the member that holds the id in entries of this list. A value that is neither an
// array nor an object yields no prizes.
Prizes ReadPrizes(const json::Value& reward, std::string_view key, std::string Prize::*id) {
  Prizes prizes;
  const json::Value& list = reward[key];
  if (list.IsArray())
    for (Prize& prize : json::Read<std::vector<Prize>>(list, json::Complete, key))
      prizes.push_back({std::move(prize.*id), prize.quantity});
  else if (list.IsObject() && id == &Prize::itemId)
    for (auto& [name, prize] : json::Read<core::OrderedMap<std::string, Prize>>(list, json::Complete, key))
      prizes.push_back({std::move(prize.itemId), prize.quantity});
  else if (list.IsObject())
    for (auto& [name, quantity] : json::Read<core::OrderedMap<std::string, int32_t>>(list, json::Strict, key))
      prizes.push_back({name, quantity});
  return prizes;
}

// Strips quotes at both ends but keeps those inside. Text made up of quotes alone becomes empty,
// and FillTitles then drops it.
std::string WithoutQuotes(std::string text) {
  const size_t first = text.find_first_not_of('"');
  return first == text.npos ? "" : text.substr(first, text.find_last_not_of('"') + 1 - first);
}

BagItemPrize ReadTitle(const json::Value& title) {
  if (!title.IsObject()) return {WithoutQuotes(json::ToText(title)), 1};
  std::string id = json::ToText(title["playerTitle"]);
  // "id" is just a fallback for objects without a "playerTitle".
  if (id.empty()) id = json::ToText(title["id"]);
  const json::Value& quantity = title["quantity"];
  // A missing quantity means 1, but an explicit 0 is kept here so that FillTitles can remove the
  // title.
  return {id, quantity.IsNull() ? 1 : json::Read<int32_t>(quantity, json::Strict, "titles/quantity")};
}

}  // namespace

Prizes PrizeParser::FillTickets(const json::Value& reward) {
  return ReadPrizes(reward, "tickets", &Prize::ticketId);
}

Prizes PrizeParser::FillTitles(const json::Value& reward) {
  // When "titles" is present it wins, so an empty "titles" list gives no titles even if
  // "playerTitle" is there too.
  const json::Value& titles = reward[reward.Contains("titles") ? "titles" : "playerTitle"];
  Prizes prizes;
  if (titles.IsArray())
    for (const json::Value& title : titles.Items()) prizes.push_back(ReadTitle(title));
  else if (titles.IsObject())
    for (const json::Member& title : titles.Members())
      prizes.push_back({title.key, core::ParseNumber<int32_t>(json::ToText(title.value)).value_or(1)});
  else if (titles.IsText())
    prizes.push_back({titles.Text(), 1});
  // Runs after all shapes are read, so one rule covers them: {"a": 0, "b": 2} leaves just "b" with
  // 2.
  std::erase_if(prizes, [](const BagItemPrize& title) { return title.Id.empty() || title.Quantity < 1; });
  return prizes;
}

MetagameBagPrize MetagameBagPrize::Read(const json::Value& response) {
  const json::Value& reward = response["reward"];
  // An answer without a reward object is an error, unlike missing lists inside it, which are read
  // as empty.
  if (!reward.IsObject()) throw core::Argument("The reward content is invalid");
  MetagameBagPrize prize;
  prize.Id = json::ToText(response["openingChestId"]);
  prize.RewardContent = RewardBase::GetRewardContentFromJson(response, "rewardContent");
  const auto amounts = json::Read<Amounts>(reward, json::Complete, "reward");
  // Holds just the coins stated in the reward. SoftCurrency() adds the converted ones, so
  // including them here would count them twice.
  prize.BaseSoftCurrency = amounts.softCurrency;
  prize.HardCurrency = amounts.hardCurrency;
  prize.WildcardCapConvertedSoftCurrency = ComputeWildcardCapConvertedSoftCurrency(prize.RewardContent);
  prize.Items = ReadPrizes(reward, "items", &Prize::itemId);
  prize.Boosters = ReadPrizes(reward, "boosters", &Prize::boosterId);
  prize.Tickets = PrizeParser::FillTickets(reward);
  prize.Titles = PrizeParser::FillTitles(reward);
  return prize;
}

int32_t MetagameBagPrize::ComputeWildcardCapConvertedSoftCurrency(const RewardList& rewardContent) {
  int32_t coins = 0;
  // Surplus wildcards that were not turned into coins add nothing. Two coin fallbacks of 100 and
  // 50 give 150, and with a base of 200 SoftCurrency() returns 350.
  for (const WildcardCapResult& cap : WildcardCapCeremony::BuildPlan(rewardContent))
    if (cap.Conversion->IsGoldFallback()) coins += cap.Conversion->GoldFallback;
  return coins;
}

}  // namespace metagame
