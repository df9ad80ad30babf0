/*
 * Reads offers of several kinds from JSON and from a match message, and checks the defaults, names
 * and ids that each kind gives them. Entry builds a complete offer, and each test overrides just
 * the parts it is about. ReadRemote, ReadWelcome and ReadArena take the same layout but differ in
 * which recommendation id they use, which metadata they need and how they treat the date. Offers
 * that lack a usable date, pack or required metadata are refused with an exception.
 */
#include "metagame/model/shop/offer.h"

#include <gtest/gtest.h>

#include "../clock_at.h"
#include "match/netcode/messages/match_end_offer_message.h"
#include "metagame/model/metagame_config_collection.h"

namespace metagame {
namespace {

// The members of more are set last and replace whole top-level values. A "packInfo" given there
// therefore discards the default pack together with the metadata.
json::Value Entry(std::string_view metadata, std::string_view more = "{}") {
  json::Value entry = json::Parse(R"({"validUntil": "2024-03-05T10:00:00Z", "recommendationId": "outer",
      "packInfo": {"packId": "pack", "recommendationId": "inner", "buyInfo": {"hardCurrency": 50},
                   "reward": {"softCurrency": 1000}}})");
  json::Value pack = entry["packInfo"];
  pack.Set("metadata", json::Parse(metadata));
  entry.Set("packInfo", pack);
  const json::Value members = json::Parse(more);
  for (const json::Member& member : members.Members()) entry.Set(member.key, member.value);
  return entry;
}

// The default validUntil, 2024-03-05T10:00:00Z, in Unix seconds.
constexpr int64_t Until = 1709632800;

TEST(OfferTest, MissingValuesHaveTheDefaultsOfTheOffersKind) {
  // A remote offer takes its id and recommendation from the outer object. The welcome offer below
  // has no outer id and takes both from the pack.
  const Offer remote = Offer::ReadRemote(Entry("{}", R"({"id": "7"})"));
  EXPECT_EQ(remote.UniqueId, "7");
  EXPECT_EQ(remote.RecommendationId, "outer");
  EXPECT_EQ(remote.SpecificKind, "SegmentedOffer");
  EXPECT_EQ(remote.Metadata.Name.Key, "segmented_offer_default_name");
  EXPECT_EQ(remote.PurchaseLimit, 1);
  EXPECT_EQ(remote.Metadata.Customization.Asset, (Asset{"viewsassetbundle.unity3d", ""}));
  // These three hooks apply when the document has no "hooks" at all. An empty list, in contrast,
  // means no hooks.
  for (const HookType type : {HookType::Home, HookType::Store, HookType::Automatic})
    EXPECT_TRUE(remote.Metadata.HasHook(type));
  EXPECT_FALSE(remote.Metadata.HasHook(HookType::Intrusive));
  EXPECT_TRUE(remote.IsRegularSpecialOffer());
  EXPECT_EQ(remote.RemainingTime(ClockAt(Until - 5)), 5);
  // The time left stops at 0 and doesn't become negative.
  EXPECT_EQ(remote.RemainingTime(ClockAt(Until + 5)), 0);

  const Offer welcome = Offer::ReadWelcome(Entry(R"({"descriptionKey": "unused"})"));
  EXPECT_EQ(welcome.UniqueId, "pack");
  EXPECT_EQ(welcome.RecommendationId, "inner");
  EXPECT_EQ(welcome.Metadata.HomeTitle.Key, "shop_starter_offer");
  // A welcome offer ignores the description key of the document.
  EXPECT_EQ(welcome.Metadata.Description, OfferText());
  EXPECT_EQ(welcome.Metadata.Customization.Asset.Name, "WelcomeOfferAssets");
  EXPECT_FALSE(welcome.IsRegularSpecialOffer());
}

TEST(OfferTest, DocumentsSayHowAnOfferIsShown) {
  const Offer offer = Offer::ReadRemote(Entry(R"({
      "offerValue": 2.5, "nameKey": "name", "nameParams": ["a", "b"], "priority": 3, "storeTab": "seasonal",
      "segment": {"group": 4}, "hooks": [{"type": "Intrusive"}, {"type": "store"}],
      "customization": {"name": "Look", "bundle": "art", "customOfferType": "characterOffer", "cardLevel": 4}})"));
  EXPECT_EQ(offer.Metadata.Value, 2.5f);
  EXPECT_EQ(offer.Metadata.Name, (OfferText{"name", {"a", "b"}}));
  EXPECT_EQ(offer.Metadata.StoreTab, ShopTabType::Seasonal);
  EXPECT_EQ(offer.Metadata.Segmentation["group"], 4);
  EXPECT_TRUE(offer.Metadata.HasHook(HookType::Intrusive));
  EXPECT_FALSE(offer.Metadata.HasHook(HookType::Store));  // letter case matters
  EXPECT_EQ(offer.ContentType(), OfferContentType::CharacterOffer);
  EXPECT_FALSE(offer.IsRegularSpecialOffer());
  EXPECT_EQ(offer.Metadata.Customization.Asset, (Asset{"art.unity3d", "Look"}));
  EXPECT_EQ(offer.Metadata.Customization.CardLevel, 4);

  // Names must match in letter case, and the expected case differs by member: "seasonal" and
  // "characterOffer" are known, but these spellings fall back to the defaults.
  const Offer otherCase = Offer::ReadRemote(Entry(
      R"({"hooks": [], "storeTab": "Seasonal", "customization": {"customOfferType": "CharacterOffer"}})"));
  EXPECT_TRUE(otherCase.Metadata.Hooks.empty());
  EXPECT_EQ(otherCase.Metadata.StoreTab, ShopTabType::Default);
  EXPECT_EQ(otherCase.ContentType(), OfferContentType::Default);
}

TEST(OfferTest, OffersOfToursComeFromTheShopAndFromMatches) {
  const auto configs = MetagameConfigCollection::Offline();
  // This refers to data that configs holds, so configs has to stay alive as long as tours is used.
  const MetagameTourConfigs& tours = *configs.TourConfig;
  const auto metadata = R"({"tour": "Tour2", "offerValue": 4, "priority": 9})";
  const Offer shop =
      Offer::ReadArena(Entry(metadata, R"({"validUntil": "\"2024-03-05T10:00:00Z\""})"), tours);
  // The id joins the pack's id and the expiry in seconds, so the same pack with another expiry is
  // a different offer.
  EXPECT_EQ(shop.UniqueId, "pack_1709632800");
  EXPECT_EQ(shop.RecommendationId, "inner");
  // The number comes from the tour settings, so the test holds when the shipped tours are
  // renumbered.
  EXPECT_EQ(shop.Metadata.Name,
            (OfferText{"shop_arena_offer_tour", {std::to_string(tours.GetTourById("Tour2").TourNumber)}}));
  // The priority of 9 in the metadata isn't used for arena offers.
  EXPECT_EQ(shop.Metadata.Priority, 0);
  EXPECT_EQ(shop.Metadata.Customization.Asset, (Asset{"offertourassetbundle.unity3d", "TourOfferAssets"}));

  match::MatchEndArenaOfferMessage message;
  message.Id = "end";
  message.HardCurrencyCost = 30;
  message.SoftCurrencyReward = 500;
  message.TourID = "Tour3";
  message.OfferValue = 3;
  message.DateString = "2024-03-05T10:00:00Z";
  // Without a chest type the reward has no chests. With one it has a single chest of that type,
  // which belongs to the tour of the message.
  EXPECT_TRUE(Offer::ReadArena(message, tours).Reward().Chests.empty());
  message.ChestRewardType = "gold";
  const Offer match = Offer::ReadArena(message, tours);
  EXPECT_EQ(match.Reward().Chests.at("gold"), 1);
  EXPECT_EQ(match.Reward().ChestsTour, "Tour3");
  EXPECT_EQ(match.Reward().SoftCurrency, 500);
  EXPECT_EQ(match.Pack->BuyInfo.Currency(), BuyInfo::CurrencyType::Hard);
  EXPECT_EQ(match.ExpirationTime, Until);
}

TEST(OfferTest, IncompleteOffersAreRefused) {
  const auto configs = MetagameConfigCollection::Offline();
  const MetagameTourConfigs& tours = *configs.TourConfig;
  // In order: an empty date, none, a text that is no date, and a date in doubled quotes.
  for (const char* date : {R"("")", "null", R"("soon")", R"("\"2024-03-05T10:00:00Z\"")"}) {
    const json::Value entry = Entry("{}", std::string(R"({"validUntil": )") + date + "}");
    EXPECT_THROW(Offer::ReadRemote(entry), core::Error) << date;
    EXPECT_THROW(Offer::ReadWelcome(entry), core::Error) << date;
  }
  EXPECT_THROW(Offer::ReadRemote(Entry("{}", R"({"packInfo": null})")), core::Error);
  EXPECT_THROW(Offer::ReadRemote(Entry(R"({"priority": "high"})")), core::Error);
  // An arena offer needs both a tour and a value, and a null value counts as missing.
  for (const char* metadata :
       {R"({"tour": "Tour2"})", R"({"offerValue": 1})", R"({"tour": "Tour2", "offerValue": null})"})
    EXPECT_THROW(Offer::ReadArena(Entry(metadata), tours), core::Error) << metadata;
}

}  // namespace
}  // namespace metagame
