#pragma once

#include "assets/factories/asset_promise.h"
#include "metagame/model/rewards/bag_item_prize.h"
#include "ui/kit/localization/localized_string.h"
#include "ui/theme/widgets.h"

namespace assets {
class ItemAssetsFactory;
}
namespace metagame {
class IPlayerTokensCache;
struct BagConfig;
struct MetagameBagPrizeDistribution;
}  // namespace metagame

namespace ui {

class TooltipView;

// What a bag is guaranteed to contain.
struct BagContentData {
  int32_t TotalLoot = 0, CommonNumber = 0, RareNumber = 0, EpicNumber = 0, UniqueNumber = 0, StringAmount = 0;
  bool IsWildcard = false;

  static BagContentData FromBag(const metagame::BagConfig& bag, std::string_view tourId);
  static BagContentData FromTutorialBag(const metagame::MetagameBagPrizeDistribution& bag);
  static BagContentData FromRegularBag(const metagame::MetagameBagPrizeDistribution& bag,
                                       const metagame::BagConfig& config);
};

// A bag that the shop sells or a ranking gives.
struct ShopBagsInfo {
  std::string PackId, BagType;
  LocalizedString CellTitle, TourName;
  assets::SpritePromise BagSprite;
  int32_t CellPrice = 0;
  BagContentData Content;
  std::vector<metagame::BagItemPrize> Tickets;
};

// Lists what a bag is guaranteed to contain, with a count for each kind: all cards, then those of each
// guaranteed rarity; or, for a bag of wildcards, the wildcards of each rarity.
class BagContentPanel : public core::Behaviour {
 public:
  static BagContentPanel& Create(theme::Parent parent, float width);

  void Setup(const BagContentData& data);
  // Adds only the tickets that an event accepts at present.
  void AddTickets(std::span<const metagame::BagItemPrize> tickets, const assets::ItemAssetsFactory& assets,
                  const metagame::IPlayerTokensCache& tokensCache);

 private:
  void AddTicketContent(int32_t quantity, const assets::SpritePromise& sprite);
  Image& AddItem(const char* icon, const theme::Tone& tone, std::string_view nameKey,
                 const std::string& quantity);
  std::vector<core::Connection> _loading;
};

// The bag's picture, with a description if the bag has one.
class BagContentDescriptionView : public core::Behaviour {
 public:
  static BagContentDescriptionView& Create(theme::Parent parent);
  void Setup(const assets::SpritePromise& bagSprite, std::string_view bagDescriptionKey);

 private:
  core::Ref<Image> _bagDescriptionImage;
  core::Ref<Text> _bagDescriptionText;
  core::Connection _loading;
};

// Creates a tooltip for `explained`, a reward that is a bag: its content and how many rerolls it allows.
TooltipView& CreateTooltipBagContentView(theme::Parent explained, const metagame::BagConfig& bag,
                                         std::string_view tourId, int32_t maxNumberOfRerolls,
                                         const assets::ItemAssetsFactory& assets,
                                         const metagame::IPlayerTokensCache& tokensCache);

}  // namespace ui
