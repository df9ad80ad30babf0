#pragma once

#include "analytics/event_records.h"
#include "analytics/player_collection.h"

namespace match {
struct PlayerItem;
}
namespace metagame {
enum class RewardCategory : int32_t;
struct Reward;
}  // namespace metagame

// Cards, rewards and quests as events write them: id:copies:level, with | in between.
namespace analytics {

using Prizes = std::vector<metagame::BagItemPrize>;

std::string StringfyCards(std::span<const metagame::BagItemPrize> prizes);
std::string StringfyCards(const Rewards& rewards);
Prizes PrizesOf(const std::vector<std::shared_ptr<metagame::Reward>>& rewards,
                metagame::RewardCategory category);

// Returns the collection with the gained cards added, for reports sent before the player has them.
PlayerCollection AddCards(PlayerCollection owned, std::span<const metagame::BagItemPrize> gained);

// JSON texts with an entry for each type of card.
std::string StringfyInventory(const PlayerCollection& owned);
std::string StringfyInventoryBefore(const PlayerCollection& owned,
                                    std::span<const metagame::BagItemPrize> gained);
std::string StringfyDeck(const CardList& cards, const PlayerCollection& owned);
std::string StringfyDeck(std::span<const match::PlayerItem> cards);  // only the first card of each type

std::string StringfyTrophies(const PlayerCollection& owned);  // of each character

std::string StringfyRewards(const metagame::PackReward& reward);
std::string StringfyRewards(const std::vector<metagame::PackReward>& rewards);
std::string StringfyQuest(const metagame::Quest& quest);
std::string StringfyQuests(const std::vector<metagame::Quest>& quests);

}  // namespace analytics
