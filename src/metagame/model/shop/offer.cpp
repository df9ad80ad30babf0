/*
 * Builds offers from documents for remote, welcome and tour offers, and from the message at a
 * match's end. ReadRemote and ReadWelcome parse the pack first, then pass its metadata to
 * OfferMetadata::Read with their own set of defaults. Both ReadArena overloads meet in ArenaOffer
 * instead, which writes the texts itself and takes only the customization from the metadata.
 * Expiry is kept as Unix seconds and compared with the clock at each call.
 */
#include "metagame/model/shop/offer.h"

#include "engine/core/fields.h"
#include "foundation/time/clock.h"
#include "foundation/time/date_extensions.h"
#include "match/netcode/messages/match_end_offer_message.h"
#include "metagame/model/matches/metagame_tour_configs.h"

using enum json::Mark;

namespace {

// Fields of an offer's "metadata" whose shape differs from OfferMetadata.
struct Texts {
  std::string nameKey, descriptionKey, homeTitleKey, storeTitleKey, footnoteKey, storeTab;
  std::vector<std::string> nameParams, descriptionParams;
  // Optional, so that a missing list can be told from an empty one.
  std::optional<std::vector<json::Value>> hooks;
};

}  // namespace

FIELDS(Texts, {"nameKey", &R::nameKey, Optional}, {"descriptionKey", &R::descriptionKey, Optional},
       {"homeTitleKey", &R::homeTitleKey, Optional}, {"storeTitleKey", &R::storeTitleKey, Optional},
       {"footnoteKey", &R::footnoteKey, Optional}, {"storeTab", &R::storeTab, Optional},
       {"nameParams", &R::nameParams, Optional}, {"descriptionParams", &R::descriptionParams, Optional},
       {"hooks", &R::hooks, Optional})
FIELDS(metagame::OfferMetadata, {"offerValue", &R::Value, Optional}, {"tour", &R::TourId, Optional},
       {"group", &R::Group, Optional}, {"kind", &R::Kind, Optional}, {"templateId", &R::TemplateId, Optional},
       {"priority", &R::Priority, Optional}, {"segment", &R::Segmentation, Optional})
FIELDS(metagame::OfferCustomization, {"hideIcon", &R::HideIcon, Optional},
       {"tourUnlock", &R::IsTourUnlock, Optional}, {"isLimitedOffer", &R::IsLimitedOffer, Optional},
       {"showBagDescription", &R::ShowBagDescription, Optional},
       {"limitedOfferNote", &R::LimitedOfferNoteKey, Optional}, {"cardLevel", &R::CardLevel, Optional})

