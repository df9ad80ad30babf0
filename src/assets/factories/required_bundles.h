#pragma once

namespace metagame {
struct Offer;
struct PackReward;
}  // namespace metagame

namespace assets {

class BagAssetsRepository;
class ItemAssetsFactory;

// What must be downloaded to show a reward. Boosters, signature moves and currencies need nothing.
std::set<std::string> GetRequiredBundles(const metagame::PackReward& reward, const ItemAssetsFactory& items,
                                         const BagAssetsRepository& bags);
std::set<std::string> GetRequiredBundles(const metagame::Offer& offer, const ItemAssetsFactory& items,
                                         const BagAssetsRepository& bags);

}  // namespace assets
