#pragma once

#include "engine/core/enumeration.h"
#include "metagame/model/asset.h"
#include "metagame/model/shop/purchase_pack_data.h"

namespace match {
struct MatchEndArenaOfferMessage;
}

namespace metagame {

class MetagameTourConfigs;

// What a purchase is for. Analytics use these names.
ENUM(ProductKind, int32_t, GemsPack, GemsPromotion, RemoteOffer, SpecialOffer, ArenaOffer, RollingOffer,
     ChampionBadge, BullseyeTicket, Subscription, GemUpsell, LuckyCanMachineEntry, LuckyCanMachineContinue,
     LiveOpsTool, PiggyBank, SavingsBackpack, PopABarrelGoldenClockSingleClockOption,
     PopABarrelGoldenClockManyClocksOption, FreeKickPass)

// How screens lay an offer out.
ENUM(OfferContentType, int32_t, Default, CharacterOffer, CharacterUnlockedOffer, BagItemOffer, RollingOffer)
ENUM(ShopTabType, int32_t, Default, Seasonal)

// A text that screens localise.
struct OfferText {
  std::string Key;  // empty: no text
  std::vector<std::string> Tokens;

  bool operator==(const OfferText&) const = default;
};

struct OfferCustomization {
  metagame::Asset Asset;
  OfferContentType ContentType = OfferContentType::Default;
  bool HideIcon = false, IsTourUnlock = false, IsLimitedOffer = false, ShowBagDescription = true;
  std::string LimitedOfferNoteKey = "limited_edition_character_offer_note";
  int32_t CardLevel = 1;
};

// How an offer is presented, and where.
struct OfferMetadata {
  // Used where the document leaves a field empty.
  struct Defaults {
    std::string_view NameKey, HomeTitleKey, StoreTitleKey, Kind, AssetName,
        Bundle = "viewsassetbundle.unity3d";
  };
  static OfferMetadata Read(const json::Value& metadata, const Defaults& defaults);

  OfferText Name, Description, HomeTitle, StoreTitle, Footnote;
  float Value = 0;  // what the pack is worth, as a multiple of its price
  std::string TourId, Group, Kind, TemplateId;
  int32_t Priority = 0;
  ShopTabType StoreTab = ShopTabType::Default;
  json::Value Segmentation = json::Object();  // for analytics
  std::vector<Hook> Hooks{{HookType::Home}, {HookType::Store}, {HookType::Automatic}};
  OfferCustomization Customization;

  bool HasHook(HookType type) const { return std::ranges::find(Hooks, type, &Hook::Type) != Hooks.end(); }
};

// A pack that is on sale for a while.
struct Offer {
  ProductKind Kind = ProductKind::RemoteOffer;
  std::string Id, UniqueId, RecommendationId;
  std::string SpecificKind;  // for analytics
  std::shared_ptr<const PurchasePackData> Pack;
  OfferMetadata Metadata;
  int64_t ExpirationTime = 0;  // Unix seconds
  int32_t PurchaseCount = 0, PurchaseLimit = 1;

  int64_t RemainingTime(const foundation::IClock& clock) const;  // seconds, not below 0
  int32_t RemainingPurchases() const { return std::max(0, PurchaseLimit - PurchaseCount); }
  bool SoldOut() const { return RemainingPurchases() == 0; }
  bool Expired(const foundation::IClock& clock) const { return RemainingTime(clock) == 0; }
  bool CanPurchase(const foundation::IClock& clock) const { return !Expired(clock) && !SoldOut(); }
  bool OneTime() const { return PurchaseLimit == 1; }

  const PackReward& Reward() const { return Pack->Reward; }
  OfferContentType ContentType() const { return Metadata.Customization.ContentType; }
  bool IsRegularSpecialOffer() const {
    return Kind == ProductKind::RemoteOffer && ContentType() != OfferContentType::CharacterOffer;
  }

  // These throw if required data is missing.
  static Offer ReadRemote(const json::Value& data);   // for a segment of players
  static Offer ReadWelcome(const json::Value& data);  // for beginners
  static Offer ReadArena(const json::Value& data, const MetagameTourConfigs& tours);  // for a new tour
  static Offer ReadArena(const match::MatchEndArenaOfferMessage& message, const MetagameTourConfigs& tours);
};

// The piggy bank as it was when it was offered.
struct PiggyBankContextualOffer {
  std::string IapId;  // the store's product
  int32_t PiggyBankLevel = 0;
};

}  // namespace metagame