namespace metagame {

// Offers are filled member by member: if a member's initializer throws in an aggregate, g++ 12 frees the
// members before it twice.
namespace {

constexpr OfferMetadata::Defaults RemoteDefaults{.NameKey = "segmented_offer_default_name",
                                                 .HomeTitleKey = "segmented_offer_default_short_name",
                                                 .StoreTitleKey = "arena_offer_section_title",
                                                 .Kind = "SegmentedOffer"};
constexpr OfferMetadata::Defaults WelcomeDefaults{.NameKey = "shop_starter_offer_single_line",
                                                  .HomeTitleKey = "shop_starter_offer",
                                                  .StoreTitleKey = "arena_offer_section_title",
                                                  .Kind = "SpecialOffer",
                                                  .AssetName = "WelcomeOfferAssets"};
// Only the asset needs defaults, since ArenaOffer discards everything else that is read with them.
constexpr OfferMetadata::Defaults ArenaDefaults{.AssetName = "TourOfferAssets",
                                                .Bundle = "offertourassetbundle.unity3d"};

// Unknown names fall back to the default layout. No name leads to RollingOffer.
OfferContentType ContentTypeOf(const json::Value& name) {
  if (name == "characterUnlockedOffer") return OfferContentType::CharacterUnlockedOffer;
  if (name == "characterOffer") return OfferContentType::CharacterOffer;
  if (name == "itemBag") return OfferContentType::BagItemOffer;
  return OfferContentType::Default;
}

int64_t SecondsOf(std::string_view date) { return foundation::ParseStringDate(date).UnixSeconds(); }

std::shared_ptr<const PurchasePackData> ReadPack(const json::Value& data) {
  return std::make_shared<PurchasePackData>(PurchasePackData::Read(data["packInfo"]));
}

// Builds the parts that tour offers from the store and from a match's end have in common.
Offer ArenaOffer(std::shared_ptr<const PurchasePackData> pack, std::string date, float value,
                 const std::string& tourId, const json::Value& metadata, const MetagameTourConfigs& tours) {
  // Removes every quotation mark, so that a date that arrives in quotes reaches the parser bare.
  std::erase(date, '"');
  const std::string number = std::to_string(tours.GetTourById(tourId).TourNumber);
  Offer offer;
  offer.Kind = ProductKind::ArenaOffer;
  // The id has to be copied before the pack is moved into the offer below.
  offer.Id = pack->Id;
  offer.SpecificKind = "ArenaOffer";
  offer.Pack = std::move(pack);
  offer.ExpirationTime = SecondsOf(date);
  // Pack "p1" that expires at 1700000000 becomes "p1_1700000000", so the same pack offered again
  // with another expiry gets another id.
  offer.UniqueId = offer.Id + "_" + std::to_string(offer.ExpirationTime);
  offer.Metadata.Name = {"shop_arena_offer_tour", {number}};
  offer.Metadata.Description = {"shop_arena_offer_tour_title", {number}};
  offer.Metadata.HomeTitle = offer.Metadata.StoreTitle = {"tour_offer_section_title", {}};
  offer.Metadata.Value = value;
  offer.Metadata.TourId = tourId;
  // Hooks, priority and texts in the metadata have no effect on tour offers, which keep the three
  // default hooks.
  offer.Metadata.Customization = OfferMetadata::Read(metadata, ArenaDefaults).Customization;
  // Overrides whatever the document says about the icon.
  offer.Metadata.Customization.HideIcon = false;
  return offer;
}

}  // namespace

OfferMetadata OfferMetadata::Read(const json::Value& metadata, const Defaults& defaults) {
  // The same metadata is read twice: here for the fields that map directly onto OfferMetadata, and
  // then for those that need converting.
  OfferMetadata result = json::Read<OfferMetadata>(metadata, json::Complete, "offer");
  const Texts texts = json::Read<Texts>(metadata, json::Complete, "offer");
  const auto orDefault = [](const std::string& text, std::string_view otherwise) {
    return text.empty() ? std::string(otherwise) : text;
  };
  result.Name = {orDefault(texts.nameKey, defaults.NameKey), {}};
  // The parameters belong to the document's own text, so they are dropped when the default name is
  // used.
  if (!texts.nameKey.empty()) result.Name.Tokens = texts.nameParams;
  // Description and footnote have no defaults. Without a key they stay empty, which means no text.
  result.Description = {texts.descriptionKey, texts.descriptionParams};
  result.HomeTitle = {orDefault(texts.homeTitleKey, defaults.HomeTitleKey), {}};
  result.StoreTitle = {orDefault(texts.storeTitleKey, defaults.StoreTitleKey), {}};
  result.Footnote = {texts.footnoteKey, {}};
  result.Kind = orDefault(result.Kind, defaults.Kind);
  // Any other tab name leaves the offer in the default tab.
  if (texts.storeTab == "seasonal") result.StoreTab = ShopTabType::Seasonal;
  // A given list replaces the default hooks rather than adding to them, so an empty list leaves
  // the offer without hooks. A missing list keeps all three.
  if (texts.hooks) {
    result.Hooks.clear();
    for (const json::Value& hook : *texts.hooks) result.Hooks.push_back(Hook::Read(hook));
  }

  const json::Value& given = metadata["customization"];
  // A missing customization is read as an empty object, so that the members keep their initial
  // values, such as CardLevel 1, and the asset still gets its defaults.
  const json::Value customization = given.IsNull() ? json::Object() : given;
  result.Customization = json::Read<OfferCustomization>(customization, json::Complete, "customization");
  result.Customization.Asset = Asset::Read(customization, defaults.AssetName, defaults.Bundle);
  result.Customization.ContentType = ContentTypeOf(customization["customOfferType"]);
  // Has to follow the reading of ContentType, as it takes back the default name set above. An
  // "itemBag" offer without a nameKey ends up with no name, but keeps its default home title.
  if (texts.nameKey.empty() && result.Customization.ContentType != OfferContentType::Default)
    result.Name = {};  // such offers are named after their contents
  return result;
}

// Expired() tests for 0, so an offer ends in the very second of its expiry: with ExpirationTime
// 100, one second remains at 99 and none at 100.
int64_t Offer::RemainingTime(const foundation::IClock& clock) const {
  return std::max<int64_t>(0, ExpirationTime - clock.Now());
}

// Kind keeps its initial value, RemoteOffer. The id is that of the document and not the pack's,
// unlike in the other readers.
Offer Offer::ReadRemote(const json::Value& data) {
  const auto text = [&](std::string_view key) { return json::ToText(data[key]); };
  Offer offer;
  offer.Id = offer.UniqueId = text("id");
  offer.RecommendationId = text("recommendationId");
  offer.Pack = ReadPack(data);
  offer.ExpirationTime = SecondsOf(text("validUntil"));
  // Needs the pack, whose metadata describes the offer.
  offer.Metadata = OfferMetadata::Read(offer.Pack->Metadata, RemoteDefaults);
  offer.SpecificKind = offer.Metadata.Kind;
  const auto count = [](const json::Value& value, int32_t otherwise) {
    return value.IsNull() ? otherwise : json::Read<int32_t>(value);
  };
  offer.PurchaseCount = count(data["purchaseCount"], 0);
  // Without a limit the offer can be bought once. With a limit of 3 and a count of 1, two
  // purchases remain.
  offer.PurchaseLimit = count(data["packInfo"]["purchaseCountLimit"], 1);
  return offer;
}

// The purchase count and limit keep their initial values, 0 and 1, so this is a one-time offer.
Offer Offer::ReadWelcome(const json::Value& data) {
  Offer offer;
  offer.Kind = ProductKind::SpecialOffer;
  offer.RecommendationId = json::ToText(data["packInfo"]["recommendationId"]);
  offer.SpecificKind = "WelcomeOffer";
  offer.Pack = ReadPack(data);
  offer.ExpirationTime = SecondsOf(json::ToText(data["validUntil"]));
  offer.Id = offer.UniqueId = offer.Pack->Id;
  offer.Metadata = OfferMetadata::Read(offer.Pack->Metadata, WelcomeDefaults);
  // A welcome offer shows no description, even if its metadata has one.
  offer.Metadata.Description = {};
  return offer;
}

Offer Offer::ReadArena(const json::Value& data, const MetagameTourConfigs& tours) {
  // Held here for the whole method, because metadata refers into the pack and is used again after
  // the call to ArenaOffer.
  const auto pack = ReadPack(data);
  const json::Value& metadata = pack->Metadata;
  Offer offer =
      ArenaOffer(pack, json::ToText(data["validUntil"]), json::Read<float>(metadata.At("offerValue")),
                 json::Read<std::string>(metadata.At("tour")), metadata, tours);
  offer.RecommendationId = json::ToText(data["packInfo"]["recommendationId"]);
  // Set afterwards, since ArenaOffer doesn't take it over from the metadata.
  offer.Metadata.TemplateId = json::ToText(metadata["templateId"]);
  return offer;
}

// The message has no pack document, so the pack is put together from its fields. The empty object
// passed as metadata gives the customization its defaults. RecommendationId and TemplateId stay
// empty.
Offer Offer::ReadArena(const match::MatchEndArenaOfferMessage& message, const MetagameTourConfigs& tours) {
  auto pack = std::make_shared<PurchasePackData>();
  pack->Id = message.Id;
  pack->NameKey = message.Name;
  pack->BuyInfo.Sku = message.Sku;
  pack->BuyInfo.HardCurrency = message.HardCurrencyCost;
  pack->BuyInfo.SoftCurrency = message.SoftCurrencyCost;
  pack->Reward.ChestsTour = message.TourID;
  pack->Reward.HardCurrency = message.HardCurrencyReward;
  pack->Reward.SoftCurrency = message.SoftCurrencyReward;
  // The message names at most one kind of chest. The check avoids an entry under an empty name.
  if (!message.ChestRewardType.empty()) pack->Reward.Chests[message.ChestRewardType] = 1;
  return ArenaOffer(pack, message.DateString, message.OfferValue, message.TourID, json::Object(), tours);
}

}  // namespace metagame
