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
  std::string ItemID;  // currencies have one, too
  LocalizedString Name;
  assets::SpritePromise Sprite;
  std::optional<DualCharacterForms> Forms;  // only for champions with two forms
  int32_t Quantity = 0;
  metagame::ItemRarity Rarity = metagame::ItemRarity::COMMON;
  match::BoosterType BoosterType = match::BoosterType::UNKNOWN;

  // For cards only: what the player has without this prize.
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

  // Sorts the prizes into the order in which bags reveal them: by kind, then by rising rarity.
  static void Sort(std::vector<BagItemPrizeData>& prizes);
};

// Turns what the back end granted into prizes. Marks new cards as seen, so that each is celebrated only once.
class PrizeDataFactory {
 public:
  explicit PrizeDataFactory(const Services& services) : _services(services) {}

  // `updatedCache`: the inventory already includes the prize.
  BagItemPrizeData CreateItemPrizeData(const std::string& itemId, int32_t quantity, bool updatedCache) const;
  // `report` tells what became of wildcards above their cap.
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
