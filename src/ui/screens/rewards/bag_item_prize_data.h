#pragma once

#include "assets/factories/asset_promise.h"
#include "match/assembly/data/player_title.h"
#include "match/simulation/config/i_metagame_boosters_config.h"
#include "metagame/model/rewards/reward_base.h"
#include "ui/cards/dual_character_effect.h"
#include "ui/cards/item_attribute_data.h"
#include "ui/framework/client_services.h"
#include "ui/sound/metagame_audio_collection.h"

namespace ui {

enum class PrizeTypeEnum : uint8_t { Card, Character, Currency, String, Booster, Ticket, Title };

// A prize as bags and ceremonies show it.
struct BagItemPrizeData {
  PrizeTypeEnum PrizeType = PrizeTypeEnum::Card;
  std::string ItemID;  // of currencies, too
  LocalizedString Name;
  assets::SpritePromise Sprite;
  std::optional<DualCharacterForms> Forms;  // of a champion who has two
  int32_t Quantity = 0;
  metagame::ItemRarity Rarity = metagame::ItemRarity::COMMON;
  match::BoosterType BoosterType = match::BoosterType::UNKNOWN;

  // Of cards: as the player has them without this prize.
  ItemAttributes RelevantAttributes;
  int32_t Level = 0, QuantityOwned = 0, QuantityNextLevel = 0;
  bool IsNewCard = false, IsMaxLevel = false;
  bool IsLegendaryChampion = false;
  CharacterEventSFX CharacterEventSfx = CharacterEventSFX::Default;

  // What wildcards above their cap became: copies of a card, or coins.
  struct CapConversion {
    int32_t GrantedAmount = 0, CapWallet = 0, CapMax = 0;
    std::shared_ptr<const BagItemPrizeData> ConvertedCardPrize;
    int32_t ConvertedGoldAmount = 0;
  };
  std::optional<CapConversion> Cap;
  std::optional<match::PlayerTitle> TitleInfo;

  bool IsCharacter() const { return PrizeType == PrizeTypeEnum::Character; }
  bool IsItem() const { return PrizeType == PrizeTypeEnum::Card || IsCharacter(); }
  bool IsWildcard() const;
  bool IsNewTitle() const { return PrizeType == PrizeTypeEnum::Title && TitleInfo.has_value(); }
  bool IsUnlockReveal() const { return IsNewCard || IsNewTitle(); }  // has a ceremony

  // In the order in which bags show them: the best last, as far as it is still to come.
  static void Sort(std::vector<BagItemPrizeData>& prizes);
};

// Makes prizes of what the back end granted. A card is new once: after that its player has seen it.
class PrizeDataFactory {
 public:
  explicit PrizeDataFactory(const Services& services) : _services(services) {}

  // `updatedCache`: the inventory has them already.
  BagItemPrizeData CreateItemPrizeData(const std::string& itemId, int32_t quantity, bool updatedCache) const;
  // Of wildcards also what became of those above their cap, as the reward tells it.
  BagItemPrizeData CreateBoosterPrizeData(const std::string& boosterId, int32_t quantity,
                                          const metagame::WildcardCapResult* report = nullptr) const;
  BagItemPrizeData CreateTokenPrizeData(const std::string& tokenId, int32_t quantity) const;
  BagItemPrizeData CreateTitlePrizeData(const std::string& titleId, const match::PlayerTitle* title) const;
  static BagItemPrizeData CreateCoinPrizeData(int32_t quantity, std::string_view nameKey = "prize_coins");
  static BagItemPrizeData CreateGemPrizeData(int32_t quantity);

 private:
  const Services _services;
};

}  // namespace ui
